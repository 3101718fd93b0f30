#include "app/tools/outline_group.h"

#include <algorithm>
#include <cmath>

#include "strokes/drawing/course_config.h"

namespace ruxi {

namespace {

constexpr double outlineWidth = 16;  // by how much the rim is wider than the picture
constexpr double smallestScale = 0.1;

// How far the slider goes in the direction of a change.
double rangeFor(double change) {
    return change < 0 ? course::pasterScaleRange.below : course::pasterScaleRange.above;
}

}  // namespace

void OutlineGroup::build() {
    Sticker::build();
    view_ = child(0);
    if (options_.noOutline) return;
    selectedOutline_ = createIn<Image>(*this, Picture(filename), view_->width() + outlineWidth,
                                       view_->height() + outlineWidth);
    selectedOutline_->fill.effect = "colored_outline";
    selectedOutline_->isVisible = false;
    sendToBack(selectedOutline_);
}

void OutlineGroup::onRemove() {
    if (calibrateLine_) calibrateLine_->removeSelf();
}

void OutlineGroup::setOutlineVisible(bool isVisible) {
    if (selectedOutline_) selectedOutline_->isVisible = isVisible;
}

void OutlineGroup::updateCalibrateLine(bool isShown, Group& parent) {
    if (!calibrateLine_) calibrateLine_ = createIn<CalibrateLine>(parent);
    calibrateLine_->placeUnder(*view_, parent);
    calibrateLine_->isVisible = isShown;
}

void OutlineGroup::setScaleValue(double value) {
    if (initScaleValue_ == 0) initScaleValue_ = std::abs(xScale);
    const double change = value * rangeFor(value);
    const double factor = std::max(initScaleValue_ + change, smallestScale) / std::abs(xScale);
    scale(factor, factor);
    if (selectedOutline_) scaleOutline();
}

double OutlineGroup::getScaleValue() const {
    if (initScaleValue_ == 0) return 0;
    const double change = std::abs(xScale) - initScaleValue_;
    return change / rangeFor(change);
}

// The rim is as wide beside a large sticker as beside a small one.
void OutlineGroup::scaleOutline() {
    const auto stretch = [](double length, double scale) {
        return (length - outlineWidth + outlineWidth / std::abs(scale)) / length;
    };
    selectedOutline_->xScale = stretch(selectedOutline_->width(), xScale);
    selectedOutline_->yScale = stretch(selectedOutline_->height(), yScale);
}

}  // namespace ruxi
