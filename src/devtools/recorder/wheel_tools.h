#pragma once

#include "app/car/painting/wheel_picker.h"
#include "devtools/recorder/drawing_surface.h"
#include "lib/ui/slider_scale_manager.h"

namespace ruxi::recorder {

// The car's wheel manager, for which recorded bones count as wheels too. Wheels hold only on the sheet
// and along its lower edge.
class WheelManagerNew : public car::WheelManager {
  public:
    // `onCheck` hears after each change whether the page may go on.
    WheelManagerNew(Context& context, DrawingSurface& sheet, std::function<int()> recordedBones,
                    Callback<bool> onCheck);

    bool checkCanGotoNextStep() const override;
    bool isOverLayer(const Sticker& wheel) const override;

  private:
    DrawingSurface& sheet_;
    std::function<int()> recordedBones_;
};

// The car's shelf of wheels without its grid. A slider sizes the wheel that was touched last, and
// one that would vanish where it is held is pale.
class WheelPicker : public car::WheelPicker {
  public:
    WheelPicker(double scale, Callback<> onAdd, Group& top, WheelManagerNew& manager,
                SliderScaleManager& sizes);

  protected:
    void build() override;
    void onDragBegan(DisplayObject& wheel, TouchEvent& event) override;
    void onDragMoved(DisplayObject& wheel, TouchEvent& event) override;
    void onDragEnded(DisplayObject& wheel, TouchEvent& event) override;
    void drag(DisplayObject& wheel, double dx, double dy) override { wheel.translate(dx, dy); }

  private:
    void offerSlider(DisplayObject& wheel);

    SliderScaleManager& sizes_;
};

}  // namespace ruxi::recorder
