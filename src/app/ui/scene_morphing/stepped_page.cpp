/*
 * Moves the step buttons and the tools out of sight and back together. The pickers group and the
 * step controller must have been made before `hide` or `show` is called.
 */
#include "app/ui/scene_morphing/stepped_page.h"

namespace ruxi::morphing {

void SteppedPage::addPickersGroup() {
    pickersGroup_ = createIn<Group>(*this);
    pickersSlide_.emplace(pickersGroup_, scene_.transMgr);
}

void SteppedPage::hide() {
    stepController_->hide();
    pickersSlide_->out({.y = pickersGroup_->contentHeight()});
}

void SteppedPage::show(double delay) {
    stepController_->show(delay);
    pickersSlide_->in({.delay = delay, .y = 0});
    bringToFront(pickersGroup_);
}

}  // namespace ruxi::morphing
