#include "levels/games/controlled/cranked_games.h"

namespace ruxi::levels {

namespace {

constexpr double shortRadius = 30, longRadius = 60;
constexpr const char* arrivalSignal = "monitor_car_control";

}  // namespace

void ControlCableCar::init(const GameObjects& objects, const Values& extension) {
    stickRadius = shortRadius;
    Control::init(objects, extension);
}

void ControlCableCar::onControlUpdate(const Ref<DisplayObject>& object, const ControlUpdate& update) {
    constexpr double jointGear = 3, moveGear = 2;
    if (!update.moveSpeed || !update.rotateSpeed) return;
    ControlUpdate geared = update;
    for (const Ref<Action>& action : drivenActions(object)) {
        *geared.moveSpeed *= moveGear;
        const bool isJoint = action->actionName == "lh_joint_ctrl";
        action->onControlUpdate(isJoint ? motorAt(jointGear * *update.rotateSpeed) : geared);
    }
}

void ControlElevator::init(const GameObjects& objects, const Values& extension) {
    Control::init(objects, extension);
    SIG_DEFAULT = arrivalSignal;
    signals()[SIG_DEFAULT].add([this](const Values&) { hide(); });
}

void ControlJoystickElevator::init(const GameObjects& objects, const Values& extension) {
    stickRadius = longRadius;
    Control::init(objects, extension);
    cabin_ = objects.require("elevator", id.get());
    redLight_ = objects.require("light_red", id.get());
    greenLight_ = objects.require("light_green", id.get());
    SIG_DEFAULT = arrivalSignal;
    signals()[SIG_DEFAULT].add([this, race = ctx->game](const Values&) {
        if (race) awaitDriving(*race);
    });
}

void ControlJoystickElevator::start() {
    Control::start();
    timerMgr.setInterval(tickerInterval, [this] { tick(); });
}

void ControlJoystickElevator::tick() {
    if (hasArrived_) return;
    hasArrived_ = variableIs("$elevator_stop", "true");
    redLight_->isVisible = !hasArrived_;
    greenLight_->isVisible = hasArrived_;
    if (!hasArrived_) return;
    run("physic_to_static;unbind;enable_car_ctrl", cabin_);
    signals().emit(arrivalSignal);
    hide();
    controller->disableAll();
}

// Leaves the variable free for the next lift.
void ControlJoystickElevator::awaitDriving(Game& race) {
    carControl_ = race.signals()[SIG_CAR_CONTROL].subscribe([this](const Values&) {
        hide();
        clear({"$elevator_stop"});
        carControl_.reset();
    });
}

void ControlStone::init(const GameObjects& objects, const Values& extension) {
    stickRadius = extension["rotateSpeed"].toNumber().value_or(shortRadius);
    direction = extension["ext_direction"].toNumber();
    initWith({{"ext_typename", "controller_joystick"}}, objects, extension);
    timerMgr.setInterval(tickerInterval, [this, oneWay = direction] {
        direction = variableIs("$start_move", "true") ? std::nullopt : oneWay;
    });
}

void ControlStone::stop() {
    constexpr double clearDelay = 300;
    timerMgr.setTimeout(clearDelay, [this] { clear({"$start_move"}); });
    Control::stop();
}

}  // namespace ruxi::levels
