/*
 * Turns a lever towards the finger that drags it and passes each turn on to a bar. Both get the
 * same difference, not the same angle, so the bar keeps its own starting position.
 */
#include "devtools/experiments/lever.h"

#include "engine/display/image.h"
#include "engine/input/touches.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

void TestControlJoystick::init(const std::any&) {
    const Ref<Rect> bar = createIn<Rect>(layer(), screen().L + 300, screen().CY, 600, 100);
    bar->setFillColor(1, 0, 0);
    bar_ = bar;

    const Ref<Group> control = createIn<Group>(layer(), screen().R - 320, screen().B - 320);
    base_ = createIn<Image>(*control, res("control1.png"));
    lever_ = createIn<Image>(*control, res("control2.png"));
    lever_->name = "lever";
    lever_->anchorY = 1;
    lever_->addTouchListener([this](TouchEvent& event) { return touch(event); });
}

bool TestControlJoystick::touch(const TouchEvent& event) {
    // With the focus set, the lever goes on receiving this finger's moves when it slides off the
    // picture.
    if (event.phase == TouchPhase::began) touches().setFocus(*lever_, event.id);
    if (event.phase != TouchPhase::moved || !event.isFocused) return true;
    // At rest the lever points up.
    const double wanted = 90 + angleOf(base_->worldPlace(), {event.x, event.y});
    // Takes the short way round, within half a turn: from 170 to -170 the difference of -340
    // becomes 20.
    const double turn = std::remainder(wanted - lever_->rotation, 360);
    lever_->rotate(turn);
    bar_->rotate(turn);
    log(turn);
    return true;
}

}  // namespace ruxi::devtools
