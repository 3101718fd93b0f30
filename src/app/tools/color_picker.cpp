#include "app/tools/color_picker.h"

#include <algorithm>

#include "engine/display/image.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"
#include "lib/ui/component/tap.h"
#include "strokes/drawing/course_config.h"

namespace ruxi {

namespace {

constexpr const char* menuFolder = "assets/images/scene/draw/brush_menu/";
constexpr const char* swatchFolder = "assets/images/scene/draw/tabs/images/";

struct Kind {
    std::string_view preset;
    const char* eraser;
    double pitch;  // from swatch to swatch
};

const Kind& kindOf(Crayon crayon) {
    static constexpr Kind outline{course::outlineBrush.preset, "eraser1.png", 130};
    static constexpr Kind color{course::colorBrush.preset, "eraser2.png", 155};
    return crayon == Crayon::outline ? outline : color;
}

double phoneScale() {
    return app().pf.isPhone ? 1.5 : 1;
}

// At the left edge.
double eraserRoom() {
    return 180 * phoneScale();
}

PickerViewOptions stripOptions() {
    constexpr double height = 256, padding = 30;
    return {.width = screen().RW - eraserRoom(),
            .height = height,
            .padding = {padding, padding},
            .dragDisabled = true};
}

}  // namespace

ColorPicker::ColorPicker(CanvasManager& canvasLayer, Crayon crayon)
    : PickerView(static_cast<int>(colors()[static_cast<int>(crayon)].entries.size()), stripOptions()),
      canvasLayer_(&canvasLayer),
      crayon_(crayon),
      palette_(colors()[static_cast<int>(crayon)]) {
    const auto selected = std::ranges::find(palette_.entries, true, &PaletteEntry::selected);
    if (selected != palette_.entries.end()) selected_ = static_cast<int>(selected - palette_.entries.begin());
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
    ring_ = createIn<Image>(*swatches_[selected_]->parent(), std::string(menuFolder) + "selected.png");
    showRing();
}

// --- The row

Ref<DisplayObject> ColorPicker::onCellRender(int index) {
    const Ref<Image> swatch(
        new Image(swatchFolder + palette_.filename, (index + 0.5) * kindOf(crayon_).pitch));
    swatch->setFillColor(Colour::fromHex(entry(index).color));
    swatch->name = entry(index).color;
    component::add<component::Tap>(*swatch, {.onTapEnded = [this, index] { select(index); }});
    swatches_.push_back(swatch);
    return swatch;
}

void ColorPicker::onInsertContent(Group& content) {
    content.scale(phoneScale(), phoneScale());
    PickerView::onInsertContent(content);
}

void ColorPicker::showRing() {
    const Ref<Image>& swatch = swatches_[selected_];
    ring_->x = swatch->x;
    ring_->y = swatch->y;
    ring_->setFillColor(Colour::fromHex(entry(selected_).selectedColor));
    ring_->isVisible = !isErasing_;
    eraserRing_->isVisible = isErasing_;
}

// --- The brush

void ColorPicker::select(int index) {
    selected_ = index;
    isErasing_ = false;
    resumeBrushStatus();
}

void ColorPicker::selectEraser() {
    isErasing_ = true;
    resumeBrushStatus();
}

void ColorPicker::resumeBrushStatus() {
    showRing();
    canvasLayer_->setBrushMode(isErasing_ ? BrushMode::erase : BrushMode::draw);
    canvasLayer_->setBrushPreset(findBrushPreset(isErasing_ ? "brushEraser" : kindOf(crayon_).preset));
    canvasLayer_->brush().setColor(isErasing_ ? "#ffffff" : entry(selected_).color);
    onSelect.emit();
}

}  // namespace ruxi
