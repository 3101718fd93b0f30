#pragma once

#include "lib/ui/component/component.h"

namespace ruxi::component {

struct HorizontalDragOptions {
    // Called while the finger pulls the card out of the list. Returns whether it took the touch over.
    std::function<bool(TouchEvent&)> onDragUp;
    double distance = 80;  // a shorter pull decides nothing yet
};

// For the cards of a list: holds a finger until it is clear whether it pulls the
// card out or scrolls. What scrolls is left to the list around the card.
class HorizontalDrag : public Behaviour {
  public:
    using Options = HorizontalDragOptions;
    HorizontalDrag(DisplayObject& target, HorizontalDragOptions options)
        : Behaviour(target), options_(std::move(options)) {}

    // Which way a pull out of the list goes, in degrees; up is -90. Within 60 degrees of that, until this is
    // called.
    void setAngles(double least, double most) {
        leastAngle_ = least;
        mostAngle_ = most;
    }

  private:
    bool touch(TouchEvent& event) override;
    bool letsGo(TouchEvent& event) const;

    HorizontalDragOptions options_;
    double leastAngle_ = -150, mostAngle_ = -30;
};

}  // namespace ruxi::component
