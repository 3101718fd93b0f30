#pragma once

#include "engine/time/clock.h"
#include "lib/motion/animation.h"

namespace ruxi::two_device {

// Lets a button pulse whenever it has been shown for `limit` ms while nothing happened.
class ButtonHint {
  public:
    ButtonHint(Ref<DisplayObject> button, double limit, TransitionManager& transMgr)
        : button_(std::move(button)), limit_(limit), transMgr_(transMgr) {}

    void tick() {
        if (!button_->isVisible || (idle_ += tickTime) <= limit_) return;
        stop();
        hint(button_, {.delay = 50, .count = 3}, transMgr_);
    }
    void reset() { idle_ = 0; }
    void stop() {
        transMgr_.cancel(button_);
        button_->xScale = button_->yScale = button_->alpha = 1;
        reset();
    }

  private:
    Ref<DisplayObject> button_;
    double limit_, idle_ = 0;
    TransitionManager& transMgr_;
};

}  // namespace ruxi::two_device
