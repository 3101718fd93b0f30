/*
 * Builds a posable skeleton from shared data and works out where its bones, and the shapes in its
 * slots, are. updateWorldTransform() places the bones from their poses, runs the constraints in
 * sorted order, then moves the whole by the skeleton's position and flips. Vertices, and the
 * bounds made from them, are read from the bones' world transforms, so they are only as fresh as
 * the last update. Slots point at attachments without owning them, and a slot's deform belongs to
 * the attachment it shows.
 */
#include "skeleton/pose/skeleton.h"

#include <algorithm>
#include <numeric>

#include "engine/base/error.h"
#include "skeleton/pose/bones.h"
#include "skeleton/pose/constraints.h"

namespace ruxi {

namespace {

std::vector<Vec2> cornersOf(const RegionAttachment& region, const Bone& bone) {
    const Transform toWorld = bone.world * region.transform();
    const double x = region.width / 2, y = region.height / 2;
    return {toWorld.apply(Vec2{-x, y}), toWorld.apply(Vec2{x, y}), toWorld.apply(Vec2{x, -y}),
            toWorld.apply(Vec2{-x, -y})};
}

// A negative index, which stands for an unknown name, becomes a null pointer. Otherwise the
// pointer leads into the vector itself, so it lasts only while that vector does not grow.
template <class Part>
Part* at(std::vector<Part>& parts, int index) {
    return index < 0 ? nullptr : &parts[index];
}

}  // namespace

Skeleton::Skeleton(std::shared_ptr<const SkeletonData> data) : data_(std::move(data)) {
    if (!data_) throw ProgramError("a skeleton needs data");
    // Bones and slots keep pointers to elements of this vector, so it must not grow beyond this
    // room. A parent has to stand before its children in the data, since its address is taken from
    // the bones already added.
    bones.reserve(data_->bones.size());
    for (const BoneData& each : data_->bones)
        bones.push_back({&each, each.parent < 0 ? nullptr : &bones[each.parent], {}, {}, each.inherit, {}});
    for (const SlotData& each : data_->slots) slots.push_back({&each, &bones[each.bone]});
    for (const IkConstraintData& each : data_->ikConstraints) {
        steps_.push_back({each.order, ConstraintKind::ik, static_cast<int>(ikConstraints.size())});
        ikConstraints.push_back({&each, each.mix, each.bendPositive});
    }
    for (const TransformConstraintData& each : data_->transformConstraints) {
        steps_.push_back(
            {each.order, ConstraintKind::transform, static_cast<int>(transformConstraints.size())});
        transformConstraints.push_back({&each, each.mix});
    }
    for (const PathConstraintData& each : data_->pathConstraints) {
        steps_.push_back({each.order, ConstraintKind::path, static_cast<int>(pathConstraints.size())});
        pathConstraints.push_back({&each, each.position, each.spacing, each.mix});
    }
    // Sorts by order, then kind, then index. With an ik and a path of order 2 and a transform of
    // order 0, the transform runs first, then the ik, then the path.
    std::ranges::sort(steps_);
    setToSetupPose();
    updateWorldTransform();
}

// --- Pose

void Skeleton::setToSetupPose() {
    setBonesToSetupPose();
    setSlotsToSetupPose();
}

void Skeleton::setBonesToSetupPose() {
    for (Bone& bone : bones) bone.pose = bone.data->setup;
    for (IkConstraint& each : ikConstraints) each = {each.data, each.data->mix, each.data->bendPositive};
    for (TransformConstraint& each : transformConstraints) each.mix = each.data->mix;
    for (PathConstraint& each : pathConstraints)
        each = {each.data, each.data->position, each.data->spacing, each.data->mix};
}

void Skeleton::setSlotsToSetupPose() {
    drawOrder.resize(slots.size());
    std::iota(drawOrder.begin(), drawOrder.end(), 0);
    for (int i = 0; i < static_cast<int>(slots.size()); ++i) {
        slots[i].colour = slots[i].data->colour;
        // Cleared here as well, because setAttachment() returns early when the slot already shows
        // its setup attachment.
        slots[i].deform.clear();
        setAttachment(i, getAttachment(i, slots[i].data->attachmentName));
    }
}

void Skeleton::updateWorldTransform() {
    for (Bone& bone : bones) {
        // Starts again from the pose, so that what constraints changed last time does not pile up.
        bone.applied = bone.pose;
        bone.inherit = bone.data->inherit;
        placeBone(bone);
    }
    for (const Step& step : steps_) apply(step);
    if (x == 0 && y == 0 && !flipX && !flipY) return;
    // Comes after the constraints, which thus work in the unmoved frame. With flipX and x = 100, a
    // bone at 30 ends at 70.
    const Transform frame{flipX ? -1.0 : 1.0, 0, 0, flipY ? -1.0 : 1.0, x, y};
    for (Bone& bone : bones) bone.world = frame * bone.world;
}

void Skeleton::apply(const Step& step) {
    switch (step.kind) {
        case ConstraintKind::ik:
            return applyConstraint(*this, ikConstraints[step.index]);
        case ConstraintKind::transform:
            return applyConstraint(*this, transformConstraints[step.index]);
        case ConstraintKind::path:
            return applyConstraint(*this, pathConstraints[step.index]);
    }
}

// --- Parts

Bone* Skeleton::findBone(std::string_view name) {
    return at(bones, data_->findBoneIndex(name));
}

Slot* Skeleton::findSlot(std::string_view name) {
    return at(slots, data_->findSlotIndex(name));
}

IkConstraint* Skeleton::findIkConstraint(std::string_view name) {
    return at(ikConstraints, data_->findIkConstraintIndex(name));
}

TransformConstraint* Skeleton::findTransformConstraint(std::string_view name) {
    return at(transformConstraints, data_->findTransformConstraintIndex(name));
}

PathConstraint* Skeleton::findPathConstraint(std::string_view name) {
    return at(pathConstraints, data_->findPathConstraintIndex(name));
}

void Skeleton::setSkin(std::string_view name) {
    if (name.empty()) return;
    const Skin* skin = data_->findSkin(name);
    if (!skin) throw ProgramError("Skin not found: " + std::string(name));
    setSkinByReference(skin);
}

// Without an old skin, each slot takes what the new one has under its setup name. Otherwise only
// slots that show an attachment of the old skin change, to the one with the same key in the new
// skin. Where there is no such one, the slot stays as it is.
void Skeleton::setSkinByReference(const Skin* skin) {
    const Skin* old = std::exchange(skin_, skin);
    if (old == skin || !skin) return;
    for (int i = 0; i < static_cast<int>(slots.size()); ++i) {
        if (!old) {
            const Attachment* fresh = skin->getAttachment(i, slots[i].data->attachmentName);
            if (fresh) setAttachment(i, fresh);
            continue;
        }
        if (i >= static_cast<int>(old->slots.size())) continue;
        for (const auto& [key, attachment] : old->slots[i]) {
            if (attachment.get() != slots[i].attachment) continue;
            if (const Attachment* fresh = skin->getAttachment(i, key)) setAttachment(i, fresh);
            break;
        }
    }
}

const Attachment* Skeleton::getAttachment(int slot, std::string_view name) const {
    if (name.empty()) return nullptr;
    // The default skin is asked only when the current one has nothing; a negative index means
    // there is none.
    const Attachment* found = skin_ ? skin_->getAttachment(slot, name) : nullptr;
    if (found || data_->defaultSkin < 0) return found;
    return data_->skins[data_->defaultSkin].getAttachment(slot, name);
}

void Skeleton::setAttachment(std::string_view slot, std::string_view attachment) {
    const int index = data_->findSlotIndex(slot);
    if (index < 0) throw ProgramError("Slot not found: " + std::string(slot));
    const Attachment* found = getAttachment(index, attachment);
    if (!found && !attachment.empty())
        throw ProgramError("Attachment not found: " + std::string(attachment) +
                           ", for slot: " + std::string(slot));
    setAttachment(index, found);
}

void Skeleton::setAttachment(int slot, const Attachment* attachment) {
    // The same attachment keeps its deform. Another one drops it, since the offsets were made for
    // the places of the old one.
    if (slots[slot].attachment == attachment) return;
    slots[slot].attachment = attachment;
    slots[slot].deform.clear();
}

// --- What is seen

std::vector<Vec2> Skeleton::worldVertices(const Slot& slot) const {
    if (const auto* region = dynamic_cast<const RegionAttachment*>(slot.attachment))
        return cornersOf(*region, *slot.bone);
    const auto* shape = dynamic_cast<const VertexAttachment*>(slot.attachment);
    if (!shape) return {};
    // Offsets count per held place, not per vertex; a list of another size is ignored.
    const bool isDeformed = slot.deform.size() == shape->places.size();
    std::vector<Vec2> vertices(shape->vertexCount());
    std::size_t next = 0;
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        // The counter next runs on across vertices: with counts 2 and 1, the first vertex blends
        // places 0 and 1 and the second takes place 2. No counts means one place for each vertex.
        const int count = shape->placesOfVertex.empty() ? 1 : shape->placesOfVertex[i];
        for (int part = 0; part < count; ++part, ++next) {
            const HeldPlace& held = shape->places[next];
            const Bone& bone = held.bone < 0 ? *slot.bone : bones[held.bone];
            const Vec2 place = isDeformed ? held.place + slot.deform[next] : held.place;
            // A place that lands at 10 with weight 0.75 and one at 20 with weight 0.25 give 12.5.
            vertices[i] = vertices[i] + bone.world.apply(place) * held.weight;
        }
    }
    return vertices;
}

std::optional<Bounds> Skeleton::getBounds() const {
    std::optional<Bounds> all;
    for (const Slot& slot : slots) {
        // Bounding boxes and paths are not seen. Colour is not asked, so a slot faded to nothing
        // still counts.
        if (!slot.attachment || slot.attachment->type == AttachmentType::boundingBox ||
            slot.attachment->type == AttachmentType::path)
            continue;
        for (const Vec2 vertex : worldVertices(slot))
            all = all ? all->united(vertex) : Bounds{vertex.x, vertex.y, vertex.x, vertex.y};
    }
    return all;
}

Colour Skeleton::colourOf(const Slot& slot) const {
    const Colour own = slot.attachment ? slot.attachment->colour : Colour();
    return {colour.r * slot.colour.r * own.r, colour.g * slot.colour.g * own.g,
            colour.b * slot.colour.b * own.b, colour.a * slot.colour.a * own.a};
}

}  // namespace ruxi
