/*
 * Turns the JSON of a skeleton into a SkeletonData. The public calls come down to one document,
 * which a Reading walks section by section, pushing into lists that later sections search by name.
 * References are stored as positions in those lists, so the order counts: bones, slots,
 * constraints, skins, events, animations. Linked meshes wait in a list of their own until the
 * skins are complete, then take their geometry from their parents. Lengths of bones, constraints
 * and attachments are multiplied by the scale on the way; angles and factors stay as written.
 */
#include "skeleton/data/skeleton_json.h"

#include <utility>

#include "engine/base/error.h"
#include "engine/files/file.h"
#include "skeleton/data/animation_json.h"
#include "skeleton/data/json_values.h"

namespace ruxi {

namespace {

template <class Value>
using Words = std::initializer_list<std::pair<std::string_view, Value>>;

// What a word stands for; the first of them when the key is missing or the word unknown.
template <class Value>
Value wordOr(const Json& object, const char* key, Words<Value> words) {
    const std::string word = strict::textOr(object, key, "");
    for (const auto& [name, value] : words)
        if (name == word) return value;
    // The table must hold at least one pair, as its first is read without a check. A slot with the
    // blend "glow" thus gets BlendMode::normal, the first pair in readSlot().
    return words.begin()->second;
}

// Reads one document. Every step needs those before it.
class Reading {
  public:
    // The document and the loader are kept by reference and must outlive the reading.
    Reading(const Json& document, AttachmentLoader& loader, double scale)
        : document_(document), loader_(loader), scale_(scale) {}

    // Fills data_ and moves it out at the end, which leaves this object without data, so one
    // Reading serves for one call.
    std::shared_ptr<SkeletonData> read() {
        // A const document cannot insert a missing key, so the presence of "bones" has to be
        // settled before the [] below.
        if (!document_.is_object() || !document_.contains("bones"))
            throw ProgramError("a skeleton needs bones");
        readHeader();
        for (const Json& bone : document_["bones"]) readBone(bone);
        // Slots name bones, while path constraints and skins name slots, so the slots have to come
        // in between.
        for (const Json& slot : section("slots")) readSlot(slot);
        for (const Json& each : section("ik")) readIk(each);
        for (const Json& each : section("transform")) readTransform(each);
        for (const Json& each : section("path")) readPath(each);
        // Skins need the final number of slots for their tables, and their weighted vertices are
        // checked against the full list of bones.
        for (const auto& [name, skin] : section("skins").items()) readSkin(name, skin);
        // Binding waits for the last skin, because a linked mesh may name a parent in a skin that
        // comes later in the document.
        for (const Linked& each : linked_) bind(each);
        for (const auto& [name, event] : section("events").items())
            data_->events.push_back({name, strict::intOr(event, "int", 0),
                                     strict::numberOr(event, "float", 0),
                                     strict::textOr(event, "string", "")});
        // Animations come last and are given the data with everything read above already in place.
        readAnimations(section("animations"), *data_, scale_);
        return std::move(data_);
    }

  private:
    // A linked mesh still without geometry. The pointer is shared with the entry in the skin, so
    // what bind() writes through it shows up there too.
    struct Linked {
        std::shared_ptr<MeshAttachment> mesh;
        std::string skin, parent;
        int slot;
        bool isDeformedWithParent;
    };

    const Json& section(const char* name) const { return memberOf(document_, name); }

    void readHeader() {
        const Json& header = section("skeleton");
        data_->hash = strict::textOr(header, "hash", "");
        data_->version = strict::textOr(header, "spine", "");
        data_->width = strict::numberOr(header, "width", 0);
        data_->height = strict::numberOr(header, "height", 0);
        data_->fps = strict::numberOr(header, "fps", 0);
        data_->imagesPath = strict::textOr(header, "images", "");
        data_->config = strict::textOr(header, "config", "");
    }

    void readBone(const Json& json) {
        BoneData bone{.name = strict::textOf(json, "name")};
        // The lookup covers the bones pushed so far, so a parent has to stand before its children
        // in the document. A single pass such as placeBelow() in bones.cpp relies on parents
        // coming first.
        if (const std::string parent = strict::textOr(json, "parent", ""); !parent.empty())
            bone.parent = found(data_->findBoneIndex(parent), "Parent bone not found: ", parent);
        bone.length = strict::numberOr(json, "length", 0) * scale_;
        // Of these, x and y alone are lengths. With a scale of 0.5 an x of 40 becomes 20, while a
        // rotation of 90 stays 90. A missing scaleX or scaleY means 1, since 0 would flatten the
        // bone.
        bone.setup = {strict::numberOr(json, "x", 0) * scale_, strict::numberOr(json, "y", 0) * scale_,
                      strict::numberOr(json, "rotation", 0),   strict::numberOr(json, "scaleX", 1),
                      strict::numberOr(json, "scaleY", 1),     strict::numberOr(json, "shearX", 0),
                      strict::numberOr(json, "shearY", 0)};
        bone.inherit = wordOr<Inherit>(json, "transform",
                                       {{"normal", Inherit::normal},
                                        {"onlyTranslation", Inherit::onlyTranslation},
                                        {"noRotationOrReflection", Inherit::noRotationOrReflection},
                                        {"noScale", Inherit::noScale},
                                        {"noScaleOrReflection", Inherit::noScaleOrReflection}});
        data_->bones.push_back(std::move(bone));
    }

    void readSlot(const Json& json) {
        SlotData slot{.name = strict::textOf(json, "name")};
        const std::string bone = strict::textOf(json, "bone");
        slot.bone = found(data_->findBoneIndex(bone), "Slot bone not found: ", bone);
        slot.colour = colourOf(json, "color");
        // Kept as text, because the skins that hold the attachments are not read yet.
        slot.attachmentName = strict::textOr(json, "attachment", "");
        slot.blendMode = wordOr<BlendMode>(json, "blend",
                                           {{"normal", BlendMode::normal},
                                            {"additive", BlendMode::add},
                                            {"multiply", BlendMode::multiply},
                                            {"screen", BlendMode::screen}});
        data_->slots.push_back(std::move(slot));
    }

    // --- Constraints

    // What all have; the target is found by the caller.
    void readConstraint(const Json& json, ConstraintData& constraint, const char* missing) {
        constraint.name = strict::textOf(json, "name");
        constraint.order = strict::intOr(json, "order", 0);
        // The order of the bones is kept and matters: the IK solver treats the first as the upper
        // one, and a path constraint spaces them along its path in this order. An entry that is
        // not text throws a JSON exception, which readSkeletonData() converts.
        for (const Json& bone : memberOf(json, "bones"))
            constraint.bones.push_back(found(data_->findBoneIndex(bone.get<std::string>()), missing, bone));
    }

    void readIk(const Json& json) {
        IkConstraintData ik;
        readConstraint(json, ik, "IK bone not found: ");
        // The solver in constraints.cpp points a single bone and otherwise takes the second index
        // without a check, so other counts have to be stopped here.
        if (ik.bones.empty() || ik.bones.size() > 2) throw ProgramError("one or two bones need " + ik.name);
        const std::string target = strict::textOf(json, "target");
        ik.target = found(data_->findBoneIndex(target), "Target bone not found: ", target);
        ik.mix = strict::numberOr(json, "mix", 1);
        ik.bendPositive = strict::boolOr(json, "bendPositive", true);
        data_->ikConstraints.push_back(std::move(ik));
    }

    void readTransform(const Json& json) {
        TransformConstraintData transform;
        readConstraint(json, transform, "Transform constraint bone not found: ");
        const std::string target = strict::textOf(json, "target");
        transform.target =
            found(data_->findBoneIndex(target), "Transform constraint target bone not found: ", target);
        // These are added to what the target has, so scaleX and scaleY default to 0 and not to 1
        // as in a bone's setup pose. With a target axis of length 1.5 and a scaleX of 0.5 the bone
        // is drawn towards length 2.
        transform.offset = {.x = strict::numberOr(json, "x", 0) * scale_,
                            .y = strict::numberOr(json, "y", 0) * scale_,
                            .rotation = strict::numberOr(json, "rotation", 0),
                            .scaleX = strict::numberOr(json, "scaleX", 0),
                            .scaleY = strict::numberOr(json, "scaleY", 0),
                            .shearY = strict::numberOr(json, "shearY", 0)};
        transform.mix = mixOf(json);
        data_->transformConstraints.push_back(std::move(transform));
    }

    void readPath(const Json& json) {
        PathConstraintData path;
        readConstraint(json, path, "Path constraint bone not found: ");
        const std::string target = strict::textOf(json, "target");
        // The target is a slot and not a bone, because the path is the attachment that the slot
        // shows.
        path.target = found(data_->findSlotIndex(target), "Path target slot not found: ", target);
        path.positionMode = wordOr<PositionMode>(
            json, "positionMode", {{"percent", PositionMode::percent}, {"fixed", PositionMode::fixed}});
        path.spacingMode = wordOr<SpacingMode>(json, "spacingMode",
                                               {{"length", SpacingMode::length},
                                                {"fixed", SpacingMode::fixed},
                                                {"percent", SpacingMode::percent}});
        path.rotateMode = wordOr<RotateMode>(json, "rotateMode",
                                             {{"tangent", RotateMode::tangent},
                                              {"chain", RotateMode::chain},
                                              {"chainScale", RotateMode::chainScale}});
        path.rotation = strict::numberOr(json, "rotation", 0);
        // A fixed position is a length and gets scaled; a percent position is a share of the path
        // and must not be. At scale 0.5 a fixed 100 becomes 50, while a percent 0.25 stays 0.25.
        path.position =
            strict::numberOr(json, "position", 0) * (path.positionMode == PositionMode::fixed ? scale_ : 1);
        // Spacing is a length in two of its three modes, so here percent is the exception.
        path.spacing =
            strict::numberOr(json, "spacing", 0) * (path.spacingMode == SpacingMode::percent ? 1 : scale_);
        path.mix = mixOf(json);
        data_->pathConstraints.push_back(std::move(path));
    }

    // --- Skins

    void readSkin(const std::string& name, const Json& json) {
        Skin skin{.name = name};
        // One table for each slot, made up front so that a slot's index can be used directly, even
        // when this skin has nothing for it.
        skin.slots.resize(data_->slots.size());
        for (const auto& [slotName, attachments] : json.items()) {
            const int slot = found(data_->findSlotIndex(slotName), "Slot not found: ", slotName);
            // The loader gets the skin while it is still being filled and before it is part of
            // data_.
            for (const auto& [key, attachment] : attachments.items())
                if (std::shared_ptr<Attachment> made = readAttachment(skin, slot, key, attachment))
                    skin.slots[slot][key] = std::move(made);
        }
        // Taken before the push, so it is the index this skin is about to get: 2 when two skins
        // are already there.
        if (name == "default") data_->defaultSkin = static_cast<int>(data_->skins.size());
        data_->skins.push_back(std::move(skin));
    }

    std::shared_ptr<Attachment> readAttachment(const Skin& skin, int slot, const std::string& key,
                                               const Json& json) {
        // Each name falls back on the one before. Under the key "head" with no further names, name
        // and path are both "head"; a name of "a/head" becomes the path as well.
        const std::string name = strict::textOr(json, "name", key);
        const std::string path = strict::textOr(json, "path", name);
        const std::string type = strict::textOr(json, "type", "region");
        std::shared_ptr<Attachment> made;
        if (type == "region") {
            made = filled(loader_.newRegionAttachment(skin, name, path), json);
        } else if (type == "mesh" || type == "linkedmesh") {
            // The mesh keeps its own type beside made, because readTriangles() and the list of
            // linked meshes need a MeshAttachment.
            const std::shared_ptr<MeshAttachment> mesh = loader_.newMeshAttachment(skin, name, path);
            made = filled(mesh, json);
            // A linked mesh reads its size and colour from its own JSON but no vertices or
            // triangles; it is noted here for bind(). The slot is noted too, as the parent is
            // sought in the same one.
            if (made && type == "linkedmesh")
                linked_.push_back({mesh, strict::textOr(json, "skin", "default"),
                                   strict::textOf(json, "parent"), slot,
                                   strict::boolOr(json, "deform", true)});
            else if (made)
                readTriangles(*mesh, json);
        } else if (type == "boundingbox") {
            const std::shared_ptr<VertexAttachment> box = loader_.newBoundingBoxAttachment(skin, name);
            // The JSON has to state the vertex count here, whereas a mesh derives it from its uvs.
            if (box) readPlaces(*box, json, strict::intOr(json, "vertexCount", 0));
            made = box;
        } else if (type == "path") {
            const std::shared_ptr<PathAttachment> line = loader_.newPathAttachment(skin, name);
            if (line) readCurves(*line, json);
            made = line;
        } else {
            throw ProgramError("Unknown attachment type: " + type + " (" + name + ")");
        }
        if (made) made->colour = colourOf(json, "color");
        return made;
    }

    // Nothing from the loader is passed on as nothing, which makes readAttachment() skip its later
    // steps and readSkin() leave out the entry.
    std::shared_ptr<Attachment> filled(std::shared_ptr<RegionAttachment> region, const Json& json) const {
        if (!region) return nullptr;
        region->x = strict::numberOr(json, "x", 0) * scale_;
        region->y = strict::numberOr(json, "y", 0) * scale_;
        region->scaleX = strict::numberOr(json, "scaleX", 1);
        region->scaleY = strict::numberOr(json, "scaleY", 1);
        region->rotation = strict::numberOr(json, "rotation", 0);
        region->width = strict::numberOr(json, "width", 0) * scale_;
        region->height = strict::numberOr(json, "height", 0) * scale_;
        return region;
    }

    std::shared_ptr<Attachment> filled(std::shared_ptr<MeshAttachment> mesh, const Json& json) const {
        if (!mesh) return nullptr;
        mesh->width = strict::numberOr(json, "width", 0) * scale_;
        mesh->height = strict::numberOr(json, "height", 0) * scale_;
        return mesh;
    }

    void readTriangles(MeshAttachment& mesh, const Json& json) const {
        const std::vector<double> uvs = strict::numbersOf(json, "uvs");
        // The uvs come first because they fix the vertex count: 8 numbers make 4 vertices, which
        // readPlaces() then expects and the triangles are checked against.
        for (std::size_t i = 0; i + 1 < uvs.size(); i += 2) mesh.uvs.push_back({uvs[i], uvs[i + 1]});
        readPlaces(mesh, json, static_cast<int>(mesh.uvs.size()));
        for (const double index : strict::numbersOf(json, "triangles")) {
            // Checked as a double before the cast, since converting a negative or far too large
            // value to an unsigned integer is undefined. With 4 vertices, 0 to 3 pass and 4
            // throws.
            if (index < 0 || index >= static_cast<double>(mesh.uvs.size()))
                throw ProgramError("A triangle names no vertex: " + mesh.name);
            mesh.triangles.push_back(static_cast<std::uint32_t>(index));
        }
    }

    void readCurves(PathAttachment& path, const Json& json) const {
        path.closed = strict::boolOr(json, "closed", false);
        path.constantSpeed = strict::boolOr(json, "constantSpeed", true);
        // The stored lengths have to be scaled like the vertices in readPlaces(), or they would no
        // longer fit the curve.
        for (const double length : strict::numbersOf(json, "lengths"))
            path.lengths.push_back(length * scale_);
        readPlaces(path, json, strict::intOr(json, "vertexCount", 0));
    }

    // Pairs x, y; or for each vertex the number of bones, then bone, x, y and
    // weight for each.
    void readPlaces(VertexAttachment& shape, const Json& json, int count) const {
        const std::vector<double> numbers = strict::numbersOf(json, "vertices");
        // Two numbers for each vertex mean plain places. A weighted vertex takes at least five, so
        // the forms cannot be confused for a positive count: with 4 vertices, 8 numbers are pairs,
        // while weights need 20 or more.
        if (static_cast<int>(numbers.size()) == count * 2) {
            for (int i = 0; i < count; ++i)
                shape.places.push_back({.place = Vec2{numbers[i * 2], numbers[i * 2 + 1]} * scale_});
            return;
        }
        std::size_t next = 0;
        while (next < numbers.size()) {
            const double held = numbers[next++];
            // Four numbers follow for each bone, so this bound keeps the reads below inside the
            // list. In 2, 0, 5, 6, 0.75, 1, 7, 8, 0.25 the leading 2 needs 8 numbers and 8 are
            // left, which gives one vertex with two places.
            if (held < 1 || held * 4 > static_cast<double>(numbers.size() - next)) break;
            // The places of all vertices lie in one flat list; these counts tell where one vertex
            // ends and the next begins.
            shape.placesOfVertex.push_back(static_cast<int>(held));
            for (int i = 0; i < static_cast<int>(held); ++i, next += 4) {
                const double bone = numbers[next];
                // The bones were read before the skins, so their number is final and the index can
                // be checked here.
                if (bone < 0 || bone >= static_cast<double>(data_->bones.size()))
                    throw ProgramError("A vertex names no bone: " + shape.name);
                shape.places.push_back({static_cast<int>(bone),
                                        Vec2{numbers[next + 1], numbers[next + 2]} * scale_,
                                        numbers[next + 3]});
            }
        }
        if (shape.vertexCount() != count || next != numbers.size())
            throw ProgramError("The vertices make no sense: " + shape.name);
    }

    void bind(const Linked& linked) const {
        const Skin* skin = data_->findSkin(linked.skin);
        if (!skin) throw ProgramError("Skin not found: " + linked.skin);
        // The cast gives null for an attachment that is not a mesh as well as for a null pointer,
        // so one check covers both.
        const auto* parent =
            dynamic_cast<const MeshAttachment*>(skin->getAttachment(linked.slot, linked.parent));
        if (!parent) throw ProgramError("Parent mesh not found: " + linked.parent);
        // The geometry is copied, so each mesh holds its own. Name, path, size and colour of the
        // linked mesh stay as they were read.
        linked.mesh->places = parent->places;
        linked.mesh->placesOfVertex = parent->placesOfVertex;
        linked.mesh->uvs = parent->uvs;
        linked.mesh->triangles = parent->triangles;
        // Without a "deform" key this link is set, since readAttachment() takes true for a missing
        // one.
        if (linked.isDeformedWithParent) linked.mesh->deformsWith = parent;
    }

    const Json& document_;
    AttachmentLoader& loader_;
    const double scale_;
    std::shared_ptr<SkeletonData> data_ = std::make_shared<SkeletonData>();
    std::vector<Linked> linked_;
};

Json decoded(std::string_view text) {
    JsonResult result = decodeJson(text);
    // The message quotes up to 40 characters, enough to recognise the text without repeating a
    // whole document.
    if (!result) throw ProgramError("Invalid JSON: " + std::string(text.substr(0, 40)));
    return *std::move(result.value);
}

}  // namespace

// The plain loader makes attachments that the reading then fills. It ignores the skin, which is
// passed for the sake of loaders that override these methods.
std::shared_ptr<RegionAttachment> AttachmentLoader::newRegionAttachment(const Skin&, const std::string& name,
                                                                        const std::string& path) {
    return std::make_shared<RegionAttachment>(name, path);
}
std::shared_ptr<MeshAttachment> AttachmentLoader::newMeshAttachment(const Skin&, const std::string& name,
                                                                    const std::string& path) {
    return std::make_shared<MeshAttachment>(name, path);
}
// A bounding box has no class of its own here: it is a VertexAttachment told apart by its type.
std::shared_ptr<VertexAttachment> AttachmentLoader::newBoundingBoxAttachment(const Skin&,
                                                                             const std::string& name) {
    return std::make_shared<VertexAttachment>(AttachmentType::boundingBox, name);
}
std::shared_ptr<PathAttachment> AttachmentLoader::newPathAttachment(const Skin&, const std::string& name) {
    return std::make_shared<PathAttachment>(name);
}

// A null loader is replaced by the plain one, so readSkeletonData() can dereference loader_
// without a check.
SkeletonJson::SkeletonJson(std::shared_ptr<AttachmentLoader> loader)
    : loader_(loader ? std::move(loader) : std::make_shared<AttachmentLoader>()) {}

std::shared_ptr<SkeletonData> SkeletonJson::readSkeletonData(const Json& document) const {
    // Text is decoded and sent through this function again, so both forms end in the same reading
    // below.
    if (document.is_string()) return readSkeletonData(decoded(document.get_ref<const std::string&>()));
    try {
        // Each call makes a new Reading with the present scale and leaves the document unchanged,
        // which is what lets one document be read at several scales.
        return Reading(document, *loader_, scale).read();
    } catch (const Json::exception& error) {
        // Exceptions of the JSON library are converted, so that callers have one type to catch for
        // bad data.
        throw ProgramError(std::string("A skeleton makes no sense: ") + error.what());
    }
}

std::shared_ptr<SkeletonData> SkeletonJson::readSkeletonDataFile(const std::string& path,
                                                                 Folder folder) const {
    return readSkeletonData(loadSkeletonDocument(path, folder));
}

Json loadSkeletonDocument(const std::string& path, Folder folder) {
    const std::optional<std::string> text = readFile(path, folder);
    // This stops a file that could not be read. An empty file does give a text and is left to
    // decoded() to judge.
    if (!text) throw ProgramError("There is no skeleton " + path);
    return decoded(*text);
}

}  // namespace ruxi
