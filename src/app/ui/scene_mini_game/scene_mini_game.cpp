#include "app/ui/scene_mini_game/scene_mini_game.h"

#include <utility>

#include "app/ui/corner_buttons.h"
#include "app/ui/scene_mini_game/machine.h"
#include "app/ui/scene_mini_game/machines.h"
#include "engine/display/helpers.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/system/logger.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::mini_game {

namespace {

bool canOpen(const MiniGameParams& params) {
    if (hasMachine(params.gameName)) return Character{params.typeName}.isValid();
    Log.error("there is no machine named \"" + params.gameName + "\"");
    return false;
}

}  // namespace

void SceneMiniGame::onCreate() {
    const auto params = info<MiniGameParams>();
    const SceneDescription catalogue = scene_info::items({.pageNo = params.pageNo});
    if (!canOpen(params)) {
        gotoScene(catalogue, transition::back());
        return;
    }

    sndMgr.stopCommonBg();
    addFullScreenColorBackground(view(), {1, 1, 1});
    machine_ = createMachine(view(), {*this, params.gameName, params.typeName});
    const auto leave = [this, catalogue](ui::Button& button) {
        releaseAnimate(*this, &button,
                       [catalogue] { gotoSceneBehindLoading(catalogue, transition::back()); });
    };
    putAt(*widget::newEasyButton(view(), *this,
                                 {.image = "assets/images/buttons/back.png", .onRelease = leave}),
          leftCorner());
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

// The machine drops its sounds before the next screen loads them: a contest uses some of the fruit machine's.
void SceneMiniGame::onHide(ScenePhase phase) {
    if (phase == ScenePhase::will && machine_) std::exchange(machine_, nullptr)->removeSelf();
}

}  // namespace ruxi::mini_game
