/*
 * Walks the records of an export from the root down and makes a display object for each group,
 * sprite and track, listing those that the level handles singly. Joints are only noted on the way,
 * because they need objects and bodies that come later; createJoints makes them from the notes.
 * Children of a path are built like others and then get a follower.
 */
#include "levels/exports/godot_loader.h"

#include <algorithm>

#include "levels/exports/export_reader.h"
#include "levels/exports/godot_bezier_track.h"
#include "levels/exports/godot_joint.h"
#include "levels/exports/godot_sprite.h"

namespace ruxi::levels {

namespace {

// Only the start of the value has to match, so an order may carry more text after it.
bool loadsWith(const GroupRecord& record, std::string_view order) {
    return std::ranges::any_of(record.customInfo, [&](const auto& entry) {
        return entry.first == "onLoad" && entry.second.starts_with(order);
    });
}

}  // namespace

GodotLoader::GodotLoader(const std::string& path, GodotLoaderOptions options)
    : GodotLoader(readExportFile(path, options.baseDir), options) {
    // Replaces the root's name, which the other constructor has just put here.
    levelFile_ = path;
}

GodotLoader::GodotLoader(const GroupRecord& root, GodotLoaderOptions options) : options_(std::move(options)) {
    levelFile_ = root.name;
    view_ = createNode(stage(), root);
}

Ref<GodotNode> GodotLoader::createNode(Group& parent, const GroupRecord& record) {
    const Ref<GodotNode> node = createIn<GodotNode>(parent, record);
    if (loadsWith(record, "level_insert")) {
        node->godotChildrenInfo = record;
        // Without this the later loader would read "level_insert" again and make another
        // placeholder instead of the children.
        node->godotChildrenInfo->customInfo.clear();
        sprites_.push_back(node);
        return node;
    }
    node->isUnity = loadsWith(record, "sprite_insert");
    if (node->isUnity) sprites_.push_back(node);
    for (const Record& child : record.children) createChild(*node, child);
    if (node->isUnity) {
        // The node goes to its place and the leaves go back by as much, so nothing moves on
        // screen. With a place of (100, 50), a leaf at (120, 60) ends at (20, 10) in a node at
        // (100, 50).
        node->translate(record.place.x, record.place.y);
        shiftLeaves(*node, record.place * -1);
    }
    return node;
}

void GodotLoader::createChild(Group& parent, const Record& record) {
    if (const auto* group = std::get_if<GroupRecord>(&record.value))
        createNode(parent, *group);
    else if (const auto* path = std::get_if<PathRecord>(&record.value))
        createPathFollow(parent, *path);
    else if (const auto* track = std::get_if<TrackRecord>(&record.value))
        sprites_.push_back(createIn<GodotBezierTrack>(parent, *track));
    else if (const auto* joint = std::get_if<JointRecord>(&record.value))
        jointRecords_.push_back(*joint);
    else
        createListedSprite(parent, std::get<SpriteRecord>(record.value));
}

void GodotLoader::createPathFollow(Group& parent, const PathRecord& record) {
    // Baked once and shared by the followers of all the children.
    const auto curve = std::make_shared<const Curve>(record.motion.curve, record.motion.spacing);
    for (const Record& child : record.children) {
        Ref<DisplayObject> target;
        if (const auto* group = std::get_if<GroupRecord>(&child.value)) {
            const Ref<GodotNode> node = createNode(parent, *group);
            // createNode has moved a unity node already. Any other is moved here, before the
            // follower measures its offset from the curve.
            if (!node->isUnity) node->translate(group->place.x, group->place.y);
            target = node;
        } else {
            target = createListedSprite(parent, std::get<SpriteRecord>(child.value));
        }
        auto* object = dynamic_cast<GodotObject*>(target.get());
        // A sprite from onCreateSprite need not be a GodotObject; it is then shown and listed, but
        // follows no path.
        if (!object) continue;
        object->godotPathFollow = new GodotPathFollow(record.motion, curve);
        object->godotPathFollow->setTarget(target);
    }
}

Ref<DisplayObject> GodotLoader::createListedSprite(Group& parent, const SpriteRecord& record) {
    Ref<DisplayObject> sprite = options_.onCreateSprite ? options_.onCreateSprite(record) : nullptr;
    if (sprite)
        parent.insert(sprite);
    else
        sprite = createSprite(parent, record);
    sprites_.push_back(sprite);
    return sprite;
}

void GodotLoader::createJoints() {
    removeAllJoints();
    joints_.clear();
    // The first pass makes all but the gears, also logging records without a kind; the second
    // finds the joints that its gears name.
    for (const bool gears : {false, true})
        for (const JointRecord& record : jointRecords_)
            if ((record.kind == physics::JointKind::gear) == gears)
                joints_.push_back(createGodotJoint(record, *this));
}

void GodotLoader::removeSelf() {
    jointRecords_.clear();
    LevelPiece::removeSelf();
}

}  // namespace ruxi::levels
