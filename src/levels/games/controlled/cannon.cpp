#include "levels/games/controlled/cannon.h"

#include "levels/runtime/helper.h"

namespace ruxi::levels {

void Cannon::init(const GameObjects& objects, const Values&) {
    bomb_ = objects.require("bomb", id.get());
    bombBounds_ = objects.require("bomb_bounds", id.get());
    SIG_DEFAULT = "SHOOT_STANDBY";
}

void Cannon::start() {
    signals()[SIG_DEFAULT].add([this](const Values&) {
        runActions(*ctx, "disable_drag;physic_to_static;prop,visible=false,sensor=true", bomb_);
        playerTrigger(bombBounds_);
    });
}

}  // namespace ruxi::levels
