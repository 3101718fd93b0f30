#include "app/car/scene_draw/scene_draw.h"

#include <utility>

#include "app/car/popups/level_select.h"
#include "app/car/scene_draw/custom_page.h"
#include "app/drawings/build_record.h"
#include "app/ui/way_back.h"
#include "lib/graphics/display.h"
#include "lib/graphics/texture_cache.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/storage/storage_status.h"

namespace ruxi::car {

namespace {

// Of the wheel popup and the level select: decoded behind the loading overlay, so that these open at once.
const std::vector<std::string> papers = {"assets/images/scene/draw/drawwheel-paper.png",
                                         "assets/images/scene/common/choose-paper.jpg"};

const Translations damagedHint = {{"default", "This car could not be opened. Here is a new page."},
                                  {"de", "Dieses Auto ließ sich nicht öffnen. Hier ist ein neues Blatt."},
                                  {"es", "No se ha podido abrir este coche. Aquí tienes una hoja nueva."},
                                  {"fr", "Impossible d'ouvrir cette voiture. Voici une nouvelle page."},
                                  {"zh_hans", "无法打开这辆车。这是一张新的画纸。"}};

}  // namespace

SceneDraw::SceneDraw() = default;

SceneDraw::~SceneDraw() {
    clearPreload(papers);  // a screen that is open at exit gets no onDestroy()
}

void SceneDraw::onCreate() {
    const auto params = info<CarDrawParams>();
    pageNo = params.pageNo;
    CustomPageOptions options{
        .sceneName = params.sceneName, .onFinish = [this] { go(); }, .onBack = [this] { back(); }};
    if (!params.dataDir.empty()) {
        options.opened = openCar({params.dataDir});
        if (!options.opened) showHint(damagedHint);
    }
    isReopened_ = options.opened.has_value();
    isLeaving_ = false;

    preLoadTextures(papers);
    addFullScreenColorBackground(view(), Colour::fromHex("#e4e4e4"));
    page_ = createPage(std::move(options));
    sndMgr.fadeCommonBg();
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

Ref<CustomPage> SceneDraw::createPage(CustomPageOptions options) {
    return createIn<CustomPage>(view(), std::move(options), *this);
}

bool SceneDraw::isBusy() const {
    return page_ && page_->canvasLayer().isChanged();
}

void SceneDraw::onHide(ScenePhase phase) {
    if (phase == ScenePhase::will && page_) std::exchange(page_, nullptr)->silence();
}

void SceneDraw::onDestroy() {
    page_ = nullptr;
    clearPreload(papers);
}

void SceneDraw::go() {
    if (isLeaving_) return;
    gotoGame(*this, view(), [this](int levelPageNo, const LevelInfo& levelInfo) {
        if (!page_ || std::exchange(isLeaving_, true)) return;
        const GameParams drive{levelPageNo, page_->entry().dataDir, levelInfo};
        page_->saveToFile([self = Ref(this), page = page_, drive](bool isSafe) {
            if (self->page_ == page) self->finishSave(isSafe, drive);
        });
    });
}

void SceneDraw::finishSave(bool isSafe, const GameParams& drive) {
    if (!isSafe) {
        isLeaving_ = false;
        loading::destroy();
        return showSaveFailure();
    }
    if (isReopened_) setVariable("galleryPageNo", 1);  // it has moved to the front
    countBuild();
    gotoScene(scene_info::game(drive));
}

void SceneDraw::back() {
    if (std::exchange(isLeaving_, true)) return;
    loading::start([self = Ref(this), page = page_] {
        if (self->page_ == page) gotoGameBackScene(self->pageNo);
    });
}

}  // namespace ruxi::car
