#pragma once

#include <optional>

#include "engine/display/image.h"
#include "lib/assets/colors.h"
#include "lib/ui/picker_view.h"

namespace ruxi::car {

inline constexpr double swatchPitch = 140;  // from one to the next

// The colour bar: an eraser at the left end, and a row of a palette's colours.
class ColorPicker : public PickerView {
  public:
    explicit ColorPicker(Vec2 size, Palette palette = colors()[0], double pitch = swatchPitch);

    Signal<> onSelect;
    // Nothing while the eraser is picked.
    std::optional<Colour> getCurrentColor() const;
    void select(std::optional<int> index);  // without one, the eraser
    void setSwatchScale(double scale);      // 1 is their own size

  protected:
    void build() override;
    Ref<DisplayObject> onCellRender(int index) override;
    void onInsertContent(Group& content) override;

  private:
    double width_;
    Palette palette_;
    double pitch_;
    std::optional<int> selected_ = 0;
    std::vector<Ref<Image>> swatches_;
    Ref<Image> eraser_, ring_, eraserRing_;
};

}  // namespace ruxi::car
