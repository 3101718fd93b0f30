#include "app/car/painting/color_picker.h"

#include <algorithm>

#include "app/car/document/car_config.h"
#include "lib/ui/component/button.h"
#include "lib/ui/component/tap.h"

namespace ruxi::car {

namespace {

constexpr double eraserRoom = 180, swatchScale = 0.9, padding = 20;

Ref<Image> menuImage(const std::string& filename, double x) {
    const Ref<Image> image(new Image(drawImages + "brush_menu/" + filename, x));
    image->scale(swatchScale, swatchScale);
    return image;
}

}  // namespace

ColorPicker::ColorPicker(Vec2 size, Palette palette, double pitch)
    : PickerView(static_cast<int>(palette.entries.size()), {.width = size.x - eraserRoom,
                                                            .height = size.y,
                                                            .padding = {padding, padding},
                                                            .dragDisabled = true}),
      width_(size.x),
      palette_(std::move(palette)),
      pitch_(pitch) {}

void ColorPicker::build() {
    PickerView::build();
    picker().x = eraserRoom / 2;
    roll(500, 1000, RollDirection::right);

    eraser_ = menuImage("color/eraser.png", (eraserRoom - width_) / 2);
    eraser_->name = "eraser";
    insert(eraser_);
    component::add<component::Button>(*eraser_, {.onRelease = [this] { select(std::nullopt); }});
    insert(eraserRing_ = menuImage("selected.png", eraser_->x));
    swatches_.front()->parent()->insert(ring_ = menuImage("selected.png", 0));
    select(selected_);
}

Ref<DisplayObject> ColorPicker::onCellRender(int index) {
    const PaletteEntry& entry = palette_.entries[index];
    const Ref<Image> swatch = menuImage("color/" + palette_.filename, (index + 0.5) * pitch_);
    swatch->name = entry.color;
    swatch->setFillColor(Colour::fromHex(entry.color));
    component::add<component::Tap>(*swatch, {.onTapEnded = [this, index] { select(index); }});
    if (entry.selected) selected_ = index;
    swatches_.push_back(swatch);
    return swatch;
}

// In a wide bar they are larger, and fill it.
void ColorPicker::onInsertContent(Group& content) {
    constexpr double largest = 1.35;
    const double room = width_ - eraserRoom - 2 * padding;
    const double factor = std::clamp(room / boundsInParent(content).width(), 1.0, largest);
    content.scale(factor, factor);
    PickerView::onInsertContent(content);
}

void ColorPicker::select(std::optional<int> index) {
    selected_ = index;
    ring_->isVisible = index.has_value();
    eraserRing_->isVisible = !index;
    if (index) {
        ring_->x = swatches_[*index]->x;
        ring_->setFillColor(Colour::fromHex(palette_.entries[*index].selectedColor));
    }
    onSelect.emit();
}

void ColorPicker::setSwatchScale(double scale) {
    std::vector<Ref<Image>> images = swatches_;
    images.insert(images.end(), {eraser_, ring_, eraserRing_});
    for (const Ref<Image>& image : images) image->xScale = image->yScale = swatchScale * scale;
}

std::optional<Colour> ColorPicker::getCurrentColor() const {
    return selected_ ? std::optional(Colour::fromHex(palette_.entries[*selected_].color)) : std::nullopt;
}

}  // namespace ruxi::car
