#include "app/ui/scene_tutorial_draw/side_button.h"

#include "lib/motion/animation.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"

namespace ruxi::tutorial_draw {

namespace {

constexpr double belowTop = 300, slideTime = 300;

}  // namespace

void SideButton::build() {
    button_ = widget::newEasyButton(*this, context_,
                                    {.image = options_.image, .onRelease = [this] { options_.onRelease(); }});
    const double inset = options_.inset * button_->face().width();
    shownX_ = options_.isRight ? screen().R - inset : screen().L + inset;
    button_->x = shownX_;
    button_->y = screen().T + belowTop;
    slide_.emplace(button_, context_.transMgr);
    isVisible = false;
}

void SideButton::hide() {
    const double beyond = button_->width() / 2;  // with the area that takes touches
    slide_->out({.time = slideTime, .x = options_.isRight ? screen().R + beyond : screen().L - beyond});
}

void SideButton::show(double delay) {
    slide_->in({.time = slideTime, .delay = delay, .x = shownX_});
}

void SideButton::setBreath() {
    breath(&button_->face(), 800, 0.06, context_.transMgr);
}

}  // namespace ruxi::tutorial_draw
