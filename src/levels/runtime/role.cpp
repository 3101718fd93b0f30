/*
 * Runs an animated figure: a group around a skeleton that plays animations and obeys their events.
 * After takeOver() it carries the fields of a level object and is the target of its path; path
 * calls go both to the role's own base and, for an LHSprite, to the sprite it has replaced. The
 * check of watchScreen(), the game's pause and direct calls all act on the same skeleton: a game
 * pause suspends the check, while pause(), resume() and stopUpdate() end it.
 */
#include "levels/runtime/role.h"

#include "engine/base/error.h"
#include "engine/base/random.h"
#include "engine/time/frames.h"
#include "levels/documents/lh_sprite.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"
#include "lib/system/split.h"

namespace ruxi::levels {

namespace {

constexpr std::string_view soundEvent = "audio_";

// Tests whether the two boxes overlap; touching edges count as on screen.
bool isOnScreen(const DisplayObject& object) {
    const Bounds box = object.contentBounds(), area = screen().bounds();
    return box.xMax >= area.xMin && box.xMin <= area.xMax && box.yMax >= area.yMin && box.yMin <= area.yMax;
}

}  // namespace

Role::Role(Ref<SpineAnimation> skeleton, Setting setting)
    : spine(std::move(skeleton)), gameRole(*this, setting.ctx), setting_(std::move(setting)) {}

void Role::build() {
    insertNeutral(spine);
    spine->centreContents();
    // The skeleton goes before its group, and ending actions may still need it.
    spine->addRemovalHook([this] { gameRole.destroyRole(); });
}

Ref<TrackEntry> Role::playAnim(const std::string& animation, PlayOptions options, int track) {
    // The role sees each event first. The caller's handler, moved into the lambda before the field
    // is overwritten, gets only those that obey() does not know.
    options.onEvent = [this, others = std::move(options.onEvent)](TrackEntry& entry, const Event& event) {
        if (!obey(event) && others) others(entry, event);
    };
    return spine->play(track, animation, options);
}

// Clearing a track leaves the bones in their last pose, so the setup pose has to be put back as
// well.
void Role::resetAnim(int track) {
    spine->state.clearTrack(track);
    spine->skeleton.setToSetupPose();
    spine->updateAttachmentNow();
}

void Role::setSkin(const std::string& skinName) {
    if (skinName.empty()) return;
    spine->skeleton.setSkin(skinName);
    spine->updateAttachmentNow();
}

Role::Placement Role::getTransform() const {
    return {localToContent({}), {worldXScale(), worldYScale()}, worldRotation()};
}

// Tells whether the event was one of the role's own. "action_fade_out" with the whole number 300
// takes the alpha to 0 in 300 ms.
bool Role::obey(const Event& event) {
    const double time = event.intValue;
    if (event.name.starts_with(soundEvent))
        playSound(event.name.substr(soundEvent.size()));
    else if (event.name == "action_show" || event.name == "action_hide")
        isVisible = event.name == "action_show";
    else if (event.name == "action_fade_in" || event.name == "action_fade_out")
        setting_.ctx.transMgr.add(this, {.time = time, .alpha = event.name == "action_fade_in" ? 1 : 0});
    else
        return false;
    return true;
}

// With the prefix "car", "jump|hop" plays "car_jump" or "car_hop". A sound that is not found is
// loaded just before it is played.
void Role::playSound(const std::string& choices) const {
    const std::vector<std::string> names = splitText(choices, '|');
    if (names.empty()) return;
    const std::string id = setting_.soundPrefix + "_" + random().pick(names);
    if (!SoundLoader.findSound(id)) SoundLoader.dynamicLoadSounds(id);
    SoundLoader.play(id);
}

void Role::takeOver(const Ref<DisplayObject>& object) {
    // Remembered even when the object is no level object; then nothing is copied from it.
    replaced_ = object;
    const LevelObject* original = levelObject(object);
    if (!original) return;
    // The cast limits the copy to the LevelFields base.
    static_cast<LevelFields&>(*this) = *original;
    introduce(*this, original->lhUniqueName, original->lhUserCustomInfo);
    takePath();
}

// Makes the role the target of the object's path. A Godot path moves over to the role, while a
// sprite keeps its own and only gets a new target.
void Role::takePath() {
    if (auto* exported = dynamic_cast<GodotObject*>(replaced_.get()); exported && exported->godotPathFollow) {
        // The exchange leaves the object without a path, so a further call finds none here and the
        // role keeps what it has.
        godotPathFollow = std::exchange(exported->godotPathFollow, {});
        godotPathFollow->setTarget(this);
    }
    if (const Ref<LHSprite> sprite = replaced_.as<LHSprite>(); sprite && sprite->pathMovement())
        sprite->pathMovement()->setTarget(this);
}

// A document's sprite goes on owning its path, which then moves the role.
LevelObject* Role::pathOwner() const {
    return replaced_.as<LHSprite>().get();
}

// Preparing may shift the sprite, and the role follows by the same distance: if the sprite goes
// from x 100 to 130, a role at 90 goes to 120.
void Role::preparePathMovement() {
    if (!pathOwner()) return;
    const Vec2 before{replaced_->x, replaced_->y};
    pathOwner()->preparePathMovement();
    translate(replaced_->x - before.x, replaced_->y - before.y);
    // Needed again for a path that exists only after the preparation.
    takePath();
}

// The base serves a path that the role holds itself, the owner one that has stayed with the
// replaced sprite.
void Role::startPathMovement() {
    GodotObject::startPathMovement();
    if (pathOwner()) pathOwner()->startPathMovement();
}

void Role::pausePathMovement() {
    GodotObject::stopPathMovement();
    if (pathOwner()) pathOwner()->pausePathMovement();
}

void Role::stopPathMovement() {
    GodotObject::stopPathMovement();
    if (pathOwner()) pathOwner()->stopPathMovement();
}

void Role::setPausedByLoader(bool isPaused) {
    GodotObject::setPausedByLoader(isPaused);
    if (pathOwner()) pathOwner()->setPausedByLoader(isPaused);
}

void Role::watchScreen(bool autoPath) {
    // The lambda holds a bare `this`, so the subscription must end before the role does;
    // onRemove() sees to that through stopUpdate().
    everyTick_ = enterFrame().subscribe([this, autoPath](const FrameEvent&) { followScreen(autoPath); });
}

void Role::followScreen(bool autoPath) {
    // Otherwise the check would set a role on screen going again in the next frame of a paused
    // game.
    if (isGamePaused_) return;
    if (isOnScreen(*this)) {
        if (autoPath) startPathMovement();
        spine->resume();
    } else {
        if (autoPath) pausePathMovement();
        spine->pause();
    }
}

void Role::pause() {
    // Without this the next check would undo the pause of a role on screen.
    everyTick_.reset();
    spine->pause();
}

void Role::resume() {
    everyTick_.reset();
    spine->resume();
}

void Role::stopUpdate() {
    everyTick_.reset();
    stopPathMovement();
    spine->stopUpdate();
}

void Role::onGamePause() {
    isGamePaused_ = true;
    spine->pause();
}

void Role::onGameResume() {
    isGamePaused_ = false;
    // A watched role that is off screen is paused again by the next check.
    spine->resume();
}

void Role::onRemove() {
    // Must come before replaced_ is dropped, because the sprite's path is stopped through it.
    stopUpdate();
    fixturesMap.clear();
    replaced_ = nullptr;
}

Ref<Role> newRole(Role::Setting setting, Group& parent, const std::string& skeletonName, double scale,
                  const SpineAnimation::Exceptions& mixExceptions) {
    // Tested before a skeleton is created from the name.
    if (!isSafeName(skeletonName)) throw ProgramError("\"" + skeletonName + "\" is not the name of a role");
    const Ref<Role> role = createIn<Role>(parent, create<SpineAnimation>(skeletonName), std::move(setting));
    role->isVisible = false;
    role->spine->mixAll(mixExceptions);
    role->scale(scale, scale);
    return role;
}

Ref<Role> newRoleExt(Role::Setting setting, const Ref<SpineAnimation>& skeleton) {
    return create<Role>(skeleton, std::move(setting));
}

// The object's x and y count in its parent, so the role has to go into that same group. Inserted
// at the object's index, say 3, it pushes the object up to 4 and is drawn beneath it.
void addToLevel(std::string_view uniqueName, const Ref<DisplayObject>& role, const LevelPiece& piece) {
    const Ref<DisplayObject> object = piece.getSpriteByUniqueName(uniqueName);
    if (!object || !object->parent()) throw ProgramError("no level object " + std::string(uniqueName));
    role->x = object->x;
    role->y = object->y;
    object->parent()->insert(object->parent()->indexOf(object.get()), role);
}

// Walks through all sprites of the object's piece and looks for a role that names it as replaced.
// An object without a piece gives nothing.
Ref<Role> roleOf(const Ref<DisplayObject>& object) {
    if (const Ref<Role> role = object.as<Role>()) return role;
    const LevelObject* original = levelObject(object);
    if (!original || !original->loaderID) return {};
    for (const Ref<DisplayObject>& sprite : original->loaderID->allLevelSprites())
        if (const Ref<Role> role = sprite.as<Role>(); role && role->replacedObject() == object) return role;
    return {};
}

}  // namespace ruxi::levels
