#include "app/ui/two_device/entry_menu.h"

#include "app/connect/connect_service.h"
#include "app/ui/corner_buttons.h"
#include "app/ui/two_device/random_role.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/link/bridge.h"
#include "lib/popups/popup_motion.h"
#include "lib/scenes/scene_helper.h"

namespace ruxi::two_device {

namespace {

using connect::Mode;

constexpr std::pair<const char*, Mode> entries[] = {{"tutorial", Mode::tutorial},
                                                    {"pinpong", Mode::pingpong},
                                                    {"cooperation", Mode::cooperation},
                                                    {"vs", Mode::vs}};

void invite(connect::Service& service, Mode mode, const std::optional<Character>& character) {
    if (mode == Mode::tutorial) return service.onTutorialDraw(character);
    if (mode == Mode::pingpong) return service.onPinpongDraw();
    const Character role = character ? *character : randomCharacter();
    mode == Mode::vs ? service.onVsDraw(role) : service.onCooperationDraw(role, randomConfigIndex());
}

// Offers the games that its layout has buttons for.
class EntryMenu : public Group {
  public:
    EntryMenu(Context& scene, std::string layout, std::optional<Character> character)
        : scene_(scene), layout_(std::move(layout)), character_(std::move(character)) {}

  private:
    void build() override {
        name = layout_;
        addDimmer(*this, 0.65);
        PsdUiManager uiMgr(scene_, *this, "assets/images/scene/connect/" + layout_ + "/layout.json");
        const Ref<LayoutNode> selectGroup = uiMgr.layout().require<LayoutNode>("group/selectGroup");
        selectGroup->centering();
        putAt(*selectGroup, {screen().CX, screen().CY});
        uiMgr.registerButton("group/selectGroup/close", [this] { Ref<Group>(this)->removeSelf(); });
        for (const auto& entry : entries) {
            const std::string path = std::string("group/selectGroup/games/") + entry.first;
            if (uiMgr.getChild(path))
                uiMgr.registerButton(path, [this, mode = entry.second] { start(mode); });
        }
        popupMotion_.emplace(scene_.transMgr, *this, *selectGroup).popup();
    }

    void start(Mode mode) const {
        if (app().pf.isSimulator && !character_)
            gotoSceneBehindLoading({screenOf(mode), RemoteDrawParams()}, transition::forward());
        if (connect::service() && bridge().link()) invite(*connect::service(), mode, character_);
        // After the dialog has opened: the one that it replaces stops the voice.
        speech(connectText("common", "speech_game_" + prefixOf(mode)));
    }

    Context& scene_;
    std::string layout_;
    std::optional<Character> character_;
    std::optional<PopupMotion> popupMotion_;
};

}  // namespace

void showRemoteGameEntrySelect(Group& parent, Context& scene) {
    createIn<EntryMenu>(parent, scene, "entry", std::nullopt);
}

void showRemoteCouresGameEntrySelect(Group& parent, Context& scene, const Character& character) {
    createIn<EntryMenu>(parent, scene, "course_game_entry", character);
}

bool canDrawTogether(const Character& character) {
    return app().pf.isHarmonyOS && roleConfig().contains(character.typeName);
}

}  // namespace ruxi::two_device
