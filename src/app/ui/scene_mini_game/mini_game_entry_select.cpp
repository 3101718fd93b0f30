/*
 * Puts the result popup together from its layout, with the character fitted into the card, and
 * wires its buttons. Next and again go through close(), which runs their callback after the
 * closing motion; the remote button calls its callback directly and leaves the popup open. The
 * caller starts the opening motion through popupMotion, which is empty until build() has run.
 */
#include "app/ui/scene_mini_game/mini_game_entry_select.h"

#include "engine/display/helpers.h"
#include "lib/graphics/display.h"
#include "lib/motion/floating.h"
#include "lib/system/screen.h"

namespace ruxi::mini_game {

namespace {
constexpr int ribbonCount = 200;
}

void MiniGameEntrySelect::build() {
    name = "mini_game_complete";
    addDimmer(*this);
    PsdUiManager uiMgr(scene_, *this, "mini_game_complete");
    LayoutNode& selectGroup = uiMgr.layout();
    showPreview(selectGroup);
    uiMgr.registerButton("root/btn_next", [this] { close(options_.onNext); });
    uiMgr.registerButton("root/btn_again", [this] { close(options_.onAgain); });
    uiMgr.registerButton("root/btn_remote", options_.onRemote)->isVisible =
        static_cast<bool>(options_.onRemote);

    selectGroup.centering();
    selectGroup.x = screen().CX;
    selectGroup.y = screen().CY;
    createIn<Floating>(*this, "assets/images/scene/game/win/ribbon", ribbonCount)->start();
    popupMotion.emplace(scene_.transMgr, *this, selectGroup);
}

void MiniGameEntrySelect::showPreview(const LayoutNode& layout) {
    const LayoutRecord& room = layout.info("root/card/role");
    layout.getChild("root/card/role").as<Group>()->insertNeutral(options_.preview);
    centeringDisplayGroup(*options_.preview);
    zoomObject(*options_.preview, {room.width, room.height});
}

void MiniGameEntrySelect::close(const Callback<>& done) {
    // `self` keeps the popup alive through removeSelf() and until done() has returned. `done` is
    // copied, since the reference points into the popup's own options.
    popupMotion->onClose([self = Ref(this), done] {
        self->removeSelf();
        done();
    });
}

}  // namespace ruxi::mini_game
