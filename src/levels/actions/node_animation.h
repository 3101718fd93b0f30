#pragma once

#include <optional>

#include "engine/display/object.h"
#include "engine/display/transitions.h"
#include "engine/time/timers.h"
#include "levels/runtime/level_part.h"

namespace ruxi::levels {

// Shows nodes one after the other, or eases the first one through the poses of all. It rests in a pause, and
// while the first node is off the screen. When the first node is removed it ends and hides the others.
class NodeAnimation : public LevelPart {
  public:
    struct Options {
        double dt = 100;             // ms for a frame or a move
        std::optional<Easing> lerp;  // none: a flip-book
        // Otherwise a flip-book ends on its last frame, and poses begin again with a jump.
        bool cycle = true;
    };
    // There is at least one frame. Eased groups move child by child, and must have equally many.
    NodeAnimation(std::vector<Ref<DisplayObject>> frames, Options options);

    void removeSelf() override;
    void setPaused(bool isPaused) override;

  private:
    struct Pose {
        double x, y, rotation, xScale, yScale, alpha;
    };
    static Pose poseOf(const Ref<DisplayObject>& object);

    void showOnly(int index) const;
    void flip();
    void easeOn();
    void jumpToFirstPose() const;
    void followScreen();

    std::vector<Ref<DisplayObject>> frames_;
    Options options_;
    int index_ = -1;
    std::vector<Ref<DisplayObject>> movers_;  // the first frame, or its children
    std::vector<std::vector<Pose>> poses_;    // by frame and mover
    std::vector<Ref<Transition>> moves_;
    Ref<Timer> timer_;
    Subscription everyTick_;
    bool isStarted_ = true, isPaused_ = false;
};

}  // namespace ruxi::levels
