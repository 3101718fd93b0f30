/*
 * Ties one slider to the object selected on a drawing: a finger's moves become scale values, and a
 * selection sets the slider to the object's present size. object_ and target_ are one thing seen
 * twice and change together. Setting the slider emits onMove as well, so resize() drops fake
 * values; otherwise selecting something would already resize it.
 */
#include "lib/ui/slider_scale_manager.h"

namespace ruxi {

namespace {

// The middle of the band in which a value lies. The bands are narrower than the
// slider is long: below the first one a wheel gets no smaller.
double wheelStep(double value) {
    // 0.45 lies between 0.375 and 0.5 and gives 0.4375; -0.1 gives 0, the first size; -1 gives
    // -0.6875. An end belongs to the band below it.
    double start = -0.75;
    for (const double end :
         {-0.625, -0.5, -0.375, -0.25, -0.125, 0.125, 0.25, 0.375, 0.5, 0.625, 0.75, 0.875}) {
        if (value <= end) return (start + end) / 2;
        start = end;
    }
    return (start + 1) / 2;
}

}  // namespace

SliderScaleManager::SliderScaleManager(TransitionManager& transMgr, Ref<Slider> slider,
                                       Callback<DisplayObject&> checkBounds)
    : transMgr_(transMgr), slider_(std::move(slider)), checkBounds_(std::move(checkBounds)) {
    slider_->alpha = 0;
    moves_ = slider_->onMove.subscribe([this](Slider&) { resize(); });
    releases_ = slider_->onRelease.subscribe([this](Slider&) {
        if (hasTarget()) checkBounds_(*object_);
    });
}

void SliderScaleManager::setCurrentScaleTarget(const Ref<DisplayObject>& object) {
    auto* target = dynamic_cast<ScaleTarget*>(object.get());
    if (!target) return;
    if (hasTarget()) target_->setOutlineVisible(false);
    object_ = object;
    target_ = target;
    target_->setOutlineVisible(true);
    const double value = target_->getScaleValue();
    const auto [below, above] = target_->getScaleRange();
    // Each side of 0 is stretched over its half of the slider: a value of -0.25 with 0.5 below
    // becomes -0.5, which puts the slider at 0.25.
    slider_->setSliderValue((value / (value < 0 ? below : above) + 1) / 2);
    makeScaleSliderVisible(true);
}

void SliderScaleManager::makeScaleSliderVisible(bool isVisible) {
    if (!hasTarget()) return;
    transMgr_.cancel(slider_);
    transMgr_.add(slider_, {.time = 150, .alpha = isVisible ? 1.0 : 0.0});
    // The selection is dropped at once while the slider still fades, so a move during the fade
    // resizes nothing.
    if (isVisible) return;
    target_->setOutlineVisible(false);
    target_ = nullptr;
    object_ = nullptr;
}

void SliderScaleManager::prepareToDraw() {
    makeScaleSliderVisible(false);
    // The call above does nothing without a target, so the slider is also hidden outright.
    slider_->isVisible = false;
}

void SliderScaleManager::prepareToAttach(const Ref<DisplayObject>& topActiveObject) {
    // A fade-out still under way would take alpha back to 0.
    transMgr_.cancel(slider_);
    slider_->alpha = 1;
    prepareToWheel(topActiveObject);
}

void SliderScaleManager::prepareToWheel(const Ref<DisplayObject>& topActiveObject) {
    slider_->isVisible = true;
    if (topActiveObject && topActiveObject->isOnDisplay()) setCurrentScaleTarget(topActiveObject);
}

void SliderScaleManager::resize() {
    if (slider_->isFake() || !hasTarget()) return;
    const double value = 2 * slider_->value() - 1;
    if (target_->isWheel())
        resizeWheel(wheelStep(value));
    else
        target_->setScaleValue(value);
}

void SliderScaleManager::resizeWheel(double value) {
    // The point half the height below the origin: the foot of a wheel that is centred on its
    // origin.
    const auto ground = [this] { return object_->localToContent({0, object_->height() / 2}); };
    const Vec2 before = ground();
    target_->setScaleValue(value);
    // If shrinking lifts the foot from 300 to 280, the wheel goes 20 down. The way is converted
    // because translate() counts in the parent's frame.
    const Vec2 way = wayInParent(*object_, {0, before.y - ground().y});
    object_->translate(way.x, way.y);
}

}  // namespace ruxi
