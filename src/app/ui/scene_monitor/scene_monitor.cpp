/*
 * Ties a Mirror to one other device at a time. The scene creates the mirror, lets it paint its
 * opening drawing and only then subscribes to the device, passing its touches and signals on.
 * letGo is the single way out of that link, used when the mirror is full, when another device asks
 * and when the scene hides. otherDeviceId_ names the device being followed, and is empty when
 * there is none.
 */
#include "app/ui/scene_monitor/scene_monitor.h"

#include <utility>

#include "app/connect/connect_service.h"
#include "engine/device/events.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/link/bridge.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/logo.h"
#include "lib/ui/step_controller.h"

namespace ruxi::monitor {

namespace {

void setMirroredDevice(const std::string& deviceId) {
    if (connect::service()) connect::service()->reception().mirroredDevice = deviceId;
}

}  // namespace

void SceneMonitor::onCreate() {
    repeatFill(*addFullScreenColorBackground(view(), Colour{}), "assets/images/scene/game/grid.png");
    const MonitorParams params = info<MonitorParams>();
    // A TV has no TV of its own.
    const std::string ownTv = std::exchange(app().config.tvConnected, {});
    // If the device that served as this one's TV is now the one to be mirrored, its link is still
    // needed and stays open.
    if (ownTv != params.originalDeviceId) bridge().disconnectRemoteDevice(ownTv);
    // mirror_ has to be assigned before start is called, since start may run its callback at once
    // and the listeners set up there use mirror_.
    mirror_ = createIn<Mirror>(view(), params);
    // Until its drawing is painted the device is held, and the screen can't be left.
    mirror_->start([this, params] {
        if (!params.originalDeviceId.empty()) follow(params);
        if (!app().pf.isMonitorMode) addBackButton();
    });

    keys_ = keyListeners().subscribe([this](const KeyEvent& event) {
        // Both press and release of the back key are consumed, but the dialog opens on the
        // release. Other keys are passed on.
        if (event.keyName != "back") return false;
        if (!event.isDown) quitDialog_ = showQuitDialog();
        return true;
    });
    if (app().pf.isNeedToRestoreOnResume) app().onResumeCustom = [this] { mirror_->redraw(); };
    destroyLogo([] {});
    timerMgr.setTimeout(100, [] {
        app().config.canConnect = true;
        loading::destroy();
    });
}

void SceneMonitor::follow(const MonitorParams& params) {
    setMirroredDevice(otherDeviceId_ = params.originalDeviceId);
    const auto onTouches = [this](const std::string& batch) {
        mirror_->drawTouches(batch);
        // This test comes before the busy one: letGo empties otherDeviceId_, and postpone would
        // then be called without a device.
        if (mirror_->isFull()) return letGo();
        if (mirror_->isBusy()) bridge().postpone(otherDeviceId_);
    };
    const auto onSignal = [this](const std::string& signal, const std::string& bytes) {
        mirror_->obey(signal, bytes);
        if (mirror_->isFull()) letGo();
    };
    listening_ = bridge().listenTo(otherDeviceId_, {onTouches, onSignal, [this] { letGo(); }});
    // The device is released only after the listener is in place, so that what it has held back
    // finds someone to receive it.
    bridge().release(otherDeviceId_);
    // drawTogether got its drawing through Mirror::start, so the sync signal is left to the other
    // modes.
    if (params.sceneName != connect::Mode::drawTogether && bridge().link()->isConnected(otherDeviceId_))
        bridge().sendCommonEventToRemote(otherDeviceId_, signalOf(params.sceneName, "monitor_sync"));
}

void SceneMonitor::letGo() {
    // This can run more than once. The id is emptied before the bridge is called, so a second run
    // finds no device and skips the disconnect.
    listening_.reset();
    mirror_->endStrokes();
    setMirroredDevice({});
    if (!otherDeviceId_.empty()) bridge().disconnectIfUnused(std::exchange(otherDeviceId_, {}));
}

// A pad that was only lent as a TV.
void SceneMonitor::addBackButton() {
    createIn<StepController>(view(), *this, StepControllerOptions{.steps = {{}}, .onHomeBack = [] {
                                                                      gotoSceneBehindLoading(
                                                                          scene_info::home(),
                                                                          transition::back());
                                                                  }});
}

void SceneMonitor::onConnect(const std::function<void(bool)>& done, const std::string& deviceId) {
    // The device already followed keeps its link and gets its answer at once. Any other waits 500
    // ms after the old one has been let go.
    if (deviceId == otherDeviceId_) return done(true);
    letGo();
    timerMgr.setTimeout(500, [done] { done(true); });
}

void SceneMonitor::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    // The resume callback uses mirror_, which is dropped below, so it has to go as well. letGo
    // needs the mirror too and therefore runs before that.
    app().onResumeCustom = nullptr;
    keys_.reset();
    quitDialog_.close();
    if (!mirror_) return;
    letGo();
    mirror_ = nullptr;
}

}  // namespace ruxi::monitor
