#include "app/connect/base_custom_page.h"

#include <utility>

#include "app/connect/hand_over.h"
#include "app/courses/tutorial_draw_params.h"
#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/link/bridge.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"

namespace ruxi::connect {

namespace {

// How much a partner may draw: without a pause all at once, and altogether. On a sheet that is three hours of
// ten fingers, in a game, which keeps all strokes for undo, nearly one.
constexpr PaintBudget::Capacity onSheet{50 * paint_work::tick, PaintBudget::Keeps::stream, 60e6},
    inGame{50 * paint_work::tick, PaintBudget::Keeps::strokes, 200e6};

void fadeMusicOn(SystemEvent event) {
    constexpr double softVolume = 0.15, time = 1000;
    if (event == SystemEvent::applicationSuspend) fadeMusic(0, time);
    if (event == SystemEvent::applicationResume && app().config.music_state) fadeMusic(softVolume, time);
}

}  // namespace

BaseCustomPage::BaseCustomPage(Context& owner, BaseCustomPageOptions options)
    : options_(std::move(options)),
      relay_(hasTwoCanvases(options_.mode), options_.mode == Mode::drawTogether ? onSheet : inGame,
             options_.tvPicture.strokeUnder),
      tv_(owner, options_.mode, relay_, options_.tvPicture) {
    sounds_.init();
    systemEvents_ = systemEvents().subscribe(fadeMusicOn);
    if (options_.partnerId.empty()) return;
    relay_.addViewer(options_.partnerId, StrokeRelay::Role::partner);
    if (options_.mode == Mode::drawTogether) relay_.countPartners(options_.tvPicture.getDrawBytesData());
    join(options_.partnerId);
}

BaseCustomPage::~BaseCustomPage() {
    relay_.endOwnStrokes();
    relay_.endPartnerStrokes();
    listening_.reset();
    if (!partnerId_.empty()) bridge().disconnectIfUnused(partnerId_);
    app().config.canConnect = true;
    sounds_.destroy();
}

// --- The partner

void BaseCustomPage::join(const std::string& deviceId) {
    tv_.partnerId = partnerId_ = deviceId;
    app().config.canConnect = false;
    bridge().befriend(deviceId);
    const auto onSignal = [this](const std::string& signal, const std::string& bytes) {
        if (const auto event = eventOf(options_.mode, signal)) options_.onPartnerSignal(*event, bytes);
    };
    const auto onLost = [this] {
        disconnectRemoteDevice();
        options_.onPartnerLost();
    };
    const auto onTouches = [this, onLost](const std::string& batch) {
        if (options_.mayPartnerDraw && !options_.mayPartnerDraw()) return;
        draw(relay_.addPartners(batch));
        if (relay_.isFlooded()) return onLost();
        if (relay_.isBusy()) bridge().postpone(partnerId_);
    };
    listening_ = bridge().listenTo(deviceId, {onTouches, onSignal, onLost});
    bridge().release(deviceId);
    relay_.start(deviceId);
}

void BaseCustomPage::draw(const std::vector<RemoteTouch>& touches) const {
    for (const RemoteTouch& touch : touches) options_.onPartnerTouch(touch);
}

void BaseCustomPage::forgetPartner() {
    const std::string deviceId = std::exchange(partnerId_, {});
    dialog_.close();  // it asked whether to go on with this partner
    tv_.partnerId.clear();
    listening_.reset();
    relay_.removeViewer(deviceId);
    bridge().disconnectIfUnused(deviceId);
    draw(relay_.endPartnerStrokes());
    options_.onPartnerChanged();
}

void BaseCustomPage::disconnectRemoteDevice() {
    invitation_.reset();
    relay_.removeViewer(std::exchange(invitedId_, {}));
    if (!partnerId_.empty()) forgetPartner();
    app().config.canConnect = true;
}

bool BaseCustomPage::onConnect(const std::string& deviceId) {
    if (partnerId_.empty() || partnerId_ == deviceId) return false;
    forgetPartner();
    return true;
}

void BaseCustomPage::invitePartner() {
    dialog_ = showSelectDeviceDialog({.hasSwitch = tv_.tvDeviceId().empty(),
                                      .speech = connectText("common", "speech_game_draw_together"),
                                      .onSelect = [this](const std::string& deviceId) { invite(deviceId); }});
}

void BaseCustomPage::invite(const std::string& deviceId) {
    disconnectRemoteDevice();
    if (tv_.tvDeviceId() == deviceId) tv_.disconnect();
    relay_.addViewer(invitedId_ = deviceId, StrokeRelay::Role::partner);
    std::string drawing = options_.tvPicture.getDrawBytesData();
    // The window may have made room for the partner's.
    const Vec2 sheet = screenFor(drawing.empty() ? windowViewport() : viewport()).size();
    const auto onAccepted = [this, sheet] {
        const std::string partner = std::exchange(invitedId_, {});
        if (openAnewFor(partner, sheet)) return;
        join(partner);
        options_.onPartnerChanged();
    };
    invitation_.emplace(
        InvitationOptions{.deviceId = deviceId,
                          .request = {.mode = options_.mode, .sheet = sheet, .bytesData = std::move(drawing)},
                          .onAccepted = onAccepted,
                          .onFailure = [this] { relay_.removeViewer(std::exchange(invitedId_, {})); }});
}

// It asks whether to go on, since the green button is the one that small children press.
void BaseCustomPage::askToLeave(const Callback<>& onLeave) {
    dialog_ = showAskDialog({.title = connectText("common", "leave_title"),
                             .content = connectText("common", "leave_content"),
                             .pictures = {dialogPicture("invite")},
                             .speech = connectText("common", "leave_content"),
                             .cancelable = true},
                            {}, onLeave);
}

void BaseCustomPage::showLostDialog(const Callback<>& onClose) {
    const auto text = [this](const char* key) { return connectText(prefixOf(options_.mode), key); };
    dialog_ = showCommonDialog({.title = text("on_disconnect_title"),
                                .content = text("on_disconnect_content"),
                                .pictures = {dialogPicture("lost")},
                                .speech = text("speech_on_disconnect"),
                                .buttons = {{text("on_disconnect_button"), onClose}},
                                .onCancel = onClose});
}

// A sheet with strokes stays: smaller, but in sight as a whole.
bool BaseCustomPage::openAnewFor(const std::string& deviceId, Vec2 sheet) {
    const Ref<MyScene> scene = scenes().current().as<MyScene>();
    if (!scene || screen().size() == sheet || !options_.tvPicture.getDrawBytesData().empty()) return false;
    relay_.removeViewer(deviceId);
    TutorialDrawParams params = scene->info<TutorialDrawParams>();
    params.originalDeviceId = deviceId;
    handOver(deviceId, scene_info::tutorial_draw(std::move(params)), windowViewport().showing(sheet));
    return true;
}

// --- Sending

// A cancel that the engine made up is sent too: the stroke would stay open on the other side.
void BaseCustomPage::sendTouch(const TouchEvent& event, RemoteTouch touch) {
    touch.phase = event.phase;
    if (!event.isFake) relay_.addOwn(event.id, std::move(touch));
}

void BaseCustomPage::sendSignal(const std::string& event, std::string bytes) {
    relay_.flush();
    const std::string signal = signalOf(options_.mode, event);
    if (bytes.empty())
        bridge().sendCommonEventToRemote(partnerId_, signal);
    else
        bridge().sendRemoteBytesDataSync(partnerId_, signal, std::move(bytes));
}

void BaseCustomPage::endAllStrokes() {
    relay_.endOwnStrokes();
    draw(relay_.endPartnerStrokes());
}

}  // namespace ruxi::connect
