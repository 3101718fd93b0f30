#pragma once

#include "levels/documents/level_events.h"
#include "levels/documents/level_settings.h"

namespace ruxi::levels {

// One picture of a sheet, at its own size.
struct SheetPicture {
    Picture picture;
    Vec2 size;
};

// Plays an animation of a sheet document on a sprite. It advances at most one frame in a tick and drops
// the time beyond a frame's end. Time spent paused counts towards the frame on which it was paused.
class LHAnimationNode : public RefCounted {
  public:
    // Leaves out the frames that the sheet lacks. Null, with a console line, when none is left.
    static Ref<LHAnimationNode> make(const AnimationUse& use, const VandemapSettings& settings);

    const std::string lhUniqueName;
    Playback playback;
    LHSprite* displaySprite = nullptr;  // owns the node

    int numberOfFrames() const { return static_cast<int>(frames_.size()); }
    int currentFrame() const { return currentFrame_; }  // from 1
    double animationTime() const;                       // of one pass, in seconds
    bool isPaused() const { return !everyTick_.isActive(); }

    void play();
    void pause() { everyTick_.reset(); }
    // Shows a frame; a number out of range shows the current one again.
    void setCurrentFrame(int number);
    // Pauses and counts from frame 1 again, but shows that only if the playback asks for it.
    void stopAnimation();

  private:
    explicit LHAnimationNode(const AnimationUse& use) : lhUniqueName(use.name), playback(use.playback) {}

    void step(double now);
    bool endPass();

    std::vector<AnimationInfo::Step> frames_;
    std::vector<SheetPicture> pictures_;
    int currentFrame_ = 1, repetitionsPerformed_ = 0;
    std::optional<double> frameStart_;  // seconds; taken at the first step
    Subscription everyTick_;
};

}  // namespace ruxi::levels
