#include "app/connect/invitation.h"

#include <utility>

#include "engine/dialogs/toast.h"
#include "engine/time/frames.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/link/bridge.h"
#include "lib/link/device_list.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "strokes/sharing/data_packer.h"

namespace ruxi::connect {

namespace {
constexpr double answerTime = 9000;
const char* const failedToast = "toast_connect_failed";
}  // namespace

Invitation::Invitation(InvitationOptions options) : options_(std::move(options)), askingView_(currentView()) {
    listening_ = bridge().listenTo(options_.deviceId,
                                   {.onSignal =
                                        [this](const std::string& signal, const std::string&) {
                                            if (const auto event = eventOf(options_.request.mode, signal))
                                                hear(*event);
                                        },
                                    .onLost = [this] { fail(failedToast); }});
    watchingScreen_ = enterFrame().subscribe([this](const FrameEvent&) {
        if (currentView() != askingView_) giveUp();
    });
    const bool isTooLong = !isModest(options_.request);
    if (isTooLong || !send())
        timerMgr_.setTimeout(0, [this, isTooLong] { tellThatItCannotBeSent(isTooLong); });
    else if (isForTv())  // one that stays silent would leave its button dead
        timerMgr_.setTimeout(answerTime, [this] { fail(failedToast); });
    else
        startSpinner();
}

Invitation::~Invitation() {
    withdraw();
}

bool Invitation::send() {
    SceneRequest& request = options_.request;
    request.originalDeviceId = bridge().getLocalDeviceId();
    request.isOnContinue = bridge().isPromised(options_.deviceId);
    if (!bridge().link()) return false;
    std::string bytes = std::move(request.bytesData);
    // A TV that is invited to draw is a TV no longer.
    if (app().config.tvConnected == options_.deviceId) app().config.tvConnected.clear();
    if (request.isOnContinue)
        return bridge().startAbility(options_.deviceId,
                                     packSceneData({encodeRequest(request), std::move(bytes)}));
    bridge().remoteGotoScene(options_.deviceId, encodeRequest(request), std::move(bytes));
    return true;
}

void Invitation::tellThatItCannotBeSent(bool isTooLong) {
    isOpen_ = false;  // the other device has heard nothing, and may be asking in turn
    const std::string text = connectText("common", isTooLong ? "drawing_too_long" : failedToast);
    dialog_ = showCommonDialog({.title = text,
                                .pictures = {dialogPicture(isTooLong ? "too-long" : "lost")},
                                .speech = text,
                                .buttons = {{connectText("common", "button_right"), [this] { giveUp(); }}},
                                .onCancel = [this] { giveUp(); }});
}

void Invitation::hear(const std::string& event) {
    if (event == event::no) return fail("toast_remote_refused");
    const bool isYes = event.starts_with(event::yes);
    if (!isYes && event != event::asking) return;
    if (!isStillWanted()) return giveUp();
    if (!isYes) return wait();
    // Only the games lay themselves out by the size.
    const std::optional<Vec2> size = readYes(event);
    if (!size && !isForTv() && options_.request.mode != Mode::drawTogether) return fail(failedToast);
    accept(size.value_or(Vec2{}));
}

bool Invitation::isStillWanted() const {
    if (currentView() != askingView_) return false;
    if (isForTv()) return true;
    return !loading::isShown() && !bridge().isHolding() && (isBusy_ || app().config.canConnect);
}

void Invitation::wait() {
    if (dialog_.isOpen()) return;
    timerMgr_.cancelAll();
    stopSpinner();
    setBusy(!isForTv());
    dialog_ =
        showCommonDialog({.title = connectText("common", "connecting_title"),
                          .content = connectText("common", "connecting_content"),
                          .pictures = {dialogPicture("waiting"), deviceSticker(options_.deviceId)},
                          .buttons = {{connectText("common", "connecting_button"), [this] { giveUp(); }}},
                          .onCancel = [this] { giveUp(); }});
}

void Invitation::accept(Vec2 size) {
    isOpen_ = false;
    stop();
    if (!isForTv()) {
        app().config.canConnect = false;
        showToast(connectText("common", "toast_connected"));
    }
    Callback<Vec2>(options_.onAccepted)(size);
}

void Invitation::giveUp() {
    withdraw();
    Callback<>(options_.onFailure)();
}

void Invitation::fail(const char* toast) {
    showToast(connectText("common", toast));
    stop();
    isOpen_ = false;
    bridge().disconnectIfUnused(options_.deviceId);
    Callback<>(options_.onFailure)();
}

// The link may serve another purpose too, so the other side is told in words.
void Invitation::withdraw() {
    stop();
    if (!std::exchange(isOpen_, false)) return;
    if (bridge().link() && bridge().link()->isConnected(options_.deviceId))
        bridge().sendCommonEventToRemote(options_.deviceId, signalOf(options_.request.mode, event::cancel));
    bridge().disconnectIfUnused(options_.deviceId);
}

void Invitation::stop() {
    listening_.reset();
    watchingScreen_.reset();
    timerMgr_.cancelAll();
    dialog_.close();
    stopSpinner();
    setBusy(false);
}

// After the time-out the child may go on, and a late answer is still heard.
void Invitation::startSpinner() {
    setBusy(true);
    isSpinning_ = true;
    loading_sprite::show();
    timerMgr_.setTimeout(answerTime, [this] {
        stopSpinner();
        setBusy(false);
        showToast(connectText("common", failedToast));
    });
}

void Invitation::stopSpinner() {
    if (std::exchange(isSpinning_, false)) loading_sprite::hide();
}

void Invitation::setBusy(bool isBusy) {
    if (std::exchange(isBusy_, isBusy) != isBusy) app().config.canConnect = !isBusy;
}

}  // namespace ruxi::connect
