/*
 * Turns the JSON of a scene export into a tree of typed records. Reader goes down through groups,
 * paths and their children and decides what kind each record is, while the functions before it
 * read the single kinds and know nothing of their place in the tree. A RecordFault thrown at any
 * depth climbs to Reader::root, which adds the names of the records on the way and throws a
 * ProgramError. Those names and the running cost of the curves live in the Reader, so each export
 * needs a new one.
 */
#include "levels/exports/export_reader.h"

#include <algorithm>
#include <map>

#include "levels/exports/curve.h"
#include "levels/exports/record_fields.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"

namespace ruxi::levels {

namespace {

using physics::BodyType;
using physics::JointKind;

// Compared with the number of names from the root down. Each level costs several nested calls, so
// this bounds the call stack as well.
constexpr int deepestNesting = 24;
// Over all curves of one export: walking them takes time, and their points memory.
constexpr double mostCurveLength = 1e7, mostCurvePoints = 2e5;

// An empty body type is a valid answer and means no body, whereas lookUp throws on a word that is
// not listed.
const std::map<std::string, std::optional<BodyType>> bodyTypes = {{"static", BodyType::fixed},
                                                                  {"kinematic", BodyType::kinematic},
                                                                  {"dynamic", BodyType::dynamic},
                                                                  {"nophysic", std::nullopt}};
const std::map<std::string, FixtureType> fixtureTypes = {
    {"box", FixtureType::box},   {"circle", FixtureType::circle},   {"polygon", FixtureType::polygon},
    {"edge", FixtureType::edge}, {"edge_godot", FixtureType::edge}, {"track", FixtureType::track}};
// These are not read through lookUp: readJoint leaves an unlisted type at the record's default
// kind and raises no fault.
const std::map<std::string, JointKind> jointKinds = {
    {"pivot", JointKind::pivot},       {"weld", JointKind::weld},   {"wheel", JointKind::wheel},
    {"piston", JointKind::piston},     {"rope", JointKind::rope},   {"distance", JointKind::distance},
    {"friction", JointKind::friction}, {"touch", JointKind::touch}, {"pulley", JointKind::pulley},
    {"gear", JointKind::gear}};

template <class Value>
Value lookUp(const std::map<std::string, Value>& table, const std::string& word) {
    const auto found = table.find(word);
    if (found == table.end()) throw RecordFault("the type \"" + word + "\" is unknown");
    return found->second;
}

// The search goes on behind the inserted text, so a `to` that contains `from` is not replaced
// again without end. `from` must not be empty, since it would match at every position and the loop
// would not stop.
std::string replaced(std::string text, std::string_view from, const std::string& to) {
    for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

// Puts the configured asset folder in place of the export's own root. A path has to go through
// here before sizeOf, because sizes are looked up by the rewritten path.
std::string runtimePath(const std::string& path) {
    return replaced(path, "res://runtime/", app().config.game.roadAssetsDir);
}

// A picture without a recorded size is a fault, so a wrong path stops the reading at the record
// that holds it.
PictureSize sizeOf(const std::string& path) {
    const std::optional<PictureSize> size = recordedSize(path);
    if (!size) throw RecordFault("there is no picture \"" + path + "\"");
    return *size;
}

CustomInfo readCustomInfo(const RecordFields& record) {
    CustomInfo info;
    const Json* all = record.find("custom_info");
    // An absent or empty entry ends here, before it is asked for as an object.
    if (!all || all->empty()) return info;
    const RecordFields orders = record.object("custom_info");
    for (const auto& entry : all->items()) info.emplace_back(entry.key(), orders.text(entry.key().c_str()));
    return info;
}

// `visible` stays empty unless the record holds a real boolean, so that a record which says
// nothing can be told from one which says false. The rotation is passed on in the unit of the
// file, which track() then converts for its own records.
Placement readPlacement(const RecordFields& record) {
    const Json* visible = record.find("visible");
    return {record.length("x"),
            record.length("y"),
            record.length("xScale", 1),
            record.length("yScale", 1),
            record.length("rotation"),
            visible && visible->is_boolean() ? std::optional(visible->get<bool>()) : std::nullopt};
}

// A track's fixture has none; it only tells the material.
std::vector<physics::FixtureShape> readShapes(const RecordFields& fixture) {
    // Triangles come before a box, and a box before a circle, when a fixture describes more than
    // one. Each triangle becomes a polygon of its own, so six indices give two shapes. Lists that
    // yield no triangle fall through to the other kinds.
    if (fixture.has("vertices") && fixture.has("indices")) {
        const std::vector<Vec2> points = RecordFields::points(fixture.list("vertices"));
        // The loop uses the corners unchecked, so they must come in whole threes and stay below
        // the number of points. The last argument is 0 here but 1 in readMesh, so the two calls
        // cannot be swapped.
        const auto corners = RecordFields::triangles(fixture.list("indices"), points.size(), 0);
        std::vector<physics::FixtureShape> shapes;
        for (std::size_t i = 0; i < corners.size(); i += 3)
            shapes.push_back(
                physics::PolygonShape{{points[corners[i]], points[corners[i + 1]], points[corners[i + 2]]}});
        if (!shapes.empty()) return shapes;
    }
    if (fixture.has("box")) {
        const RecordFields box = fixture.object("box");
        return {physics::BoxShape{
            box.length("halfWidth"), box.length("halfHeight"), {box.length("x"), box.length("y")}}};
    }
    if (fixture.has("radius")) return {physics::CircleShape{fixture.length("radius")}};
    // The polygon without corners keeps the list from being empty. Otherwise readFixtures would
    // make no fixture for this entry, and the density, friction and filter that a track takes from
    // its first fixture would be lost.
    return {physics::PolygonShape{}};
}

std::vector<physics::Fixture> readFixtures(const Json& list) {
    std::vector<physics::Fixture> fixtures;
    for (const Json& entry : list) {
        const RecordFields fields(entry);
        physics::Fixture fixture;
        fixture.density = fields.number("density", fixture.density);
        fixture.friction = fields.number("friction", fixture.friction);
        fixture.bounce = fields.number("bounce", fixture.bounce);
        fixture.isSensor = fields.flag("is_sensor");
        // The casts keep the low 16 bits, so a mask written as -1 becomes 65535, which has all
        // bits set. The group stays signed, because negative groups have a meaning of their own.
        fixture.filter = {static_cast<std::uint16_t>(fields.whole("category", fixture.filter.category)),
                          static_cast<std::uint16_t>(fields.whole("mask", fixture.filter.mask)),
                          static_cast<std::int16_t>(fields.whole("group_index"))};
        // An entry with several shapes becomes several fixtures with the same material and filter:
        // two triangles give two fixtures.
        for (physics::FixtureShape& shape : readShapes(fields)) {
            fixture.shape = std::move(shape);
            fixtures.push_back(fixture);
        }
    }
    return fixtures;
}

// There are two ways to have no body: without the entry the result itself is empty, and with the
// type "nophysic" there are properties whose objectType is empty. Callers have to test both. An
// unknown type or fixture word is a fault, while a missing one falls back to "dynamic" or "edge".
std::optional<PhysicProperties> readPhysics(const RecordFields& record) {
    if (!record.has("physic_properties")) return {};
    const RecordFields fields = record.object("physic_properties");
    return PhysicProperties{.objectType = lookUp(bodyTypes, fields.text("object_type", "dynamic")),
                            .fixtureType = lookUp(fixtureTypes, fields.text("fixture_type", "edge")),
                            .body = {.fixtures = readFixtures(fields.list("fixtures")),
                                     .fixedRotation = fields.flag("fixed_roation"),  // as the files spell it
                                     .bullet = fields.flag("is_bullet"),
                                     .canSleep = fields.flag("can_sleep", true),
                                     .linearDamping = fields.number("linear_damping"),
                                     .angularDamping = fields.number("angular_damping"),
                                     .gravityScale = fields.number("gravity_scale", 1),
                                     .linearVelocity = fields.pair("linear_velocity"),
                                     .angularVelocity = fields.number("angular_velocity")}};
}

// The frames come either as a list or as a start and a count, and the list wins if it has entries.
// The time is held at 1 or more and the loop count at 0 or more, whatever the file says.
Sequence readSequence(const RecordFields& fields, std::size_t frameCount) {
    Sequence sequence{.name = fields.text("name"),
                      .time = std::max(1.0, fields.length("time", 1000)),
                      .loopCount = std::max(0, fields.whole("loopCount"))};
    Json numbers = fields.list("frames");
    // The cap keeps a huge count from filling memory. With 4 frames and a start of 1, a count of
    // 1000 makes the numbers 1 to 5, so one number past the last frame still reaches positions().
    // A negative count makes none.
    const int count = std::min<int>(fields.whole("count"), frameCount + 1);
    if (numbers.empty())
        for (int i = 0; i < count; ++i) numbers.push_back(fields.whole("start", 1) + i);
    for (const std::uint32_t frame : RecordFields::positions(numbers, frameCount, 1))
        sequence.frames.push_back(static_cast<int>(frame));
    // readAnimation relies on this: it clamps to the number of frames less 1, which would be an
    // upper bound below 0 for an empty sequence.
    if (sequence.frames.empty()) throw RecordFault("the animation \"" + sequence.name + "\" has no frames");
    return sequence;
}

// A sheet has one picture with a rectangle for each frame. Otherwise each frame is a picture of
// its own, which must have a recorded size, and that size fills in for a missing width or height.
AnimationRecord readAnimation(const RecordFields& record) {
    AnimationRecord animation{.isSheet = record.text("texture_type") == "sprite_sheet",
                              .speedScale = std::max(0.0, record.length("speed_scale", 1)),
                              .isPlaying = record.flag("playing")};
    const Json& frames = record.object("sheets").list("frames");
    for (const Json& entry : frames) {
        const RecordFields frame(entry);
        if (animation.isSheet) {
            animation.sheetFrames.push_back(
                {frame.length("x"), frame.length("y"), frame.length("width"), frame.length("height")});
            continue;
        }
        const std::string path = runtimePath(frame.text("res_path"));
        const PictureSize size = sizeOf(path);
        animation.pictures.push_back(
            {path, frame.length("width", size.width), frame.length("height", size.height)});
    }
    for (const Json& entry : record.list("animations"))
        animation.sequences.push_back(readSequence(RecordFields(entry), frames.size()));
    if (animation.sequences.empty()) throw RecordFault("it has no animations");
    // An unknown or missing name selects the first sequence, which exists because an empty list
    // was refused just before.
    auto current = std::ranges::find(animation.sequences, record.text("current"), &Sequence::name);
    if (current == animation.sequences.end()) current = animation.sequences.begin();
    animation.current = current->name;
    // The start frame is an index from 0 into the chosen sequence. In one of 5 frames, 12 becomes
    // 4 and -3 becomes 0.
    animation.frame = std::clamp<int>(record.whole("frame"), 0, current->frames.size() - 1);
    return animation;
}

// The animation has to be read first, because it decides whether the sprite has a picture of its
// own and which fields describe the atlas.
void readPicture(const RecordFields& record, SpriteRecord& sprite) {
    if (record.text("type") == "animated_sprite") sprite.animation = readAnimation(record);
    // With separate pictures the sizes belong to the frames, so the sprite keeps the width and
    // height that readSprite took from the record, and its own path is not looked up.
    if (sprite.animation && !sprite.animation->isSheet) return;
    const PictureSize size = sizeOf(sprite.path);
    sprite.width = record.length("width", size.width);
    sprite.height = record.length("height", size.height);
    const RecordFields sheets = record.object("sheets"), region = record.object("region");
    // The atlas is the size of the whole picture in the units of the frames or the region. Where
    // the file does not give it, the recorded size of the picture stands in.
    sprite.atlas = sprite.animation
                       ? PictureSize{sheets.length("sheetContentWidth", size.width),
                                     sheets.length("sheetContentHeight", size.height)}
                       : PictureSize{region.length("cw", size.width), region.length("ch", size.height)};
    if (sprite.atlas.width < 1 || sprite.atlas.height < 1) throw RecordFault("its atlas has no size");
    if (record.has("region")) sprite.region = {region.length("x"), region.length("y")};
}

SpriteRecord readSprite(const RecordFields& record) {
    const std::string name = record.text("name");
    // Only the part before the first semicolon is kept, so "tree;2" becomes "tree". Without one,
    // find gives npos and the whole name stays.
    SpriteRecord sprite{.name = name.substr(0, name.find(';')),
                        .path = replaced(runtimePath(record.text("res_path")), "res://", ""),
                        .width = record.length("width"),
                        .height = record.length("height"),
                        .placement = readPlacement(record),
                        .anchorX = record.length("anchorX", 0.5),
                        .anchorY = record.length("anchorY", 0.5),
                        .tag = record.whole("tag"),
                        .colour = record.colour("color"),
                        .flipH = record.flag("flip_h"),
                        .flipV = record.flag("flip_v"),
                        .customInfo = readCustomInfo(record),
                        .physicProperties = readPhysics(record)};
    if (record.has("localRotation")) sprite.localRotation = record.length("localRotation");
    // Tested on the path as exported, so the name of the configured asset folder cannot turn an
    // ordinary sprite into a tag.
    const std::string given = record.text("res_path");
    sprite.isLevelTag = given.find("/tags") != std::string::npos || given.find("/_tags") != std::string::npos;
    // A level tag needs no recorded picture. It keeps the size from its record, with no fallback,
    // and gets no animation or region.
    if (!sprite.isLevelTag) readPicture(record, sprite);
    return sprite;
}

// `pathKey` names the field with the picture, which differs between the ground and the strip of a
// track. `colour` applies if the mesh has none of its own. A mesh without that field is valid and
// keeps the default texture.
MeshRecord readMesh(const RecordFields& fields, const char* pathKey, const Colour& colour) {
    const Json& lists = fields.list("mesh");
    if (lists.size() != 3) throw RecordFault("a mesh needs vertices, indices and texture coordinates");
    const std::vector<Vec2> points = RecordFields::points(lists[0]), uv = RecordFields::points(lists[2]);
    // Positions and texture coordinates are joined by index below, so a shorter second list would
    // be read past its end.
    if (uv.size() != points.size()) throw RecordFault("a mesh needs texture coordinates for each vertex");
    MeshRecord mesh{.indices = RecordFields::triangles(lists[1], points.size(), 1),
                    .colour = fields.colour("color", colour)};
    if (mesh.indices.empty()) throw RecordFault("a mesh has no triangles");
    for (std::size_t i = 0; i < points.size(); ++i)
        mesh.vertices.push_back({points[i].x, points[i].y, uv[i].x, uv[i].y});
    if (!fields.has(pathKey)) return mesh;
    const std::string path = runtimePath(fields.text(pathKey));
    // Looked up even if "wh" gives the size, so that a missing picture is still a fault.
    const PictureSize recorded = sizeOf(path);
    const Vec2 size = fields.has("wh") ? fields.pair("wh") : Vec2{recorded.width, recorded.height};
    mesh.texture = {path, size.x, size.y};
    return mesh;
}

// Reads the fields of all kinds of joint, whichever kind this one is, and leaves it to the user of
// the record to pick those that matter. The names of the joined objects are not checked against
// the tree here.
JointRecord readJoint(const RecordFields& record) {
    JointRecord joint{.name = record.text("name"),
                      .a = record.text("a"),
                      .b = record.text("b"),
                      .jointA = record.text("joint_a"),
                      .jointB = record.text("joint_b"),
                      .anchorA = record.pair("anchor_a"),
                      .anchorB = record.pair("anchor_b"),
                      .ropeAnchorA = record.pair("rope_anchor_a"),
                      .ropeAnchorB = record.pair("rope_anchor_b"),
                      .axis = record.pair("axis"),
                      .properties = {.isMotorEnabled = record.flag("isMotorEnabled"),
                                     .motorSpeed = record.number("motorSpeed"),
                                     .maxMotorTorque = record.number("maxMotorTorque"),
                                     .maxMotorForce = record.number("maxMotorForce"),
                                     .isLimitEnabled = record.flag("isLimitEnabled"),
                                     .frequency = record.number("frequency"),
                                     .dampingRatio = record.number("dampingRatio"),
                                     .springFrequency = record.number("springFrequency"),
                                     .springDampingRatio = record.number("springDampingRatio"),
                                     .maxLength = record.number("maxLength"),
                                     .maxForce = record.number("maxForce"),
                                     .maxTorque = record.number("maxTorque"),
                                     .ratio = record.number("ratio", 1)}};
    if (const auto kind = jointKinds.find(record.text("type")); kind != jointKinds.end())
        joint.kind = kind->second;
    // Depends on the kind set just before: a piston is limited along its axis and has a field of
    // its own for that. The pair holds the lower limit first and then the upper.
    const char* limit = joint.kind == JointKind::piston ? "limit" : "rotationLimit";
    if (record.has(limit)) {
        joint.properties.lowerLimit = record.pair(limit).x;
        joint.properties.upperLimit = record.pair(limit).y;
    }
    return joint;
}

// Reads the tree, and keeps count of where it is and of what the curves will cost.
class Reader {
  public:
    GroupRecord root(const Json& document, const std::string& source) {
        try {
            const Json& layout = RecordFields(document).list("layout");
            if (layout.empty()) throw RecordFault("it has no layout");
            const RecordFields record(layout[0]);
            names_.push_back(record.text("name"));
            return group(record);
        } catch (const RecordFault& fault) {
            // A throw skips the pop_back in children(), so the names still lead from the root to
            // the faulty record, as in "/level/trees/oak". If the fault comes before the root's
            // name is known, this stays empty.
            std::string where;
            for (const std::string& name : names_) where += "/" + name;
            throw ProgramError("scene export " + source + ", record " + where + ": " + fault.what());
        }
    }

  private:
    // `isPath` tells whether the parent is a path, whose children are read by follower() and may
    // be passed over. child() gives a record or throws.
    std::vector<Record> children(const RecordFields& parent, bool isPath) {
        if (names_.size() > deepestNesting) throw RecordFault("it is nested too deeply");
        std::vector<Record> all;
        for (const Json& entry : parent.list("children")) {
            const RecordFields record(entry);
            // Pushed before the record is read, so that a fault inside it already carries its
            // name. Each normal turn of the loop has to pop it again, or later faults would name
            // the wrong parents.
            names_.push_back(record.text("name"));
            if (std::optional<Record> read = isPath ? follower(record) : child(record))
                all.push_back(std::move(*read));
            names_.pop_back();
        }
        return all;
    }

    // The order of the tests decides: a record with children is a path or a group even if it also
    // has a ground or a joint, and whatever matches no test is read as a sprite.
    std::optional<Record> child(const RecordFields& record) {
        if (record.has("children"))
            return record.text("type") == "path" ? Record{path(record)} : Record{group(record)};
        if (record.has("ground") || record.has("track")) return Record{track(record)};
        if (record.has("joint")) return Record{readJoint(record)};
        return Record{readSprite(record)};
    }

    // On a path only groups and sprites are kept; other types are dropped without a fault. A group
    // here reads its own children through child() again, so it may hold the kinds that are dropped
    // directly below a path.
    std::optional<Record> follower(const RecordFields& record) {
        const std::string type = record.text("type");
        if (type == "group") return Record{group(record)};
        if (type == "sprite" || type == "animated_sprite") return Record{readSprite(record)};
        return {};
    }

    // Takes only the position of a group. A scale, rotation or visibility in its record is not
    // read.
    GroupRecord group(const RecordFields& record) {
        return {record.text("name"),
                readCustomInfo(record),
                {record.length("x"), record.length("y")},
                children(record, false)};
    }

    PathRecord path(const RecordFields& record) {
        PathMotion motion{.name = record.text("name"),
                          .customInfo = readCustomInfo(record),
                          .time = record.number("time"),
                          .lookahead = record.length("lookahead"),
                          .startAtLaunch = record.flag("startAtLaunch"),
                          .relativeMove = record.flag("relativeMove"),
                          .startAtEndPoint = record.flag("startAtEndPoint"),
                          .cyclicMotion = record.flag("cyclicMotion"),
                          .restartAtOtherEnd = record.flag("restartAtOtherEnd"),
                          .flipX = record.flag("flipX"),
                          .flipY = record.flag("flipY"),
                          .rotate = record.flag("rotate"),
                          .cubicInterp = record.flag("cubicInterp")};
        // Comes before the children, so a curve that costs too much is refused before anything
        // below the path is read.
        readCurve(record, motion.curve, motion.spacing);
        return {std::move(motion), children(record, true)};
    }

    TrackRecord track(const RecordFields& record) {
        TrackRecord track{.name = record.text("name"),
                          .placement = readPlacement(record),
                          .customInfo = readCustomInfo(record),
                          .isClosed = record.flag("is_closed"),
                          .physicProperties = readPhysics(record)};
        track.placement.rotation = degrees(track.placement.rotation);  // only tracks give radians
        readCurve(record, track.curve, track.spacing);
        // Left empty if the record has none, which makes GodotBezierTrack sample the curve for its
        // edge.
        if (record.has("edge_points")) track.edgePoints = RecordFields::points(record.list("edge_points"));
        if (record.has("ground")) track.ground = readMesh(record.object("ground"), "res_path", {});
        if (!record.has("track")) return track;
        const RecordFields strip = record.object("track");
        track.trackHeight = strip.length("track_height");
        // Set even if the list of meshes is empty, because the presence of the strip, not its
        // length, makes GodotBezierTrack create a group for it.
        track.track.emplace();
        for (const Json& entry : strip.list("mesh"))
            track.track->push_back(readMesh(RecordFields(entry), "texture", strip.colour("color")));
        return track;
    }

    // `spacing` keeps its default unless the record has one above 0.
    void readCurve(const RecordFields& record, std::vector<CurvePoint>& curve, double& spacing) {
        if (record.number("spacing") > 0) spacing = record.length("spacing");
        for (const Json& entry : record.list("curve")) {
            const std::vector<Vec2> three = RecordFields::points(entry);
            if (three.size() != 3) throw RecordFault("a curve point needs six numbers");
            curve.push_back({three[0], three[1], three[2]});
        }
        // Adds up what sampling will cost, without doing it. A segment of 300 units at a spacing
        // of 20 counts as 1 + 15 points. The length is counted apart from the points, because
        // sampleCurve steps by length even when the spacing is wide. The spacing must be settled
        // by now, as it divides here.
        for (std::size_t i = 1; i < curve.size(); ++i) {
            const double length = CurveSegment(curve[i - 1], curve[i]).estimatedLength();
            curveLength_ += length;
            curvePoints_ += 1 + length / spacing;
        }
        // The totals run over all curves read so far, so many small curves can reach the limit
        // together.
        if (curveLength_ > mostCurveLength || curvePoints_ > mostCurvePoints)
            throw RecordFault("the curves have too many points");
    }

    std::vector<std::string> names_;
    double curveLength_ = 0, curvePoints_ = 0;
};

}  // namespace

// Starts from a new Reader, so neither names nor curve totals carry over from another export.
GroupRecord readExport(const Json& document, const std::string& source) {
    return Reader().root(document, source);
}

GroupRecord readExportFile(const std::string& path, Folder folder) {
    const std::optional<Json> document = Data.loadJson(path, folder);
    if (!document) throw ProgramError("scene export " + path + " is missing or damaged");
    // The document is destroyed on return, so the records must hold copies and no references into
    // it.
    return readExport(*document, path);
}

}  // namespace ruxi::levels
