/*
 * Builds the sheet that both canvas managers draw on, and handles its brush sizes, its wheels and
 * the common part of the saved document. The body with the canvases lies inside the car, next to
 * the wheels, so the car can be saved as a whole and the body without wheels. Drawing and placing
 * wheels exclude each other: the two prepare methods switch both visibility and touch.
 */
#include "devtools/recorder/drawing_surface.h"

#include "app/car/document/car_document.h"
#include "lib/system/screen.h"
#include "strokes/records/placement_json.h"

namespace ruxi::recorder {

void DrawingSurface::build() {
    // Stays hidden and only gives getBounds() the box of the sheet.
    bkg_ = createIn<Rect>(*this, 0, 0, size_.x, size_.y);
    bkg_->isVisible = false;
    car_ = createIn<Group>(*this);
    body_ = createIn<Group>(*car_);
    rack_.emplace(car_, getMaxBounds());
}

Bounds DrawingSurface::getMaxBounds() const {
    constexpr double overBottom = 69;
    Bounds bounds = screen().bounds();
    bounds.yMax -= overBottom;
    return bounds;
}

std::optional<double> DrawingSurface::setBrushPreset(const BrushPreset& preset) {
    brush_->loadPreset(preset);
    // The name is looked up after loading, as it is the key for the remembered size. A preset that
    // was not sized yet keeps the size it came with.
    const auto known = brushPresetDict_.find(brush_->name);
    if (known == brushPresetDict_.end()) return std::nullopt;
    brush_->setSize(known->second.size);
    return known->second.sliderValue;
}

void DrawingSurface::setBrushSizeScale(double scale, double sliderValue) {
    brush_->setSizeScale(scale);
    // The resulting size is stored, not the scale, because setBrushPreset() hands it to setSize().
    brushPresetDict_[brush_->name] = {brush_->getSize(), sliderValue};
}

void DrawingSurface::prepareToDraw() {
    showWheels(false);
    setDrawable(true);
}

void DrawingSurface::prepareToWheel() {
    showWheels(true);
    setDrawable(false);
}

void DrawingSurface::replcaeWheelsTouchListener(PickerView& picker) {
    for (const Ref<Wheel>& wheel : rack_->getAllWheels()) {
        // The old drag component goes first, or the wheel would answer to two.
        component::remove<component::Draggable>(*wheel);
        picker.makeDraggable(*wheel);
    }
}

void DrawingSurface::showWheels(bool isShown) {
    for (const Ref<Wheel>& wheel : rack_->getAllWheels()) wheel->isVisible = isShown;
}

Json DrawingSurface::infoOf(const DisplayObject& canvas, const std::array<RecordList, 2>& data) const {
    const Json size{size_.x, size_.y};
    const Json sheet{{"wh", size}, {"whCourse", size}, {"transform", ruxi::toJson(Placement::of(canvas))}};
    Json wheels = Json::array();
    for (const Ref<Wheel>& wheel : rack_->getAllWheels()) wheels.push_back(car::wheelJson(wheel->toData()));
    // readCourse() finds the layers by their index, so outline has to come before colour.
    return {
        {"layout", {{"canvas", Json::array({sheet})}, {"attachments", Json::array()}, {"wheels", wheels}}},
        {"version", courseVersion},
        {"data", Json::array({ruxi::toJson(data[outlineLayer]), ruxi::toJson(data[colorLayer])})}};
}

}  // namespace ruxi::recorder
