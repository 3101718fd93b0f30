/*
 * Builds sliders that report numbers from a range. A move of the knob arrives as a share, is
 * rounded to a step, shown in the box and then sent to listeners. The list stacks such editors and
 * passes each change on with the name of its range, so equal names could not be told apart.
 */
#include "devtools/experiments/value_editor.h"

#include <sstream>

#include "devtools/experiments/helpers.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/helpers.h"
#include "lib/ui/component/slider.h"

namespace ruxi::devtools {

namespace {

constexpr double sliderWidth = 300, positions = 100, knobRadius = 20, sliderHeight = 72;
constexpr double fontSize = 26, boxHeight = 40, boxPadding = 8;
// From the ends of the knob's travel.
constexpr double labelGap = knobRadius + 10, boxGap = knobRadius + 20;

// The stream's default format drops trailing zeros and keeps six significant digits.
std::string numberText(double value) {
    std::ostringstream text;
    text << value;
    return text.str();
}

}  // namespace

void ValueEditor::build() {
    name = range_.name;
    createIn<Text>(*this,
                   {.text = name + ":", .x = -sliderWidth / 2 - labelGap, .size = fontSize, .colour = black})
        ->anchorX = 1;
    addSlider();
    const double boxLeft = sliderWidth / 2 + boxGap;
    box_ = createIn<Rect>(*this, boxLeft, 0, 0, boxHeight);
    box_->tint = black;
    valueText_ = createIn<Text>(*this, {.x = boxLeft + boxPadding / 2, .size = fontSize});
    // Anchored at the left, box and text grow to the right, away from the slider.
    box_->anchorX = valueText_->anchorX = 0;
    // Only the text is set here; no change is sent until the knob moves. A minimum of 0 starts as
    // "0.0", one of 0.5 as "0.5".
    showValue(numberText(range_.min) + (range_.min == std::floor(range_.min) ? ".0" : ""));
}

void ValueEditor::addSlider() {
    createIn<Rect>(*this, 0, 0, sliderWidth, 10, 5)->tint = house::cloud;
    const Ref<Group> knob = createIn<Group>(*this, -sliderWidth / 2, 0);
    knob->name = "knob";
    const Ref<Rect> touchArea = createIn<Rect>(*knob, 0, 0, sliderHeight, sliderHeight);
    // Unseen but open to touches, this square makes the knob easier to hit than its circle 40
    // wide.
    touchArea->isVisible = false;
    touchArea->isHitTestable = true;
    createIn<Circle>(*knob, 0, 0, knobRadius)->tint = house::tomato;
    component::add<component::Slider>(
        *knob, {.region = {-sliderWidth / 2, 0, sliderWidth / 2, 0},
                .onControl = [this](component::SliderEvent& event) { slideTo(event.value); }});
}

void ValueEditor::slideTo(double share) {
    // For a range of 0 to 5, a share of 0.376 rounds to 38 positions and gives 1.9.
    const double value = std::lerp(range_.min, range_.max, std::round(share * positions) / positions);
    showValue(numberText(value));
    valueChange.emit(value);
}

void ValueEditor::showValue(const std::string& text) {
    valueText_->setText(text);
    box_->setWidth(valueText_->width() + boxPadding);
}

void ListEditor::build() {
    double top = 0;
    for (const ValueRange& range : ranges_) {
        const Ref<ValueEditor> editor = createIn<ValueEditor>(*this, range);
        editor->y = top;
        top += editor->height();
        editor->valueChange.add([this, key = range.name](double value) { onChange_(key, value); });
    }
    // Last, because it needs the full column.
    centeringDisplayGroup(*this);
}

}  // namespace ruxi::devtools
