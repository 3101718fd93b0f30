#include "app/connect/tv_connection.h"

#include <utility>

#include "engine/dialogs/toast.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/link/bridge.h"

namespace ruxi::connect {

TvConnection::TvConnection(Context& owner, Mode mode, StrokeRelay& relay, TvPicture picture)
    : owner_(owner), mode_(mode), relay_(relay), picture_(std::move(picture)) {
    timerMgr_.setTimeout(100, [this] {
        if (!app().config.tvConnected.empty() && deviceId_.empty())
            ask(std::exchange(app().config.tvConnected, {}));
    });
}

Ref<ui::SwitchButton> TvConnection::createTvButton(Group& parent) {
    const auto face = [this](const std::string& picture, const Callback<>& onRelease) {
        return ui::ButtonOptions{.image = "assets/images/buttons/" + picture + ".png",
                                 .overScale = 0.95,
                                 .onPress = [this] { owner_.sndMgr.tap(); },
                                 .onRelease = [onRelease] { onRelease(); },
                                 .touchRange = std::nullopt};
    };
    const auto switchOff = [this] {
        disconnect();
        toast("toast_tv_disconnect");
    };
    button_ = createIn<ui::SwitchButton>(
        parent, {.items = {face("tv", [this] { choose(); }), face("tv-on", switchOff)},
                 .autoSwitch = false,
                 .switchMode = true});
    return button_;
}

void TvConnection::choose() {
    list_ = showSelectDeviceDialog({.includesTvs = true,
                                    .excludedId = partnerId,
                                    .hasSwitch = partnerId.empty(),
                                    .onSelect = [this](const std::string& deviceId) { ask(deviceId); }});
}

void TvConnection::ask(const std::string& deviceId) {
    disconnect();
    deviceId_ = deviceId;
    SceneRequest request{.mode = Mode::monitor, .monitor = picture_.layout()};
    request.monitor.sceneName = mode_;
    if (mode_ == Mode::drawTogether) {
        relay_.addViewer(deviceId, StrokeRelay::Role::tv);
        request.bytesData = picture_.getDrawBytesData();
    }
    invitation_.emplace(InvitationOptions{.deviceId = deviceId,
                                          .request = std::move(request),
                                          .onAccepted = [this] { onAccepted(); },
                                          .onFailure = [this] { disconnect(); }});
    showState();
}

void TvConnection::onAccepted() {
    isAccepted_ = true;
    app().config.tvConnected = deviceId_;
    bridge().befriend(deviceId_);
    const auto onSignal = [this](const std::string& signal, const std::string&) {
        if (signal == signalOf(mode_, "monitor_sync")) synchronise();
    };
    const auto onLost = [this] {
        disconnect();
        toast("toast_tv_disconnect");
    };
    listening_ = bridge().listenTo(deviceId_, {.onSignal = onSignal, .onLost = onLost});
    isSynchronised_ = mode_ == Mode::drawTogether;
    relay_.start(deviceId_);
    showState();
    toast("toast_tv_connect");
}

void TvConnection::synchronise() {
    if (std::exchange(isSynchronised_, true)) return;
    relay_.addViewer(deviceId_, StrokeRelay::Role::tv);
    if (std::string bytes = picture_.getDrawBytesData(); !bytes.empty())
        bridge().sendRemoteBytesDataSync(deviceId_, tvSignalOf(mode_, "bytes_data"), std::move(bytes));
    relay_.start(deviceId_);
}

void TvConnection::send(const std::string& event) {
    if (!isSynchronised_) return;  // the snapshot will hold its effect
    relay_.flush();
    bridge().sendCommonEventToRemote(deviceId_, tvSignalOf(mode_, event));
}

void TvConnection::disconnect() {
    list_.close();
    const std::string deviceId = std::exchange(deviceId_, {});
    if (deviceId.empty()) return;
    invitation_.reset();
    listening_.reset();
    relay_.removeViewer(deviceId);
    isAccepted_ = isSynchronised_ = false;
    app().config.tvConnected.clear();
    bridge().disconnectIfUnused(deviceId);
    showState();
}

void TvConnection::showState() {
    if (!button_) return;
    isAccepted_ ? button_->switchToNext() : button_->switchBack();
    button_->setTouchable(isAccepted_ || deviceId_.empty());
}

void TvConnection::toast(const char* key) const {
    showToast(connectText("common", key));
}

}  // namespace ruxi::connect
