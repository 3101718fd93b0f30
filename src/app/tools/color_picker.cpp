#include "app/tools/color_picker.h"

#include <algorithm>

#include "engine/base/start_failure.h"
#include "engine/display/image.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"
#include "lib/ui/component/tap.h"
#include "strokes/records/stream_codes.h"

namespace ruxi {

namespace {

constexpr const char* menuFolder = "assets/images/scene/draw/brush_menu/";
constexpr const char* swatchFolder = "assets/images/scene/draw/tabs/images/";

struct Kind {
    std::string_view preset;
    const char* eraser;
    double pitch;      // from swatch to swatch
    double narrowest;  // the same, where that brings the whole row in sight
};

const Kind& kindOf(Crayon crayon) {
    static constexpr Kind outline{course::outlineBrush.preset, "eraser1.png", 130, 118};
    static constexpr Kind color{course::colorBrush.preset, "eraser2.png", 155, 125};
    return crayon == Crayon::outline ? outline : color;
}

double phoneScale() {
    return app().pf.isPhone ? 1.5 : 1;
}

// At the left edge.
double eraserRoom() {
    return 180 * phoneScale();
}

constexpr double colorRowPadding = 30;

PickerViewOptions stripOptions() {
    constexpr double height = 256;
    return {.width = screen().RW - eraserRoom(),
            .height = height,
            .padding = {colorRowPadding, colorRowPadding},
            .dragDisabled = true};
}

int countColors(const std::vector<Palette>& groups) {
    int count = 0;
    for (const Palette& group : groups) count += static_cast<int>(group.entries.size());
    return count;
}

// On a wide screen the whole row is in sight: its swatches move together a little, or grow. Else it scrolls.
ColorRowFit fitRow(const Kind& kind, const std::vector<Palette>& groups) {
    constexpr double largest = 1.5;
    std::size_t count = 1;
    for (const Palette& group : groups) count = std::max(count, group.entries.size());
    const double pitch = (screen().RW - eraserRoom() - 2 * colorRowPadding) / static_cast<double>(count);
    const double scale = phoneScale();
    if (pitch < kind.narrowest * scale) return {kind.pitch, scale};
    if (pitch < kind.pitch * scale) return {pitch / scale, scale};
    return {kind.pitch, std::min(pitch / kind.pitch, largest)};
}

}  // namespace

bool checkCrayons(const std::vector<std::string_view>& presets) {
    for (const std::string_view preset : presets)
        if (!hasStreamCode(findBrushPreset(preset).name))
            return refuseStart("drawings would not keep the crayon " + std::string(preset) +
                               ": give it a number in src/strokes/records/stream_codes.cpp");
    return true;
}

ColorPicker::ColorPicker(CanvasManager& canvasLayer, Crayon crayon, const std::vector<Palette>& groups)
    : PickerView(countColors(groups), stripOptions()),
      canvasLayer_(&canvasLayer),
      crayon_(crayon),
      fit_(fitRow(kindOf(crayon), groups)) {
    for (int group = 0; group < std::ssize(groups); ++group) {
        selected_.push_back(static_cast<int>(swatches_.size()));
        for (int place = 0; const PaletteEntry& entry : groups[group].entries) {
            if (entry.selected) selected_.back() = static_cast<int>(swatches_.size());
            swatches_.push_back({group, place++, entry, groups[group].filename});
        }
    }
}

void ColorPicker::build() {
    PickerView::build();
    const double left = -screen().RW / 2;
    picker().x = eraserRoom() / 2;
    createIn<Image>(*this, std::string(menuFolder) + "divider.png", left + eraserRoom());
    eraser_ = createIn<ui::Button>(*this, {.image = std::string(menuFolder) + kindOf(crayon_).eraser,
                                           .onRelease = [this] { selectEraser(); }});
    eraser_->scale(phoneScale(), phoneScale());
    eraser_->x = left + eraserRoom() / 2;
    eraserRing_ = createIn<Image>(*eraser_, std::string(menuFolder) + "selected.png");
    ring_ = createIn<Image>(*selected().image->parent(), std::string(menuFolder) + "selected.png");
    showRing();
}

// --- The row

Ref<DisplayObject> ColorPicker::onCellRender(int index) {
    Swatch& swatch = swatches_[index];
    swatch.image = new Image(swatchFolder + swatch.filename, (swatch.place + 0.5) * fit_.pitch);
    swatch.image->setFillColor(Colour::fromHex(swatch.entry.color));
    swatch.image->name = swatch.entry.color;
    swatch.image->isVisible = swatch.group == group_;
    component::add<component::Tap>(*swatch.image, {.onTapEnded = [this, index] { select(index); }});
    return swatch.image;
}

void ColorPicker::onInsertContent(Group& content) {
    content.scale(fit_.scale, fit_.scale);
    PickerView::onInsertContent(content);
}

void ColorPicker::showRing() {
    ring_->x = selected().image->x;
    ring_->y = selected().image->y;
    ring_->setFillColor(Colour::fromHex(selected().entry.selectedColor));
    ring_->isVisible = !isErasing_;
    eraserRing_->isVisible = isErasing_;
}

// --- The brush

void ColorPicker::select(int index) {
    selected_[swatches_[index].group] = index;
    isErasing_ = false;
    resumeBrushStatus();
    onSelectColor.emit();
}

void ColorPicker::selectColorGroup(int index) {
    const int last = static_cast<int>(selected_.size()) - 1;
    group_ = index < 0 || index > last ? last : index;
    for (const Swatch& swatch : swatches_) swatch.image->isVisible = swatch.group == group_;
    isErasing_ = false;
    resumeBrushStatus();
    onSelectGroup.emit(group_);
}

std::string ColorPicker::getCurrentColor() const {
    return isErasing_ ? "#ffffff" : selected().entry.color;
}

void ColorPicker::selectEraser() {
    isErasing_ = true;
    resumeBrushStatus();
}

void ColorPicker::resumeBrushStatus() {
    showRing();
    canvasLayer_->setBrushMode(isErasing_ ? BrushMode::erase : BrushMode::draw);
    canvasLayer_->setBrushPreset(findBrushPreset(isErasing_ ? "brushEraser" : kindOf(crayon_).preset));
    canvasLayer_->brush().setColor(getCurrentColor());
    onSelect.emit();
}

}  // namespace ruxi
