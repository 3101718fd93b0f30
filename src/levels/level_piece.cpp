/*
 * Keeps the sprites and joints of one piece of a level from placing to removal. addPhysics() moves
 * the sprites, then gives them bodies and joints; startAllPaths() and setPaused() pass orders on
 * to them, and the lookups search the same lists. Sprites may be removed from the display while
 * they are still listed, so the lookups skip those. Objects point back to the piece by a raw
 * loaderID, which forgetSprites() clears before the piece goes.
 */
#include "levels/level_piece.h"

#include <algorithm>
#include <set>

#include "engine/files/text_pattern.h"
#include "lib/system/logger.h"

namespace ruxi::levels {

LevelPiece::~LevelPiece() {
    forgetSprites();
}

std::vector<Ref<DisplayObject>> LevelPiece::allLevelSprites() const {
    std::vector<Ref<DisplayObject>> present = sprites_;
    std::erase_if(present, [](const Ref<DisplayObject>& sprite) { return sprite->isRemoved(); });
    return present;
}

void LevelPiece::replaceSprite(const Ref<DisplayObject>& old, const Ref<DisplayObject>& replacement) {
    const auto place = std::ranges::find(sprites_, old);
    // The old sprite moves to replaced_, because its loaderID may still point here and
    // forgetSprites() has to reach it. If the old sprite isn't listed, the replacement just goes
    // to the end.
    if (place == sprites_.end())
        sprites_.push_back(replacement);
    else
        replaced_.push_back(std::exchange(*place, replacement));
}

void LevelPiece::translateSprite(double dx, double dy) {
    const std::vector<Ref<DisplayObject>> sprites = allLevelSprites();
    std::set<const DisplayObject*> moving;
    for (const Ref<DisplayObject>& sprite : sprites) moving.insert(sprite.get());
    // Tells whether a group above the sprite is moved too and carries it along. Without this test
    // a sprite inside a listed group would shift twice: by 600 for a dx of 300.
    const auto goesAlong = [&moving](const DisplayObject& sprite) {
        const Group* group = sprite.parent();
        while (group && !moving.contains(group)) group = group->parent();
        return group != nullptr;
    };
    for (const Ref<DisplayObject>& sprite : sprites) {
        if (!goesAlong(*sprite)) sprite->translate(dx, dy);
        if (LevelObject* object = levelObject(sprite)) {
            object->loaderID = this;
            object->levelName = levelFile_;
        }
    }
}

void LevelPiece::createPhysics() {
    for (const Ref<DisplayObject>& sprite : allLevelSprites())
        if (LevelObject* object = levelObject(sprite); object && object->physicProperties)
            object->createPhysicObjectForSprite(*object->physicProperties);
}

void LevelPiece::addPhysics(double dx, double dy) {
    // The order matters: bodies are made where the sprites finally stand, and joints need the
    // bodies.
    translateSprite(dx, dy);
    createPhysics();
    createJoints();
}

void LevelPiece::startAllPaths() {
    for (const Ref<DisplayObject>& sprite : allLevelSprites()) {
        LevelObject* object = levelObject(sprite);
        if (!object) continue;
        object->preparePathMovement();
        if (object->startsPathAtLaunch()) object->startPathMovement();
    }
}

void LevelPiece::setPaused(bool isPaused) {
    for (const Ref<DisplayObject>& sprite : allLevelSprites())
        if (LevelObject* object = levelObject(sprite)) object->setPausedByLoader(isPaused);
}

Ref<Group> LevelPiece::batchWithUniqueName(std::string_view name) const {
    return childWithUniqueName(view_, name).as<Group>();
}

Ref<DisplayObject> LevelPiece::childWithUniqueName(const Ref<Group>& group, std::string_view name) {
    return group ? group->child(name) : nullptr;
}

Ref<DisplayObject> LevelPiece::spriteWithUniqueName(std::string_view name) const {
    // The first match wins here, the last in getSpriteByUniqueName(): of two present sprites with
    // one name they return different ones.
    for (const Ref<DisplayObject>& sprite : sprites_)
        if (const LevelObject* object = levelObject(sprite))
            if (object->lhUniqueName == name && !sprite->isRemoved()) return sprite;
    return {};
}

Ref<DisplayObject> LevelPiece::getSpriteByUniqueName(std::string_view name) const {
    Ref<DisplayObject> last;
    for (const Ref<DisplayObject>& sprite : allLevelSprites())
        if (const LevelObject* object = levelObject(sprite); object && object->lhUniqueName == name)
            last = sprite;
    return last;
}

std::vector<Ref<DisplayObject>> LevelPiece::spritesWithTag(int tag) const {
    std::vector<Ref<DisplayObject>> found;
    for (const Ref<DisplayObject>& sprite : allLevelSprites())
        if (const LevelObject* object = levelObject(sprite); object && object->lhTag == tag)
            found.push_back(sprite);
    return found;
}

const LevelJoint* LevelPiece::jointWithUniqueName(std::string_view name) const {
    // The pointer leads into joints_, so it holds only until the vector changes, as in
    // removeJoint().
    const auto found = std::ranges::find(joints_, name, &LevelJoint::name);
    return found == joints_.end() ? nullptr : &*found;
}

std::vector<LevelJoint> LevelPiece::jointsWithPattern(std::string_view pattern) const {
    // Copies, so the caller's list stays whole while removeJoint() erases entries.
    std::vector<LevelJoint> found;
    for (const LevelJoint& joint : joints_)
        if (findPattern(joint.name, pattern)) found.push_back(joint);
    return found;
}

std::vector<LevelJoint> LevelPiece::jointsWithTag(int tag) const {
    std::vector<LevelJoint> found = joints_;
    std::erase_if(found, [&](const LevelJoint& joint) { return joint.tag != tag; });
    return found;
}

void LevelPiece::removeJoint(std::string_view name) {
    const auto found = std::ranges::find(joints_, name, &LevelJoint::name);
    if (found == joints_.end()) return;
    Log.debug("Removed " + found->name);
    // Empty once removeAllJoints() has run, which leaves the entries in the list.
    if (found->joint) found->joint->removeSelf();
    joints_.erase(found);
}

void LevelPiece::removeAllJoints() {
    // In any order: a joint takes its gears along before it goes.
    for (LevelJoint& entry : joints_)
        if (const Ref<physics::Joint> joint = std::exchange(entry.joint, {})) joint->removeSelf();
}

void LevelPiece::removeSelf() {
    // Removing the joints or the view may drop the last outside reference; this one puts off the
    // destructor until the method is done.
    const Ref<LevelPiece> alive = this;
    removeAllJoints();
    joints_.clear();
    if (view_) view_->removeSelf();
    forgetSprites();
}

void LevelPiece::forgetSprites() {
    // Replaced sprites join the others, so one loop reaches both. An object that another piece has
    // since claimed keeps its loaderID.
    std::ranges::move(std::exchange(replaced_, {}), std::back_inserter(sprites_));
    for (const Ref<DisplayObject>& sprite : std::exchange(sprites_, {}))
        if (LevelObject* object = levelObject(sprite); object && object->loaderID == this)
            object->loaderID = nullptr;
}

}  // namespace ruxi::levels
