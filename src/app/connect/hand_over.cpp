#include "app/connect/hand_over.h"

#include <memory>

#include "engine/time/clock.h"
#include "engine/time/timers.h"
#include "lib/config/app.h"
#include "lib/link/bridge.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"

namespace ruxi::connect {

namespace {

constexpr double longestWay = 20000;

struct Way {
    std::string deviceId;
    SceneDescription screen;
    double deadline = engineTime() + longestWay;
    bool hasBegun = false, isAbandoned = false;
};

void open(const Way& way) {
    if (way.isAbandoned) return;
    gotoScene(scenes().currentName() == way.screen.name ? scene_info::empty(way.screen) : way.screen);
}

void leaveScreen(const std::shared_ptr<Way>& way) {
    const Ref<MyScene> scene = scenes().current().as<MyScene>();
    if (!scene) return open(*way);
    scene->onConnect([way] { open(*way); }, way->deviceId);
}

void abandon(Way& way) {
    way.isAbandoned = true;
    bridge().disconnectRemoteDevice(way.deviceId);
    app().config.canConnect = true;
    if (way.hasBegun) loading::destroy();
}

}  // namespace

void handOver(const std::string& deviceId, SceneDescription screen) {
    app().config.canConnect = false;
    bridge().hold(deviceId);
    const auto way = std::make_shared<Way>(deviceId, std::move(screen));
    // An overlay that shows already belongs to another change of screens, which ends first.
    const auto step = [way](const TimerEvent& event) {
        if (!bridge().isHolding()) return event.source->cancel();
        if (engineTime() > way->deadline) return abandon(*way);
        if (way->hasBegun || loading::isShown()) return;
        way->hasBegun = true;
        loading::start([way] { leaveScreen(way); });
    };
    timers().start(tickTime, step, endless);
}

}  // namespace ruxi::connect
