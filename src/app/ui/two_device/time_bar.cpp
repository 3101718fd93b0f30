/*
 * Shows the time of a turn running out and reports the end through timeIsUp. The owner drives it
 * with update(), and reset() starts it over.
 */
#include "app/ui/two_device/time_bar.h"

#include "lib/system/screen.h"

namespace ruxi::two_device {

void TimeBar::build() {
    const std::string folder = "assets/images/scene/connect/time_bar/";
    const Ref<Image> frame = createIn<Image>(*this, folder + "time_bar_frame.png");
    container_ = createIn<Container>(*this, 0.0, 0.0, frame->width(), frame->height());
    bar_ = createIn<Image>(*container_, folder + "time_bar.png");
    clock_ = createIn<Image>(*this, folder + "clock.png", 0.0, -8.0);
    clock_->name = "clock";
    x = screen().CX;
    y = screen().T + height();
    isVisible = false;
    show();
}

void TimeBar::update(double seconds) {
    if (isUp_) return;
    timePast_ += seconds;
    isUp_ = timePast_ >= totalTime_;
    show();
    // isUp_ is set before the signal, so a listener may call reset(); without a reset, further
    // updates do nothing.
    if (isUp_) timeIsUp.emit();
}

void TimeBar::reset() {
    timePast_ = 0;
    isUp_ = false;
    show();
}

// The clipping window slides off the bar, which stays where it is.
void TimeBar::show() {
    // A bar 198 wide at half time gives 100: the window moves right by 100 and the bar back by
    // 100. The extra 2 take it wholly out of the window at the end.
    const double way = (bar_->width() + 2) * std::min(timePast_ / totalTime_, 1.0);
    container_->x = way;
    bar_->x = -way;
    clock_->x = way - container_->width() / 2;
}

}  // namespace ruxi::two_device
