/*
 * Fits the car's wheel tools to a drawing sheet. The manager counts recorded bones as wheels and
 * tells whether a wheel still lies on the sheet. The picker lets its base class handle each drag
 * first, then pales the wheel or shows and hides the size slider to match what the manager
 * answers.
 */
#include "devtools/recorder/wheel_tools.h"

#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"

namespace ruxi::recorder {

namespace {

constexpr double toolbarWidth = 400, toolbarRoom = 420;

}  // namespace

// The callback given to the base ends up reading recordedBones_, which is set only after the base
// is built, so it must not run during construction.
WheelManagerNew::WheelManagerNew(Context& context, DrawingSurface& sheet, std::function<int()> recordedBones,
                                 Callback<bool> onCheck)
    : WheelManager(context, sheet.wheels(), [this, onCheck] { onCheck(checkCanGotoNextStep()); }),
      sheet_(sheet),
      recordedBones_(std::move(recordedBones)) {}

bool WheelManagerNew::checkCanGotoNextStep() const {
    return recordedBones_() >= course::leastWheels || WheelManager::checkCanGotoNextStep();
}

bool WheelManagerNew::isOverLayer(const Sticker& wheel) const {
    Bounds area = sheet_.getBounds();
    // Y grows downward. On a sheet that ends at 800, a wheel 100 high may have its origin as low
    // as 850.
    area.yMax += wheel.contentHeight() / 2;
    return area.contains(wheel.localToContent({}));
}

WheelPicker::WheelPicker(double scale, Callback<> onAdd, Group& top, WheelManagerNew& manager,
                         SliderScaleManager& sizes)
    : car::WheelPicker(scale, std::move(onAdd), toolbarRoom, top, manager), sizes_(sizes) {}

void WheelPicker::build() {
    car::WheelPicker::build();
    const Ref<Image> toolbar = createIn<Image>(*this, "assets/psd/scene_draw/images/bgToolbar.png");
    toolbar->setWidth(toolbarWidth);
    // Subtracting y turns the screen's bottom edge into the picker's own coordinates.
    toolbar->translate((screen().RW - toolbarWidth) / 2, screen().B - y - toolbar->height() / 2);
    blockTouches(*toolbar);
}

void WheelPicker::onDragBegan(DisplayObject& wheel, TouchEvent& event) {
    car::WheelPicker::onDragBegan(wheel, event);
    offerSlider(wheel);
}

void WheelPicker::onDragMoved(DisplayObject& wheel, TouchEvent& event) {
    car::WheelPicker::onDragMoved(wheel, event);
    wheel.alpha = manager().isOverLayer(*Ref(&wheel).as<Sticker>()) ? 1 : 0.5;
    sizes_.makeScaleSliderVisible(false);
}

void WheelPicker::onDragEnded(DisplayObject& wheel, TouchEvent& event) {
    // Keeps the wheel alive for the comparison, even if the base class removes it.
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
