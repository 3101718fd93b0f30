#include "levels/games/controlled/car_transport_car.h"

#include "engine/time/clock.h"
#include "levels/runtime/helper.h"

namespace ruxi::levels {

namespace {

constexpr double usualSpeed = -200;
constexpr double rampSpeed = 100, rampUp = 100.5, rampDown = -1.5;
constexpr double rampTolerance = 110 * tickTime / 1000;  // a little more than it turns in a tick
constexpr double setOffDelay = 100, parkingDelay = 200;
const std::string truckSound = "truck_moving1";

const std::string motorOff = ",isMotorEnabled=bool#false,maxMotorTorque=int#300000,motorSpeed=float#0";
const std::string wheelsOff = "lh_joint_ctrl,pattern=wheel_joint" + motorOff;
const std::string rampOff = "lh_joint_ctrl,pattern=stick_joint" + motorOff;

}  // namespace

void CarTransportCar::init(const GameObjects& objects, const Values& extension) {
    initWith({{"ext_typename", "controller_slider_stick"}, {"ext_ui", "slider_stick"}}, objects, extension);
    maxSpeed_ = extension["ext_speed"].toNumber().value_or(usualSpeed);
    ramp_ = objects.find("stick");
    truckBody_ = objects.find("truck_body");
    driven_ = objects.find("1");
    wheels_ = objects.all("wheel");
    if (ramp_) rampOffset_ = levelObject(ramp_)->marks["ext_angle"].toNumber().value_or(0);
}

void CarTransportCar::onControlUpdate(const Ref<DisplayObject>& object, const ControlUpdate& update) {
    if (!update.value) return;
    Control::onControlUpdate(object, motorAt(*update.value * maxSpeed_));
    setEngine(*update.value);
}

std::vector<Ref<Action>> CarTransportCar::drivenActions(const Ref<DisplayObject>& object) const {
    return wheelMotors_ && object == driven_ ? std::vector{wheelMotors_} : Control::drivenActions(object);
}

void CarTransportCar::setEngine(double value) {
    GameSounds& sounds = *ctx->host->sndMgr;
    const bool wasOn = std::exchange(isEngineOn_, value > 0);
    if (isEngineOn_) {
        sounds.truckMove(truckSound);
        sounds.setTruckMoveSpeed(truckSound, value);
    } else if (wasOn) {
        sounds.truckStop(truckSound);
    }
}

void CarTransportCar::start() {
    if (!isComplete()) return Control::start();
    run("prop,gravityScale=0;physic_to_dynamic", ramp_);
    ctx->host->sndMgr->play("truck_close1");
    swingRamp(-rampSpeed, rampUp, [this] {
        run("lh_create_joint,name=weld", ramp_, {{"other", uniqueNameOf(truckBody_)}});
        nextStep_ = timerMgr.setTimeout(setOffDelay, [this] { setOff(); });
    });
}

void CarTransportCar::setOff() {
    run("physic_to_dynamic", truckBody_);
    wheelMotors_ = runAction(*ctx, wheelsOff, driven_);
    Control::start();
}

void CarTransportCar::stop() {
    if (std::exchange(isStopped, true)) return;
    setEngine(0);
    if (!isComplete()) return Control::stop();
    controller->disableAll();
    run(wheelsOff, driven_);
    run("remove_joint;prop,sensor=true", ramp_);
    timerMgr.setTimeout(parkingDelay, [this] {
        run("physic_to_static", truckBody_);
        for (const Ref<DisplayObject>& wheel : wheels_) run("physic_to_static", wheel);
    });
    swingRamp(rampSpeed, rampDown, [this] {
        run("physic_to_static;prop,sensor=false", ramp_);
        Control::stop();
        returnToCar(driven_);
    });
}

void CarTransportCar::swingRamp(double speed, double angle, std::function<void()> done) {
    runAction(*ctx, "lh_joint_ctrl,pattern=stick_joint", ramp_)->onControlUpdate(motorAt(speed));
    const auto hasArrived = [this, angle] {
        return std::abs(std::remainder(ramp_->rotation + rampOffset_, 360) - angle) < rampTolerance;
    };
    timerMgr.clearTimer(nextStep_);
    nextStep_ = timerMgr.peroidCheck(tickerInterval, hasArrived, [this, done = std::move(done)] {
        run(rampOff, ramp_);
        done();
    });
}

void CarTransportCar::onRemove() {
    setEngine(0);
    wheelMotors_ = nullptr;
}

}  // namespace ruxi::levels
