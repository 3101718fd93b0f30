#pragma once

#include <memory>

#include "levels/exports/curve.h"

namespace ruxi::levels {

// Moves one object along a curve. It is made stopped, and ends with its target.
// Stopping is no pause: the time goes on, and the next start catches up with it.
class GodotPathFollow : public RefCounted {
  public:
    // Without a curve it bakes its own.
    explicit GodotPathFollow(PathMotion motion, std::shared_ptr<const Curve> curve = {});

    const PathMotion motion;
    const std::shared_ptr<const Curve> curve;
    Signal<> restartedAtOtherEnd;

    // The rotation it has now is the one for going straight up.
    void setTarget(const Ref<DisplayObject>& target);
    const Ref<DisplayObject>& target() const { return target_; }

    void startPathMovement();
    void stopPathMovement();
    // While it is paused its time stands still, whether it is started or not.
    void setPaused(bool isPaused);
    bool isStarted() const { return everyTick_.isActive(); }
    void clearSelf();  // stops and lets go of the target

    // The point at a share of the way, in the present direction of travel.
    std::optional<Vec2> interpolateBaked(double fraction) const;

  private:
    void step(double now);
    void endPass();
    void face(Vec2 point, double fraction);

    Ref<DisplayObject> target_;
    Subscription everyTick_;
    bool isBackwards_;
    double seconds_ = 0;  // into the present pass
    std::optional<double> lastTime_;
    std::optional<double> pausedAt_;
    double initAngle_ = 0;
    std::optional<Vec2> targetOffset_;  // from the start of the way, fixed at the first start
};

}  // namespace ruxi::levels
