#include "app/connect/reception.h"

#include "app/connect/hand_over.h"
#include "engine/app/engine.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/link/bridge.h"
#include "lib/link/device_list.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"

namespace ruxi::connect {

namespace {

constexpr double busyAnswerDelay = 50, banTime = 60000;
constexpr int refusalsBeforeBan = 3, strangersRefusalsBeforeBan = 6;

const Translations watchTitle = {{"default", "Big screen"}, {"zh_hans", "大屏幕"}};
const Translations watchQuestion = {
    {"default", "A friend wants to show a drawing on this screen. Is that all right?"},
    {"zh_hans", "有伙伴想在这个屏幕上展示他的画，可以吗？"}};

// A game is shown as in its menu.
std::string pictureOf(Mode mode) {
    if (mode == Mode::drawTogether) return dialogPicture("invite");
    const std::string name = mode == Mode::tutorial      ? "tutorial"
                             : mode == Mode::pingpong    ? "pinpong"
                             : mode == Mode::cooperation ? "cooperation"
                                                         : "vs";
    return "assets/images/scene/connect/entry/images/" + name + ".png";
}

CommonDialog wordsFor(const SceneRequest& request) {
    const std::string sticker = deviceSticker(request.originalDeviceId);
    if (request.mode == Mode::monitor)
        return {.title = translated(watchTitle),
                .content = translated(watchQuestion),
                .pictures = {sticker, dialogPicture("watched")},
                .speech = translated(watchQuestion)};
    const std::string section = prefixOf(request.mode);
    const bool isThere = scenes().currentName() == screenOf(request.mode);
    const char* const role = request.mode != Mode::tutorial ? "" : request.game.isStudent ? "1" : "2";
    return {
        .title = connectText(section, "get_invite_title"),
        .content = connectText(section, isThere ? "get_invite_content_when_drawing" : "get_invite_content"),
        .pictures = {sticker, pictureOf(request.mode)},
        .speech = connectText(section, std::string("speech_get_invite") + role)};
}

void answer(const std::string& deviceId, Mode mode, std::string_view event) {
    bridge().sendCommonEventToRemote(deviceId, signalOf(mode, event));
}

}  // namespace

Reception::Reception() {
    requests_ = bridge().sceneRequested.subscribe(
        [this](const std::string& deviceId, const std::string& json, const std::string& bytes) {
            receive(deviceId, json, bytes);
        });
    waitingRequests_ = bridge().requestWaits.subscribe([this](const std::string& deviceId) {
        if (isWelcome(deviceId)) engine().raiseWindow();
    });
}

bool Reception::isWelcome(const std::string& deviceId) const {
    if (!app().config.canConnect || question_ || bridge().isHolding()) return false;
    const Ref<MyScene> scene = scenes().current().as<MyScene>();
    if (scene && scene->isBusy()) return false;
    return !isBarred(deviceId);
}

// A device can take as many addresses as it likes.
bool Reception::isBarred(const std::string& deviceId) const {
    int own = 0, strangers = 0;
    for (const auto& [address, refusals] : refusals_) {
        if (engineTime() - refusals.lastAt >= banTime) continue;
        if (address == addressOf(deviceId)) own = refusals.questions + refusals.longDrawings;
        if (bridge().isStranger(address)) strangers += refusals.questions;
    }
    return own >= refusalsBeforeBan ||
           (bridge().isStranger(addressOf(deviceId)) && strangers >= strangersRefusalsBeforeBan);
}

void Reception::receive(const std::string& deviceId, const std::string& json, std::string bytes,
                        bool isContinued) {
    ReadRequest read = readRequest(json, std::move(bytes));
    const bool isSound = read.request && read.request->originalDeviceId == ownIdOf(deviceId) &&
                         scenes().isKnown(screenOf(*read.mode));
    // Nobody sits at a big screen who could answer a question.
    const bool isForUs = read.mode == Mode::monitor || !app().pf.isMonitorMode;
    bool isHeard = isSound && isForUs && isWelcome(deviceId);
    // To look through a long drawing takes a moment, so nobody may ask for that without end.
    if (isHeard && !isModest(*read.request)) {
        isHeard = false;
        ++refusalsOf(std::string(addressOf(deviceId))).longDrawings;
    }
    if (!isHeard) {
        read.mode ? turnAway(deviceId, *read.mode) : bridge().disconnectIfUnused(deviceId);
        if (isContinued) engine().exit();
        return;
    }
    read.request->originalDeviceId = deviceId;
    read.request->isOnContinue = isContinued;  // we know; the sender may only claim it
    const bool isExpected =
        read.mode == Mode::monitor && (app().pf.isMonitorMode || deviceId == mirroredDevice);
    isExpected ? accept(*read.request) : ask(std::move(*read.request));
}

void Reception::turnAway(const std::string& deviceId, Mode mode) {
    const auto sayNo = [deviceId](Mode asked) {
        if (bridge().link()->isConnected(deviceId)) answer(deviceId, asked, event::no);
        bridge().disconnectIfUnused(deviceId);
    };
    if (mode == Mode::monitor) return sayNo(mode);
    if (!owedRefusals_.insert_or_assign(deviceId, OwedRefusal{mode, bridge().listenTo(deviceId, {})}).second)
        return;
    timerMgr_.setTimeout(busyAnswerDelay, [this, deviceId, sayNo] {
        const Mode asked = owedRefusals_.at(deviceId).mode;
        owedRefusals_.erase(deviceId);
        sayNo(asked);
    });
}

void Reception::ask(SceneRequest request) {
    engine().raiseWindow();  // another may cover it
    const std::string deviceId = request.originalDeviceId;
    CommonDialog words = wordsFor(request);
    words.onCancel = [this] { refuse(true); };
    const auto onYes = [this] {
        const Question question = *std::exchange(question_, std::nullopt);
        refusals_.erase(question.address);
        accept(question.request);
    };
    const auto onSignal = [this](const std::string& signal, const std::string&) {
        if (signal == signalOf(question_->request.mode, event::cancel)) refuse(false);
    };
    Dialog dialog = showAskDialog(std::move(words), onYes, [this] { refuse(true); });
    answer(deviceId, request.mode, event::asking);
    question_ = {std::move(request), std::string(addressOf(deviceId)),
                 bridge().listenTo(deviceId, {.onSignal = onSignal, .onLost = [this] { refuse(false); }}),
                 std::move(dialog)};
    app().config.canConnect = false;
}

void Reception::accept(const SceneRequest& request) {
    const Viewport& window = windowViewport();
    const Viewport layout = request.sheet ? window.showing(*request.sheet) : window;
    answer(request.originalDeviceId, request.mode, yesEvent(screenFor(layout).size()));
    handOver(request.originalDeviceId, request.screen(), layout);
}

// For one more.
Reception::Refusals& Reception::refusalsOf(const std::string& address) {
    std::erase_if(refusals_, [](const auto& entry) { return engineTime() - entry.second.lastAt >= banTime; });
    Refusals& refusals = refusals_[address];
    refusals.lastAt = engineTime();
    return refusals;
}

// A question that is withdrawn counts too, or it could be asked without end.
void Reception::refuse(bool sendsNo) {
    const SceneRequest request = std::move(question_->request);
    ++refusalsOf(question_->address).questions;
    question_.reset();
    app().config.canConnect = true;
    if (sendsNo) answer(request.originalDeviceId, request.mode, event::no);
    bridge().disconnectIfUnused(request.originalDeviceId);
    if (request.isOnContinue) engine().exit();
}

}  // namespace ruxi::connect
