#include "strokes/drawing/wheel.h"

#include <utility>

#include "lib/system/screen.h"
#include "lib/ui/component/draggable.h"
#include "strokes/drawing/course_config.h"

namespace ruxi {

namespace {

constexpr double outlineWidth = 8;  // by how much the rim is wider than the picture
constexpr double lowestLevelScale = 0.5, smallestWheelScale = 0.1;
constexpr double savedPaintingSize = 450;

}  // namespace

Wheel::Wheel(const WheelOptions& options)
    : Sticker(options.name, options.filename),
      height_(options.height),
      hasOutline_(!options.noOutline),
      inflatingLevel_(isComponent() ? 5 : 4) {
    typeName = "wheel";
    if (height_ <= 0)
        height_ = isComponent() ? course::defaultComponentWheelHeight : course::defaultWheelRadius;
}

void Wheel::build() {
    view_ = createIn<Image>(*this, filename);
    view_->setSize(view_->width() * height_ / view_->height(), height_);
    view_->strokeColour = course::selectedStrokeColor;
}

void Wheel::onRemove() {
    if (calibrateLine_) calibrateLine_->removeSelf();
}

void Wheel::setInflatingLevel(int level) {
    inflatingLevel_ = isComponent() ? std::clamp(level, 2, 8) : std::clamp(level, 1, 7);
}

void Wheel::setInflatingLevelAndRadius(int level) {
    setInflatingLevel(level);
    xScale = yScale = lowestLevelScale + (inflatingLevel_ - 1) * inflatingDelta();
}

void Wheel::setInflatingLevelByDiameter(double diameter) {
    setInflatingLevel(
        static_cast<int>(roundHalfUp((diameter / height_ - lowestLevelScale) / inflatingDelta() + 1)));
}

void Wheel::setScaleValue(double value) {
    const auto [below, above] = getScaleRange();
    const double factor = std::max(1 + value * (value < 0 ? below : above), smallestWheelScale) / xScale;
    scale(factor, factor);
    setOutlineVisible(selectedOutline_ != nullptr);
}

double Wheel::getScaleValue() const {
    return (xScale - 1) / course::wheelSliderScale;
}

std::pair<double, double> Wheel::getScaleRange() const {
    const auto [below, above] = course::wheelScaleRange;
    return {below, above};
}

// The outline exists only while it shows, since a hidden one would count in the wheel's size.
void Wheel::setOutlineVisible(bool isVisible) {
    if (selectedOutline_) std::exchange(selectedOutline_, nullptr)->removeSelf();
    if (!isVisible || !hasOutline_) return;
    selectedOutline_ =
        createIn<Image>(*this, Picture(filename), view_->width() + outlineWidth / std::abs(xScale),
                        view_->height() + outlineWidth / std::abs(yScale));
    selectedOutline_->fill.effect = "colored_outline";
    sendToBack(selectedOutline_);
}

void Wheel::updateCalibrateLine(bool isShown, Group& parent) {
    if (!calibrateLine_) calibrateLine_ = createIn<CalibrateLine>(parent);
    calibrateLine_->placeUnder(*view_, parent);
    calibrateLine_->isVisible = isShown;
}

WheelRecord Wheel::toData() const {
    return {.name = name,
            .filename = filename,
            .transform = Placement::of(*this),
            .size = {view_->width() * std::abs(xScale), view_->height() * std::abs(yScale)},
            .level = inflatingLevel_};
}

Ref<Wheel> Wheel::clone(Group& parent) const {
    const Ref<Wheel> copy = createLike(parent);
    copy->onTouch = onTouch;
    if (const auto drag = component::get<component::Draggable>(*this)) drag->shareWith(*copy);
    return copy;
}

Ref<Wheel> Wheel::createLike(Group& parent) const {
    return createIn<Wheel>(parent, {name, filename});
}

// --- Painted wheels

std::string WheelCustom::maskOf(const std::string& filename) {
    return filename.substr(0, filename.rfind('.')) + "_mask.png";
}

void WheelCustom::build() {
    Wheel::build();
    addPainting(*this, {view().width(), view().height()});
}

Ref<Wheel> WheelCustom::createLike(Group& parent) const {
    return createIn<WheelCustom>(parent, {name, filename}, painting_);
}

Ref<Image> WheelCustom::addPainting(Group& parent, Vec2 size) const {
    const Ref<Image> image = createIn<Image>(parent, Picture(painting_), size.x, size.y);
    image->setMask(Mask{loadTexture(maskOf(filename)), size.x, size.y});
    return image;
}

WheelRecord WheelCustom::toData() const {
    WheelRecord record = Wheel::toData();
    record.custom = true;
    return record;
}

std::optional<Pixels> WheelCustom::capturePainting() const {
    const Ref<Group> sheet = create<Group>();
    addPainting(*sheet, {savedPaintingSize, savedPaintingSize});
    std::optional<Pixels> pixels = captureObject(*sheet);
    sheet->removeSelf();
    return pixels;
}

// --- The wheels of a car

Bounds WheelRack::getAttachmentBounds() const {
    Bounds area = screen().bounds();
    area.yMax = bottom_;
    return area;
}

std::vector<Ref<Wheel>> WheelRack::getAllWheels() const {
    std::vector<Ref<Wheel>> wheels;
    for (const Ref<Sticker>& sticker : attachments())
        if (const Ref<Wheel> wheel = sticker.as<Wheel>()) wheels.push_back(wheel);
    return wheels;
}

}  // namespace ruxi
