/*
 * Turns touches on the two halves of the screen into motor speeds for the flipper joints. Each
 * side keeps a list of the fingers that hold it, and the motor pushes up while that list has
 * entries and down when it is empty. setControl() switches the touch regions and forgets the
 * fingers, but leaves the motors alone; release() is what drops the flippers.
 */
#include "app/ui/scene_mini_game/pinball/flippers.h"

#include "engine/display/shape.h"
#include "engine/display/touches.h"
#include "lib/system/screen.h"

namespace ruxi::mini_game {

namespace {

constexpr double flipperSpeed = 2300;  // degrees a second

// Takes touches, and shows nothing.
struct Region : Rect {
    using Rect::Rect;
    void draw(Painter&) override {}
};

}  // namespace

// The flippers mirror each other, so the left one rises with a negative speed and the right one
// with a positive speed.
Flippers::Flippers(Ref<physics::Joint> leftPivot, Ref<physics::Joint> rightPivot)
    : sides_{{{std::move(leftPivot), -flipperSpeed}, {std::move(rightPivot), flipperSpeed}}} {}

void Flippers::build() {
    // x is the middle of the region: with RW = 800 it lies 200 from the edge, and the region, 400
    // wide, ends at the middle of the screen.
    addRegion(sides_[0], "left-region", screen().L + screen().RW / 4);
    addRegion(sides_[1], "right-region", screen().R - screen().RW / 4);
    // Has to follow both addRegion() calls, since it uses the regions.
    disableControl();
}

void Flippers::addRegion(Side& side, const char* name, double x) {
    side.region = createIn<Region>(*this, x, screen().CY, screen().RW / 2, screen().RH);
    side.region->name = name;
    side.region->addTouchListener([&side](TouchEvent& event) { return touch(side, event); });
}

void Flippers::setControl(bool isOn) {
    for (Side& side : sides_) {
        side.region->isVisible = isOn;
        // A finger that is still down is forgotten, so touch() ignores its later events until it
        // touches anew.
        side.fingers.clear();
    }
}

void Flippers::release() {
    for (Side& side : sides_) side.pivot->motorSpeed = -side.raisingSpeed;
}

bool Flippers::touch(Side& side, const TouchEvent& event) {
    if (event.phase == TouchPhase::began) {
        // The focus brings this finger's later events here even when it slides off the region.
        touches().setFocus(*side.region, event.id);
        side.fingers.push_back(event.id);
    } else if (std::ranges::find(side.fingers, event.id) == side.fingers.end()) {
        return false;
    } else if (event.phase != TouchPhase::moved) {
        std::erase(side.fingers, event.id);
    }
    // With two fingers on one side, lifting the first leaves one in the list, and the flipper
    // stays up.
    side.pivot->motorSpeed = side.fingers.empty() ? -side.raisingSpeed : side.raisingSpeed;
    return true;
}

}  // namespace ruxi::mini_game
