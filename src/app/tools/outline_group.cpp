#include "app/tools/outline_group.h"

#include <algorithm>
#include <cmath>

#include "strokes/drawing/course_config.h"

namespace ruxi {

namespace {

constexpr double outlineWidth = 16;  // by how much the rim is wider than the picture
constexpr double shrinkRange = course::pasterScaleRange.below, growRange = course::pasterScaleRange.above;
constexpr double smallestScale = 0.1;

}  // namespace

void OutlineGroup::build() {
    const PictureSize size = recordedSize(filename).value_or(PictureSize{});
    selectedOutline_ =
        createIn<Image>(*this, Picture(filename), size.width + outlineWidth, size.height + outlineWidth);
    selectedOutline_->fill.effect = "colored_outline";
    selectedOutline_->isVisible = false;
    Sticker::build();
}

void OutlineGroup::setScaleValue(double value) {
    if (initScaleValue_ == 0) initScaleValue_ = std::abs(xScale);
    const double change = value * (value < 0 ? shrinkRange : growRange);
    const double factor = std::max(initScaleValue_ + change, smallestScale) / std::abs(xScale);
    scale(factor, factor);
    scaleOutline();
}

double OutlineGroup::getScaleValue() const {
    if (initScaleValue_ == 0) return 0;
    const double change = std::abs(xScale) - initScaleValue_;
    return change / (change < 0 ? shrinkRange : growRange);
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
