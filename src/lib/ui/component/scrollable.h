#pragma once

#include <algorithm>

#include "lib/system/callback.h"
#include "lib/system/timer_manager.h"
#include "lib/system/transition_manager.h"
#include "lib/ui/axis.h"
#include "lib/ui/component/component.h"
#include "lib/ui/fingers.h"

namespace ruxi::component {

// How far inside the edges a strip rests when it is scrolled to its start or end.
struct Padding {
    double leading = 0, trailing = 0;
};

struct ScrollableOptions {
    Direction direction = Direction::horizontal;
    Padding padding;
    double initW = 0;  // by how much the strip is longer than what it scrolls in
    bool isScrollable = true;
    Callback<TouchEvent&> touchCallBack;  // every touch that reaches the strip
    Callback<TouchEvent&> onAfter;        // a finger was lifted
};

// Scrolls a strip inside its parent with one or more fingers: it glides on when
// let go, unless they only slipped a little, resists at its ends and returns to them. It adopts fingers that
// what lies on it gave up.
class Scrollable : public Behaviour {
  public:
    using Options = ScrollableOptions;
    // The strip stands at its start, without the padding.
    Scrollable(DisplayObject& target, ScrollableOptions options);

    void setScrollable(bool isScrollable) { options_.isScrollable = isScrollable; }
    bool isScrollable() const { return options_.isScrollable; }
    // The strip's places when it is scrolled to its start and to its end. One that is
    // shorter than what it scrolls in stays at its start.
    double startPlace() const { return initPlace_ + options_.padding.leading; }
    double endPlace() const {
        return std::min(startPlace(), initPlace_ - options_.initW - options_.padding.trailing);
    }
    const Padding& padding() const { return options_.padding; }
    void setPadding(Padding padding) { options_.padding = padding; }
    // The strip has another length, and another place when it stands at its start.
    void measure(double initPlace, double initW) {
        initPlace_ = initPlace;
        options_.initW = initW;
    }
    // Takes a finger over that what lies on the strip held until now.
    void adopt(const TouchEvent& event);
    // Brings a strip that lies beyond an end back to it.
    void scrollToProperPosition();
    // Ends a glide or a return, where the strip is now.
    void stop();

  private:
    // Beyond which of its ends the strip was pulled.
    enum class End { none, start, end };
    End endPassed(const Padding& padding) const;

    bool touch(TouchEvent& event) override;
    void drag(const TouchEvent& event);
    void lift(const TouchEvent& event);
    void fling();
    void glide(double step);
    double& place() { return placeAlong(target(), options_.direction); }

    ScrollableOptions options_;
    double initPlace_;
    Fingers fingers_;
    double speed_ = 0;      // a step of the glide, 10 ms
    bool isSwipe_ = false;  // a finger went further than a tap may
    TimerManager timerMgr_;
    TransitionManager transMgr_;
};

}  // namespace ruxi::component
