#include "app/car/scene_level_select/scene_level_select.h"

#include "app/car/document/car_document.h"
#include "app/car/popups/level_grid.h"
#include "app/car/scene_level_select/start_line.h"
#include "app/ui/corner_buttons.h"
#include "app/ui/way_back.h"
#include "engine/display/helpers.h"
#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/ui/widget.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::car {

namespace {

constexpr std::string_view sectionPrefix = "level";
constexpr double gridLift = 380;  // into the sky above the car

// Entries that name no section are left out.
std::vector<std::string> readLevelNames() {
    const std::string text = readFile("assets/levels/build/levels.setting", Folder::resource).value_or("");
    const Json list = decodeJson(text).value.value_or(Json());
    std::vector<std::string> names;
    for (const Json& entry : list)
        if (entry.is_string() && entry.get<std::string>().starts_with(sectionPrefix)) names.push_back(entry);
    return names;
}

}  // namespace

void SceneLevelSelect::onCreate() {
    params_ = info<LevelSelectParams>();
    if (params_.dataPath.empty()) params_.dataPath = newestCar().value_or(SavedDrawing()).dataDir;
    if (params_.dataPath.empty()) {
        timerMgr.setTimeout(1, [this] { gotoScene(scene_info::draw({params_.pageNo})); });
        return;
    }
    createIn<StartLine>(view(), params_.dataPath);
    addLevels();
    addBackButton();
    sndMgr.startCommonBg();
    timerMgr.setTimeout(1000, [] { loading::destroy(); });
}

void SceneLevelSelect::addLevels() {
    const std::vector<std::string> names = readLevelNames();
    const auto drive = [this, names](int number) {
        app().config.game.current_level = number;
        gotoSceneBehindLoading(scene_info::game(
            {params_.pageNo, params_.dataPath, {names[number - 1].substr(sectionPrefix.size())}}));
    };
    const Screen area = screen();
    putAt(*createIn<LevelGrid>(view(),
                               {.size = {area.W, area.RH},
                                .rows = 3,
                                .columns = 5,
                                .margin = 100,
                                .plateImage = "assets/images/scene/level_select/base.png",
                                .levelNames = names,
                                .pageNo = app().config.level_select_page,
                                .onChoose = drive},
                               *this),
          {area.CX, area.CY - gridLift});
}

void SceneLevelSelect::addBackButton() {
    const auto back = [this](ui::Button& button) {
        releaseAnimate(*this, &button,
                       [this] { loading::start([pageNo = params_.pageNo] { gotoGameBackScene(pageNo); }); });
    };
    putAt(*widget::newEasyButton(view(), *this,
                                 {.image = "assets/images/scene/common/ui2-back-1.png", .onRelease = back}),
          leftCorner());
}

}  // namespace ruxi::car
