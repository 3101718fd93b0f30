/*
 * Makes the buttons that the capture pages share and places them in the screen's corners.
 */
#include "spare/capture/capture_buttons.h"

#include "lib/system/screen.h"

namespace ruxi::spare {

std::string captureImage(const std::string& name) {
    return "assets/images/scene/draw/pictureCapture/" + name + ".png";
}

Ref<ui::Button> addCaptureButton(Group& parent, Context& owner, const std::string& name,
                                 Callback<> onRelease) {
    const Ref<ui::Button> button = widget::newEasyButton(
        parent, owner, {.image = captureImage(name), .onRelease = [onRelease] { onRelease(); }});
    button->name = name;
    return button;
}

void putInCorner(ui::Button& button, Vec2 corner, double inset) {
    const Bounds area = screen().bounds();
    // In an area from 0 to 1000, a button 100 wide with corner 1 and inset 0.55 gets x = 945, so 5
    // stay free. An inset of 0.45 lets it stick out by 5.
    button.x = area.centre().x + corner.x * (area.width() / 2 - inset * button.width());
    button.y = area.centre().y + corner.y * (area.height() / 2 - inset * button.height());
}

}  // namespace ruxi::spare
