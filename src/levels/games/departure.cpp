/*
 * Ends a game by letting a vehicle drive off. Orders to the level start its wheel motors, a timer
 * watches the tail until it is out of sight, and then `finish` restores the camera, stops the
 * motors and clears the cargo before the caller is told.
 */
#include "levels/games/departure.h"

#include "levels/runtime/helper.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

constexpr double checkInterval = 20;
constexpr const char* driveOff =
    "lh_joint_ctrl,pattern=wheel_joint,isMotorEnabled=bool#true,"
    "maxMotorTorque=int#300000,motorSpeed=float#-300";
constexpr const char* switchOff =
    "lh_joint_ctrl,delay=50,pattern=wheel_joint,isMotorEnabled=bool#false,motorSpeed=float#0";

}  // namespace

void Departure::start(Callback<> onGone) const {
    if (!options_.tail || !game_.ctx) return;
    runAction(*game_.ctx, driveOff, options_.tail);
    // The left edge is tested, so the whole tail has to be past the right edge of the screen.
    game_.timerMgr.peroidCheck(
        checkInterval, [tail = options_.tail] { return tail->contentBounds().xMin > screen().R; },
        [departure = *this, onGone = std::move(onGone)] {
            const Ref<MiniGameBase> game = &departure.game_;  // the end object's orders may remove it
            departure.finish();
            // A game that was removed by those orders has no context left, and its callback is
            // skipped.
            if (game->ctx) onGone();
        });
}

void Departure::finish() const {
    const Ref<LevelContext> ctx = game_.ctx;
    runAction(*ctx, "game_camera_transform,resume=true", options_.tail, {{"id", game_.triggerID}});
    runAction(*ctx, switchOff, options_.tail);
    game_.playerTrigger(options_.endObject);
    for (const Ref<DisplayObject>& object : options_.cargo) {
        object->isVisible = false;
        // Hiding does not affect physics. As a sensor the body still reports contacts but no
        // longer pushes anything.
        if (const Ref<physics::Body> body = physics::bodyOf(*object)) body->setSensor(true);
    }
}

}  // namespace ruxi::levels
