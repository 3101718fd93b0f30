/*
 * Shows the pop-up menus of the games for two and turns a press into an invitation to the partner.
 * One table ties each button to its mode and its handler; invitations() fills the handlers from
 * it, and EntryMenu registers the buttons and looks the handlers up again. A press builds the
 * game's parameters, passes them to an optional start callback, and then invites the partner if
 * there is a service and a link. The menu stays open after a press and goes only through its close
 * button.
 */
#include "app/ui/two_device/entry_menu.h"

#include "app/connect/connect_service.h"
#include "app/ui/two_device/random_role.h"
#include "engine/display/helpers.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/link/bridge.h"
#include "lib/popups/popup_motion.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/screen.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::two_device {

namespace {

using connect::Mode;

struct Entry {
    const char* button;
    Mode mode;
    // A pointer to a member, so the same table can both fill a set of handlers and read from one.
    Callback<> EntryHandlers::*handler;
};

constexpr Entry entries[] = {{"tutorial", Mode::tutorial, &EntryHandlers::onTutorial},
                             {"pinpong", Mode::pingpong, &EntryHandlers::onPingpong},
                             {"cooperation", Mode::cooperation, &EntryHandlers::onCooperation},
                             {"vs", Mode::vs, &EntryHandlers::onVS}};

// With a random character where the game needs one.
RemoteDrawParams gameOf(Mode mode, const std::optional<Character>& character) {
    RemoteDrawParams game{.courseInfo = character};
    // Only these two modes need a character in advance; the tutorial and pingpong go on without
    // one.
    if (!character && (mode == Mode::vs || mode == Mode::cooperation)) game.courseInfo = randomCharacter();
    if (mode == Mode::cooperation) game.configIndex = randomConfigIndex();
    return game;
}

// For the contest and the cooperation `game.courseInfo` must be set, since it is dereferenced
// here. gameOf() sees to that.
void invite(connect::Service& service, Mode mode, const RemoteDrawParams& game) {
    if (mode == Mode::tutorial) return service.onTutorialDraw(game.courseInfo);
    if (mode == Mode::pingpong) return service.onPinpongDraw();
    if (mode == Mode::vs) return service.onVsDraw(*game.courseInfo);
    service.onCooperationDraw(*game.courseInfo, game.configIndex);
}

// `onStart` gets the screen of the game first.
EntryHandlers invitations(const std::optional<Character>& character,
                          const Callback<const SceneDescription&>& onStart = {}) {
    EntryHandlers handlers;
    for (const Entry& entry : entries)
        handlers.*entry.handler = [mode = entry.mode, character, onStart] {
            // Built at the press, not with the menu, so each press draws a new random character.
            // The start callback and the invitation share this one object and therefore name the
            // same character.
            const RemoteDrawParams game = gameOf(mode, character);
            onStart({screenOf(mode), game});
            if (connect::service() && bridge().link()) invite(*connect::service(), mode, game);
        };
    return handlers;
}

class EntryMenu : public Group {
  public:
    EntryMenu(Context& scene, std::string layout, EntryHandlers handlers)
        : scene_(scene), layout_(std::move(layout)), handlers_(std::move(handlers)) {}

  private:
    void build() override {
        name = layout_;
        addDimmer(*this, 0.65);
        PsdUiManager uiMgr(scene_, *this, "assets/images/scene/connect/" + layout_ + "/layout.json");
        const Ref<LayoutNode> selectGroup = uiMgr.layout().require<LayoutNode>("group/selectGroup");
        selectGroup->centering();
        putAt(*selectGroup, {screen().CX, screen().CY});
        uiMgr.registerButton("group/selectGroup/close", [this] { close(); });
        for (const Entry& entry : entries) {
            const std::string path = std::string("group/selectGroup/games/") + entry.button;
            // A layout may leave out games, and those without a button are skipped. Capturing the
            // entry by reference is fine because the table lives as long as the program.
            if (uiMgr.getChild(path)) uiMgr.registerButton(path, [this, &entry] { start(entry); });
        }
        popupMotion_.emplace(scene_.transMgr, *this, *selectGroup).popup();
    }

    void close() {
        // The handler may drop the last other reference to this menu, which still has to remove
        // itself afterwards.
        const Ref<Group> kept(this);
        handlers_.onClose();
        removeSelf();
    }

    void start(const Entry& entry) {
        const auto text = [](const std::string& key) { return connectText("common", key); };
        // A handler takes precedence. Without one, the contest and the cooperation open the
        // dialog, while the tutorial and pingpong just speak their text.
        if (const Callback<>& handler = handlers_.*entry.handler)
            handler();
        else if (entry.mode == Mode::vs || entry.mode == Mode::cooperation)
            notReady_ = showCommonDialog({.title = text("game_in_development_title"),
                                          .content = text("game_in_development_content"),
                                          .buttons = {{text("game_in_development_button"), {}}},
                                          .cancelable = true});
        // After the dialog has opened: the one that it replaces stops the voice.
        speech(text("speech_game_" + prefixOf(entry.mode)));
    }

    Context& scene_;
    std::string layout_;
    EntryHandlers handlers_;
    Dialog notReady_;
    // Optional because it needs the group from the layout, which exists only once build() has
    // loaded it.
    std::optional<PopupMotion> popupMotion_;
};

}  // namespace

void showEntryMenu(Group& parent, Context& scene, const std::string& layout, EntryHandlers handlers) {
    createIn<EntryMenu>(parent, scene, layout, std::move(handlers));
}

void showRemoteGameEntrySelect(Group& parent, Context& scene, const Ref<DisplayObject>& button) {
    // Does nothing outside the simulator, where the invitation alone counts. The scene is held by
    // reference and must outlive the menu.
    const auto playAlone = [&scene, button](const SceneDescription& game) {
        if (!app().pf.isSimulator) return;
        releaseAnimate(scene, button, [game] { gotoSceneBehindLoading(game, transition::forward()); });
    };
    showEntryMenu(parent, scene, "entry", invitations(std::nullopt, playAlone));
}

void showRemoteCouresGameEntrySelect(Group& parent, Context& scene, const Character& character) {
    // No start callback is given here, so a press only sends the invitation and opens no screen on
    // this device.
    showEntryMenu(parent, scene, "course_game_entry", invitations(character));
}

bool canDrawTogether(const Character& character) {
    // The character's type must also have an entry in the role configuration.
    return app().pf.isHarmonyOS && roleConfig().contains(character.typeName);
}

}  // namespace ruxi::two_device
