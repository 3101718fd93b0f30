/*
 * Three trials of touch handling: a steering component that logs its turns, a tap nested in a
 * draggable group, and a hand-written lever. The first two leave the touch to components and only
 * react in callbacks. The lever listens itself, takes the focus when a finger lands and turns by
 * the difference on each move.
 */
#include "devtools/experiments/touch_controls.h"

#include "engine/base/random.h"
#include "engine/display/image.h"
#include "engine/display/touches.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"
#include "lib/ui/component/draggable.h"
#include "lib/ui/component/steer.h"
#include "lib/ui/component/tap.h"

namespace ruxi::devtools {

void TestSteeringWheel::init(const std::any&) {
    const Ref<Image> wheel = createIn<Image>(layer(), res("rudder.png"), screen().CX, screen().CY);
    wheel->name = "rudder";
    component::add<component::Steer>(
        *wheel, {.onControl = [this](component::SteerEvent& turn) { log(turn.direction, turn.value); }});
}

void TestUiPickerView::init(const std::any&) {
    const Ref<Group> group = createIn<Group>(layer(), screen().CX, screen().CY);
    const Ref<Image> image = createIn<Image>(*group, res("034.png"));
    image->name = "034";
    // From 0.1 to 1, so no channel of the tint is ever 0.
    const auto tenths = [] { return random().whole(1, 10) / 10.0; };
    // However far the group is dragged, the tap ends with it.
    component::add<component::Tap>(*image, {.region = Vec2{screen().RW, screen().RH} * 2,
                                            .onTapBegan = [image] { image->alpha = 0.5; },
                                            .onTapEnded =
                                                [image, tenths] {
                                                    // Both ways out of a tap must restore the opacity
                                                    // that its beginning halved; only a completed tap
                                                    // changes the tint.
                                                    image->alpha = 1;
                                                    image->tint = {tenths(), tenths(), tenths()};
                                                },
                                            .onTapCancelled = [image] { image->alpha = 1; }});
    // The group takes the touch, so the picture would never see it end.
    component::add<component::Draggable>(
        *group, {.onEnded = [](component::DragEvent& drag) { component::completeTaps(drag.touch.id); }});
}

void TestControlJoystick::init(const std::any&) {
    bar_ = createIn<Rect>(layer(), screen().L + 300, screen().CY, 600, 100);
    bar_->setFillColor(red);
    lever_ = addLever(layer());
    lever_.handle->addTouchListener([this](TouchEvent& event) { return touch(event); });
}

bool TestControlJoystick::touch(const TouchEvent& event) {
    // Moves count only while the handle has the focus, so the lever follows just a finger that
    // began on it.
    if (event.phase == TouchPhase::began) touches().setFocus(*lever_.handle, event.id);
    if (event.phase != TouchPhase::moved || !event.isFocused) return true;
    // At rest the lever points up.
    const double wanted = 90 + angleOf(lever_.base->worldPlace(), {event.x, event.y});
    // The remainder takes the short way round, between -180 and 180. From a rotation of 170 to a
    // wanted -170 the plain difference is -340, which becomes 20.
    const double turn = std::remainder(wanted - lever_.handle->rotation, 360);
    lever_.handle->rotate(turn);
    // The bar gets the same turn and not the same angle, so it keeps its own start position.
    bar_->rotate(turn);
    log(turn);
    return true;
}

}  // namespace ruxi::devtools
