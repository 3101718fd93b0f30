#pragma once

#include <optional>
#include <vector>

#include "engine/time/easing.h"
#include "lib/system/callback.h"
#include "lib/system/timer_manager.h"
#include "lib/ui/axis.h"
#include "lib/ui/component/component.h"

namespace ruxi::spare {

struct InertialScrollOptions {
    Direction direction = Direction::vertical;
    Callback<> onMoved;  // before the view moves
};

// Lets a finger push a list along one axis of its parent, usually a container; it glides on after
// the release and springs back from its ends. The limits are taken when it is added, with the list
// at 0. Its touches go on to what lies below.
class InertialScroll : public component::Behaviour {
  public:
    using Options = InertialScrollOptions;
    InertialScroll(DisplayObject& view, Options options);

    // An item of the list that is being pressed, and gives that up when the list moves.
    struct PressedChild {
        Ref<Timer> tapDelay;
        Callback<> reset;
    };
    std::optional<PressedChild> focusChild;

    void disable() override;

  private:
    struct Dot {
        double place, time;
    };
    bool touch(TouchEvent& event) override;
    void grab(const TouchId& finger, double fingerPlace);
    void drag(double fingerPlace);
    void releaseChild();
    void letGo();
    void glide(double speed);
    void springBack(Easing easing);
    double& place() const { return placeAlong(target(), options_.direction); }
    bool isBeyond(double place) const { return place < limits_.low || place > limits_.high; }

    Options options_;
    Span limits_;
    std::optional<TouchId> finger_;
    double grabOffset_ = 0;
    std::vector<Dot> moveDots_;
    TimerManager timerMgr;
};

}  // namespace ruxi::spare
