#pragma once

#include "app/ui/scene_draw/wheel_picker.h"
#include "lib/ui/slider_scale_manager.h"

namespace ruxi::recorder {

// The car's wheel manager, for which recorded bones count as wheels too.
class WheelManagerNew : public car::WheelManager {
  public:
    // `onCheck` hears after each change whether the page may go on.
    WheelManagerNew(Context& context, WheelRack& rack, std::function<int()> recordedBones,
                    Callback<bool> onCheck);

    bool checkCanGotoNextStep() const override;

  private:
    std::function<int()> recordedBones_;
};

// The car's shelf of wheels without its grid. A slider sizes the wheel that was touched last.
class WheelPicker : public car::WheelPicker {
  public:
    WheelPicker(double scale, Callback<> onAdd, Group& top, WheelManagerNew& manager,
                SliderScaleManager& sizes)
        : car::WheelPicker(scale, std::move(onAdd), top, manager), sizes_(sizes) {}

  protected:
    void onDragBegan(DisplayObject& wheel, TouchEvent& event) override;
    void onDragMoved(DisplayObject& wheel, TouchEvent& event) override;
    void onDragEnded(DisplayObject& wheel, TouchEvent& event) override;
    void drag(DisplayObject& wheel, double dx, double dy) override { wheel.translate(dx, dy); }

  private:
    void offerSlider(DisplayObject& wheel);

    SliderScaleManager& sizes_;
};

}  // namespace ruxi::recorder
