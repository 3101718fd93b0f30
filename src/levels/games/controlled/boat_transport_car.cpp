#include "levels/games/controlled/boat_transport_car.h"

#include "lib/media/sound_list.h"

namespace ruxi::levels {

void BoatTransportCar::init(const GameObjects& objects, const Values& extension) {
    constexpr double usualSpeed = 500;
    initWith({{"ext_typename", "controller_steer"}, {"ext_ui", "steering_wheel"}}, objects, extension);
    boat_ = objects.require("1", id.get());
    block_ = objects.require("block", id.get());
    maxSpeed_ = extension["ext_speed"].toNumber().value_or(usualSpeed);
    const Ref<DisplayObject> messenger = objects.require("MESSENGER", id.get());
    signals()["REGISTER_STOP_NPC"].registerOnce([this, messenger](const Values& argument) {
        run("collide_began,repeatable=false,with=_nil,order={mini_game_stop}", messenger,
            {{"ext_with", argument["target"]}});
    });
}

void BoatTransportCar::onControlUpdate(const Ref<DisplayObject>& object, const ControlUpdate& update) {
    if (!update.value) return;
    if (update.isReleased)
        engine_.stop();
    else if (!engine_.isActive())
        engine_ = SoundLoader.play("car_mini_boatmove", {.loops = endlessLoops});
    ControlUpdate steered = update;
    steered.moveSpeed = maxSpeed_ * *update.value;
    Control::onControlUpdate(object, steered);
}

void BoatTransportCar::stop() {
    if (isStopped) return;
    Control::stop();
    engine_.stop();
    run("physic_to_static,delay=100;unbind,delay=500", boat_);
    run("physic_to_static;prop,sensor=false", block_);
    returnToCar(boat_);
}

}  // namespace ruxi::levels
