/*
 * Builds a sprite from its SpriteInfo, as an animation or else as one picture of a sheet, and then
 * drives its playback, path movement and joints. spriteWithInfo() constructs the sprite, shows
 * something on it and only then copies the body data; the body itself waits for
 * createPhysicObjectForSprite(). Playback and path calls are passed on to activeAnimation_ and
 * pathMovement_, and either may be null. onRemove() lets go of both and clears the pointers that
 * the animation nodes hold to the sprite.
 */
#include "levels/documents/lh_sprite.h"

#include "levels/documents/sheet_cache.h"
#include "levels/documents/vandemap_loader.h"

namespace ruxi::levels {

namespace {

// With dynamic loading the index is the position in frameNames, and an unknown name falls back to
// frame 0. With names a, b, c, "c" gives 2 and "x" gives 0. Otherwise frameIndex decides, and an
// unknown name gives nullopt.
std::optional<int> frameOf(const SheetEntry& sheet, const std::string& name, bool isDynamic) {
    if (isDynamic) {
        const auto first = std::ranges::find(sheet.frameNames, name);
        return first == sheet.frameNames.end() ? 0 : first - sheet.frameNames.begin();
    }
    const auto found = sheet.frameIndex.find(name);
    return found == sheet.frameIndex.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace

Ref<LHSprite> LHSprite::spriteWithInfo(Group& parent, const SpriteInfo& info,
                                       const VandemapSettings& settings) {
    const Ref<LHSprite> sprite = createIn<LHSprite>(parent, info, settings);
    // The single picture is tried only when there is no main animation. The sprite is in the
    // parent by now, so one with nothing to show has to be taken out again.
    if (!sprite->showAnimation() && !sprite->showSinglePicture()) {
        sprite->removeSelf();
        return {};
    }
    sprite->takeBodyInfo();
    return sprite;
}

// Bases are initialised before members, so position and node data are read from info before it is
// moved into spriteInfo. From then on only spriteInfo may be read.
LHSprite::LHSprite(SpriteInfo info, VandemapSettings settings)
    : Rect(info.position.x, info.position.y, 0, 0),
      LHNode(*this, NodeType::sprite, info),
      spriteInfo(std::move(info)),
      settings(std::move(settings)) {
    xScale = spriteInfo.scale.x;
    yScale = spriteInfo.scale.y;
    rotation = spriteInfo.angle;
    alpha = spriteInfo.opacity;
    isVisible = spriteInfo.isDrawable;
    tint = spriteInfo.colour;
}

bool LHSprite::showAnimation() {
    const Ref<LHAnimationNode> main =
        spriteInfo.animation ? LHAnimationNode::make(*spriteInfo.animation, settings) : nullptr;
    // Without a main animation the other ones are not made either, and the caller goes on to the
    // single picture.
    if (!main) return false;
    for (const AnimationUse& use : spriteInfo.otherAnimations)
        if (const Ref<LHAnimationNode> other = LHAnimationNode::make(use, settings))
            animations_.push_back(other);
    animations_.push_back(main);
    // Each node gets its displaySprite before prepareAnimationNamed() sets the first frame.
    for (const Ref<LHAnimationNode>& animation : animations_) animation->displaySprite = this;
    prepareAnimationNamed(main->lhUniqueName);
    if (activeAnimation_ && activeAnimation_->playback.startsAtLaunch) playAnimation();
    return true;
}

bool LHSprite::showSinglePicture() {
    SHSceneNode& scene = sceneNodeForSHDocument(spriteInfo.sceneName, settings);
    const SheetEntry* entry = scene.sheetOptionsForImageNamed(spriteInfo.sheetName);
    if (!entry) return false;
    const std::optional<int> index = frameOf(*entry, spriteInfo.spriteName, settings.dynamicLoad);
    // Reached only without dynamic loading, since frameOf() finds some index otherwise.
    if (!index) {
        logLine("Info for sprite named " + spriteInfo.spriteName + " could not be found in sheet named " +
                spriteInfo.sheetName);
        return false;
    }
    const Vec2 size{entry->frames[*index].width, entry->frames[*index].height};
    // A captured scene needs no sheet here: the sprite takes its size from the frame entry, stays
    // hidden and counts as shown, so that spriteWithInfo() keeps it.
    if (scene.isCaptured() && !settings.dynamicLoad) {
        show({{}, size});
        isVisible = false;
        return true;
    }
    const Ref<Sheet> sheet = scene.getSheet(spriteInfo.sheetName, spriteInfo.sheetImage);
    if (sheet) show({sheet->picture(*index), size});
    return static_cast<bool>(sheet);
}

void LHSprite::show(const SheetPicture& picture) {
    fill.picture = picture.picture;
    setSize(picture.size.x, picture.size.y);
}

// The sprite's own body data is used unless it is marked isHandledBySH and the sheet document
// knows the sprite; then that entry decides, even if it has no body. If the document has no such
// entry, the sprite's own data stays in use.
void LHSprite::takeBodyInfo() {
    const std::optional<BodyInfo>* body = &spriteInfo.body;
    if (*body && (*body)->isHandledBySH)
        if (const SpriteInfo* entry = sceneNodeForSHDocument(spriteInfo.sceneName, settings)
                                          .infoForSpriteNamed(spriteInfo.spriteName, spriteInfo.sheetName))
            body = &entry->body;
    if (!*body) return;
    physicProperties = (*body)->properties;
    lhFixtures = (*body)->fixtures;
}

// The old body goes first, so a repeated call replaces it instead of adding a second one.
// Properties without an object type therefore just leave the sprite without a body.
void LHSprite::createPhysicObjectForSprite(const PhysicProperties& properties) {
    physics::dropBody(*this);
    if (!properties.objectType || isRemoved()) return;
    // No shape is left out here, however small, since lhFixtures goes by their numbers.
    physics::BodyOptions options = properties.body;
    options.type = *properties.objectType;
    options.fixtures = scaledFixtures(*this, properties);
    physics::addBody(*this, options);
}

void LHSprite::transformScale(double x, double y) {
    xScale = x;
    yScale = y;
    // Fixtures are scaled when the body is made, so a new scale needs a new body. It is made from
    // physicProperties, whatever properties the old one came from.
    if (physicProperties && physics::bodyOf(*this)) createPhysicObjectForSprite(*physicProperties);
}

void LHSprite::setPausedByLoader(bool isPaused) {
    if (isPaused) {
        // The flags are read before anything is paused, and gathered with |= so that a second
        // pause in a row does not lose them: the first sets true, the second adds false, and true
        // remains.
        resumesPath_ |= !isPathMovementPaused();
        resumesAnimation_ |= !isAnimationPaused();
        pausePathMovement();
        pauseAnimation();
        return;
    }
    // The exchange clears the flag, so resuming twice starts nothing a second time.
    if (std::exchange(resumesPath_, false)) startPathMovement();
    if (std::exchange(resumesAnimation_, false)) playAnimation();
}

void LHSprite::onRemove() {
    pauseAnimation();
    activeAnimation_ = nullptr;
    // The member list is emptied before the loop. Nodes may outlive the sprite through other
    // references, so each is paused and loses its pointer to it.
    for (const Ref<LHAnimationNode>& animation : std::exchange(animations_, {})) {
        animation->pause();
        animation->displaySprite = nullptr;
    }
    stopPathMovement();
    removeAllAttachedJoints();
    events = {};
}

// --- Animations

void LHSprite::prepareAnimationNamed(std::string_view name) {
    // pauseAnimation() reaches only the active node, so the old one must be paused before
    // activeAnimation_ changes.
    pauseAnimation();
    const auto found =
        std::ranges::find_if(animations_, [&](const auto& node) { return node->lhUniqueName == name; });
    activeAnimation_ = found == animations_.end() ? nullptr : *found;
    setAnimationFrame(1);
}

void LHSprite::playAnimation() {
    if (activeAnimation_) activeAnimation_->play();
}

void LHSprite::pauseAnimation() {
    if (activeAnimation_) activeAnimation_->pause();
}

void LHSprite::restartAnimation() {
    setAnimationFrame(1);
    playAnimation();
}

void LHSprite::setAnimationFrame(int number) {
    if (activeAnimation_) activeAnimation_->setCurrentFrame(number);
}

void LHSprite::setNextFrameAndLoop() {
    // Of 5 frames, 3 leads to 4 and 5 leads back to 1.
    setAnimationFrame(isAnimationAtLastFrame() ? 1 : currentAnimationFrame() + 1);
}

void LHSprite::setPreviousFrameAndLoop() {
    // Of 5 frames, 4 leads to 3 and 1 leads to 5.
    setAnimationFrame(currentAnimationFrame() == 1 ? numberOfFrames() : currentAnimationFrame() - 1);
}

// --- Paths

void LHSprite::prepareMovementOnPathWithUniqueName(const std::string& name) {
    if (isRemoved()) return;
    if (name.empty()) return logLine("Invalid argument in prepareMovementOnPathWithUniqueName");
    const Ref<LHBezier> track = VandemapLoader::findTrack(name, lhParentLoader);
    if (!track)
        return logLine("UniqueName " + name + " for path is not valid. Path movement is ignored on sprite " +
                       lhUniqueName);
    // The old movement is stopped only after the name and track have been checked, so a wrong name
    // leaves it as it was.
    stopPathMovement();
    pathName_ = name;
    pathMovement_ = new LHPathNode(track->lhPathPoints(), *this);
    const PathDefaults& defaults = spriteInfo.path;
    pathMovement_->flipX = defaults.flipX;
    pathMovement_->flipY = defaults.flipY;
    pathMovement_->isCyclic = defaults.isCyclic;
    pathMovement_->axisOrientation = defaults.orientation;
    pathMovement_->restartOtherEnd = defaults.restartsAtOtherEnd;
    pathMovement_->speed = defaults.speed;
    pathMovement_->setStartAtEndPoint(defaults.startPoint);
}

void LHSprite::preparePathMovement() {
    // A name prepared earlier wins over the one in the document. pathName_ outlives
    // stopPathMovement(), so the same track can be prepared again after a stop.
    if (pathName_.empty() && !spriteInfo.path.name) return;
    prepareMovementOnPathWithUniqueName(pathName_.empty() ? *spriteInfo.path.name : pathName_);
    // Only this way of preparing applies isRelative; prepareMovementOnPathWithUniqueName() by
    // itself does not.
    if (pathMovement_) pathMovement_->setMoveUsingDelta(spriteInfo.path.isRelative);
}

void LHSprite::startPathMovement() {
    if (pathMovement_) pathMovement_->setPaused(false);
}

void LHSprite::pausePathMovement() {
    if (pathMovement_) pathMovement_->setPaused(true);
}

void LHSprite::stopPathMovement() {
    // The member is emptied before the node is removed, so code that runs during the removal finds
    // no movement.
    if (const Ref<LHPathNode> movement = std::exchange(pathMovement_, {})) movement->removeSelf();
}

void LHSprite::restartPathMovement() {
    if (pathMovement_) pathMovement_->restart();
}

void LHSprite::setPathMovementStartPoint(int point) {
    if (point != 0 && point != 1) return logLine("Valid start path movement points are 0 and 1");
    if (pathMovement_) pathMovement_->setStartAtEndPoint(point);
}

void LHSprite::setPathMovementOrientation(int orientation) {
    if (orientation < 0 || orientation > 2)
        return logLine(
            "ERROR: Path movement orientation can only be 0 - no orientation 1 - x orientation, "
            "2 - y orientation: Yours is: " +
            std::to_string(orientation));
    if (pathMovement_) pathMovement_->axisOrientation = orientation;
}

// --- Joints

const LevelJoint* LHSprite::jointWithUniqueName(std::string_view name) const {
    // Dead joints stay listed, so they are passed over here and a later live one of the same name
    // can be found. The result points into lhAttachedJoint and does not survive a change of that
    // list.
    for (const LevelJoint& entry : lhAttachedJoint)
        if (entry.name == name && entry.joint->isAlive()) return &entry;
    return nullptr;
}

void LHSprite::removeJoint(const Ref<physics::Joint>& joint) {
    if (!joint) return;
    joint->removeSelf();
    // The loader is told as well, but the entry in lhAttachedJoint is not erased here, which lets
    // removeAllAttachedJoints() call this while it loops over that list.
    if (lhParentLoader) lhParentLoader->forgetJoint(joint);
}

void LHSprite::removeAllAttachedJoints() {
    for (const LevelJoint& entry : lhAttachedJoint) removeJoint(entry.joint);
}

}  // namespace ruxi::levels
