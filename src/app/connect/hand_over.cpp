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

constexpr double longestWait = 150'000;  // longer than the largest drawing takes to load

struct HandOver {
    std::string deviceId;
    SceneDescription screen;
    Viewport layout;
    double deadline = engineTime() + longestWait;
    bool hasBegun = false, isOpened = false, isAbandoned = false;
};

void open(HandOver& state) {
    if (state.isAbandoned) return;
    state.isOpened = true;
    gotoScene(scenes().currentName() == state.screen.name ? scene_info::empty(state.screen) : state.screen,
              {.viewport = state.layout});
}

void abandon(HandOver& state) {
    state.isAbandoned = true;
    bridge().disconnectRemoteDevice(state.deviceId);
    app().config.canConnect = true;
    if (!state.hasBegun) return;
    // A page that is still loading has no buttons.
    if (state.isOpened) gotoScene(scene_info::home(), transition::back());
    loading::destroy();
}

void leaveScreen(const std::shared_ptr<HandOver>& state) {
    const Ref<MyScene> scene = scenes().current().as<MyScene>();
    if (!scene) return open(*state);
    scene->onConnect([state](bool isKept) { isKept ? open(*state) : abandon(*state); }, state->deviceId);
}

}  // namespace

void handOver(const std::string& deviceId, SceneDescription screen, const Viewport& layout) {
    app().config.canConnect = false;
    bridge().hold(deviceId);
    const auto state = std::make_shared<HandOver>(deviceId, std::move(screen), layout);
    // An overlay that shows already belongs to another change of screens, which ends first.
    const auto step = [state](const TimerEvent& event) {
        if (!bridge().isHolding()) return event.source->cancel();
        if (engineTime() > state->deadline) return abandon(*state);
        if (state->hasBegun || loading::isShown()) return;
        state->hasBegun = true;
        loading::start([state] { leaveScreen(state); });
    };
    timers().start(tickTime, step, endless);
}

}  // namespace ruxi::connect
