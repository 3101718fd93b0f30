#include "devtools/recorder/wheel_tools.h"

namespace ruxi::recorder {

WheelManagerNew::WheelManagerNew(Context& context, WheelRack& rack, std::function<int()> recordedBones,
                                 Callback<bool> onCheck)
    : WheelManager(context, rack, [this, onCheck] { onCheck(checkCanGotoNextStep()); }),
      recordedBones_(std::move(recordedBones)) {}

bool WheelManagerNew::checkCanGotoNextStep() const {
    return recordedBones_() >= course::leastWheels || WheelManager::checkCanGotoNextStep();
}

void WheelPicker::onDragBegan(DisplayObject& wheel, TouchEvent& event) {
    car::WheelPicker::onDragBegan(wheel, event);
    offerSlider(wheel);
}

void WheelPicker::onDragMoved(DisplayObject& wheel, TouchEvent& event) {
    car::WheelPicker::onDragMoved(wheel, event);
    sizes_.makeScaleSliderVisible(false);
}

void WheelPicker::onDragEnded(DisplayObject& wheel, TouchEvent& event) {
    const Ref<DisplayObject> held(&wheel);
    car::WheelPicker::onDragEnded(wheel, event);
    if (manager().topActiveObject().get() == held.get())
        offerSlider(wheel);
    else
        sizes_.makeScaleSliderVisible(false);
}

void WheelPicker::offerSlider(DisplayObject& wheel) {
    sizes_.setCurrentScaleTarget(&wheel);
    sizes_.makeScaleSliderVisible(true);
}

}  // namespace ruxi::recorder
