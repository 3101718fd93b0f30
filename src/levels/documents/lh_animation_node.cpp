/*
 * Builds the frame list of a sheet animation and shows it on a sprite, tick by tick. make() pairs
 * the document's steps with pictures of the sheet; displaySprite has to be set afterwards, or
 * play() does nothing. While playing, step() moves on when the present frame's time is over, and
 * at the last frame asks endPass() whether to continue. currentFrame_ counts from 1 and picks from
 * both lists at index currentFrame_ - 1.
 */
#include "levels/documents/lh_animation_node.h"

#include "engine/time/frames.h"
#include "levels/documents/lh_sprite.h"
#include "levels/documents/sheet_cache.h"

namespace ruxi::levels {

namespace {

constexpr double roundingError = 1e-9;  // six ticks must count as a tenth of a second

}  // namespace

Ref<LHAnimationNode> LHAnimationNode::make(const AnimationUse& use, const VandemapSettings& settings) {
    SHSceneNode& scene = sceneNodeForSHDocument(use.sceneName, settings);
    const AnimationInfo* info = scene.infoForAnimationNamed(use.name);
    if (!info) {
        logLine("ERROR: Animation info is nil. Probably animation could not be found.");
        logLine(
            "ERROR: Probably Quiltsheet document where this animation was created is in older format. "
            "Open it with latest version of Quiltsheet and re-save it.");
        return {};
    }
    const Ref<Sheet> sheet = scene.getSheet(info->sheetName, info->sheetImage);
    if (!sheet) return {};

    const Ref<LHAnimationNode> node = new LHAnimationNode(use);
    const SheetEntry& entry = *scene.infoForSheetNamed(info->sheetName);
    for (const AnimationInfo::Step& frame : info->frames) {
        // frames_ and pictures_ are read with one index, so a step has to enter both or neither.
        if (entry.frameIndex.contains(frame.frameName)) node->frames_.push_back(frame);
        for (int i = 0; i < sheet->count(); ++i)
            if (entry.frameNames[i] == frame.frameName)
                node->pictures_.push_back(
                    {sheet->picture(i), {entry.frames[i].width, entry.frames[i].height}});
    }
    if (!node->frames_.empty()) return node;
    logLine("The animation " + use.name + " has no frames in sheet named " + info->sheetName);
    return {};
}

double LHAnimationNode::animationTime() const {
    double units = 0;
    // Delays of 1, 2 and 1 units at 0.1 seconds a unit make 0.4 seconds.
    for (const AnimationInfo::Step& frame : frames_) units += frame.delay;
    return units * playback.delayPerUnit;
}

void LHAnimationNode::play() {
    if (!displaySprite || !isPaused()) return;
    everyTick_ = enterFrame().subscribe([this](const FrameEvent& event) { step(event.time / 1000); });
}

void LHAnimationNode::setCurrentFrame(int number) {
    if (number >= 1 && number <= numberOfFrames()) currentFrame_ = number;
    if (displaySprite) displaySprite->show(pictures_[currentFrame_ - 1]);
}

void LHAnimationNode::stopAnimation() {
    pause();
    currentFrame_ = 1;
    if (playback.restoresOriginalFrame) setCurrentFrame(1);
}

void LHAnimationNode::step(double now) {
    if (!frameStart_) {
        frameStart_ = now;
        return;
    }
    if (now - *frameStart_ + roundingError < frames_[currentFrame_ - 1].delay * playback.delayPerUnit) return;
    frameStart_ = now;

    // Listeners may drop the sprite, which owns this node, so both are held until the last signal
    // is out.
    const Ref<LHAnimationNode> alive = this;
    const Ref<LHSprite> sprite = displaySprite;
    const bool isLast = currentFrame_ == numberOfFrames();
    // The pass is closed while its last frame still shows. If no other pass follows, no frame
    // change is reported.
    if (isLast && !endPass()) return;
    setCurrentFrame(isLast ? 1 : currentFrame_ + 1);
    const UserInfo& info = frames_[currentFrame_ - 1].notifications;
    levelEvents().animationHasChangedFrame.emit(*sprite, info);
    sprite->events.animationHasChangedFrame.emit(*sprite, info);
}

// Returns whether another pass follows.
bool LHAnimationNode::endPass() {
    LHSprite& sprite = *displaySprite;
    levelEvents().animationHasEnded.emit(sprite);
    sprite.events.animationHasEnded.emit(sprite);
    // A listener may have removed the sprite, or prepared another animation.
    if (sprite.activeAnimation().get() != this) return false;
    // From a count of 0, 3 repetitions go on at 1 and 2 and stop at 3; a value of 0 or 1 gives a
    // single pass. A looping playback leaves the count alone.
    if (playback.loops || ++repetitionsPerformed_ < playback.repetitions) return true;
    stopAnimation();
    return false;
}

}  // namespace ruxi::levels
