#include "app/connect/connect_service.h"

#include "app/connect/hand_over.h"
#include "engine/link/new_window.h"
#include "engine/link/socket_link.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/link/bridge.h"
#include "lib/link/reach_choice.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"
#include "strokes/sharing/data_packer.h"

namespace ruxi::connect {

namespace {

Service* running = nullptr;

// A new window is like this one, with a folder of its own.
std::vector<std::string> windowArguments(const Options& options) {
    std::vector<std::string> arguments;
    if (!options.home.empty()) arguments.insert(arguments.end(), {"--home", options.home});
    if (!options.settings.empty()) arguments.insert(arguments.end(), {"--settings", options.settings});
    if (options.width)
        arguments.insert(arguments.end(),
                         {"--size", std::to_string(options.width) + "x" + std::to_string(options.height)});
    return arguments;
}

// The same game from the other side.
RemoteDrawParams forPartner(Mode mode, RemoteDrawParams game, Vec2 ownScreen) {
    game.partnerScreen = ownScreen;
    game.isStudent = mode == Mode::tutorial && !game.isStudent;
    if (mode == Mode::cooperation) game.configIndex = game.configIndex == 1 ? 2 : 1;
    return game;
}

}  // namespace

Service* service() {
    return running;
}

Service::Service(Options options) : options_(std::move(options)) {
    if (running) throw ProgramError("the connect service runs already");
    running = this;
    losses_ = bridge().deviceLost.subscribe([](const std::string& deviceId) {
        if (app().config.tvConnected == deviceId) app().config.tvConnected.clear();
    });
}

Service::~Service() {
    invitation_.reset();
    bridge().close();
    running = nullptr;
}

void Service::openLink() {
    auto link = std::make_unique<SocketLink>(SocketLinkOptions{
        .self = {options_.deviceId.empty() ? newDeviceId() : options_.deviceId,
                 options_.monitor ? DeviceType::tv : DeviceType::pad},
        .group = options_.linkGroup,
        .reach = reachChoice().reach,
        .windowArguments = options_.headless ? std::nullopt : std::optional(windowArguments(options_))});
    if (!options_.openerId.empty()) link->introduce(options_.openerId, options_.openerPort);
    bridge().open(std::move(link));
}

bool Service::onContinue() {
    if (reachChoice().reach == Reach::off) return false;
    if (!bridge().link()) openLink();
    if (options_.openerId.empty()) return false;
    const std::optional<SceneData> handed = unpackSceneData(readHandedBytes());
    if (!handed) return false;
    destroyLogo(
        [this, handed] { reception_.receive(options_.openerId, handed->scene, handed->drawing, true); });
    return true;
}

// --- Inviting

void Service::onTutorialDraw(std::optional<Character> courseInfo, const std::string& deviceId) {
    const auto text = [](const std::string& key) {
        return connectText("tutorial_draw", "select_character_" + key);
    };
    const auto inviteAs = [=, this](bool isStudent) {
        return [=, this] {
            invite(Mode::tutorial, {.courseInfo = courseInfo, .isStudent = isStudent}, deviceId);
        };
    };
    dialog_ = showCommonDialog(
        {.title = text("title"),
         .content = text("content"),
         .pictures = {dialogPicture("invite")},
         .buttons = {{text("button_left"), inviteAs(true)}, {text("button_right"), inviteAs(false)}},
         .cancelable = true});
}

void Service::onPinpongDraw(const std::string& deviceId) {
    invite(Mode::pingpong, {}, deviceId);
}

void Service::onCooperationDraw(Character courseInfo, int configIndex, const std::string& deviceId) {
    invite(Mode::cooperation, {.courseInfo = std::move(courseInfo), .configIndex = configIndex}, deviceId);
}

void Service::onVsDraw(Character courseInfo, const std::string& deviceId) {
    invite(Mode::vs, {.courseInfo = std::move(courseInfo)}, deviceId);
}

void Service::invite(Mode mode, RemoteDrawParams own, const std::string& deviceId) {
    if (deviceId.empty()) {
        dialog_ = showSelectDeviceDialog(
            {.onSelect = [=, this](const std::string& chosen) { invite(mode, own, chosen); }});
        return;
    }
    own.originalDeviceId = deviceId;
    const Viewport layout = windowViewport();
    const auto open = [mode, own, layout](Vec2 partnerScreen) {
        RemoteDrawParams params = own;
        params.partnerScreen = partnerScreen;
        handOver(own.originalDeviceId, {screenOf(mode), params}, layout);
    };
    invitation_.emplace(
        InvitationOptions{.deviceId = deviceId,
                          .request = {.mode = mode, .game = forPartner(mode, own, screenFor(layout).size())},
                          .onAccepted = open});
}

}  // namespace ruxi::connect
