#include "app/ui/scene_draw/scene_draw.h"

#include <utility>

#include "app/ui/scene_draw/custom_page.h"
#include "engine/dialogs/alert.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/storage/data_manager.h"
#include "lib/storage/storage_status.h"

namespace ruxi::car {

namespace {

const Translations damagedHint = {{"default", "This car could not be opened. Here is a new page."},
                                  {"de", "Dieses Auto ließ sich nicht öffnen. Hier ist ein neues Blatt."},
                                  {"es", "No se ha podido abrir este coche. Aquí tienes una hoja nueva."},
                                  {"fr", "Impossible d'ouvrir cette voiture. Voici une nouvelle page."},
                                  {"zh_hans", "无法打开这辆车。这是一张新的画纸。"}};

void countBuiltCar() {
    const std::string name = "course_build_record";
    const Json count = Data.loadJson(name).value_or(Json());
    Data.save(name, (count.is_number() ? count.get<double>() : 0) + 1);
}

}  // namespace

SceneDraw::SceneDraw() = default;
SceneDraw::~SceneDraw() = default;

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

    addFullScreenColorBackground(view(), Colour::fromHex("#e4e4e4"));
    page_ = createPage(std::move(options));
    sndMgr.fadeCommonBg();
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

Ref<CustomPage> SceneDraw::createPage(CustomPageOptions options) {
    return createIn<CustomPage>(view(), std::move(options), *this);
}

void SceneDraw::onHide(ScenePhase phase) {
    if (phase == ScenePhase::will && page_) std::exchange(page_, nullptr)->silence();
}

void SceneDraw::onDestroy() {
    page_ = nullptr;
}

void SceneDraw::go() {
    if (std::exchange(isLeaving_, true)) return;
    loading::start([self = Ref(this), page = page_] {
        if (self->page_ != page) return;
        page->saveToFile([self, page](bool isSafe) {
            if (self->page_ == page) self->finishSave(isSafe);
        });
    });
}

void SceneDraw::finishSave(bool isSafe) {
    if (!isSafe) {
        isLeaving_ = false;
        loading::destroy();
        showAlert({.title = "!!", .message = "Not enough storage.", .buttons = {"Ok"}});
        return;
    }
    if (isReopened_) {  // it has moved to the front of the gallery
        pageNo = 1;
        setVariable("galleryPageNo", 1);
    }
    countBuiltCar();
    leave();
}

void SceneDraw::back() {
    if (std::exchange(isLeaving_, true)) return;
    loading::start([self = Ref(this), page = page_] {
        if (self->page_ == page) self->leave();
    });
}

void SceneDraw::leave() {
    const SceneDescription target = isPrevGallery()  ? scene_info::gallery({pageNo})
                                    : isPrevSelect() ? scene_info::select({pageNo})
                                                     : scene_info::home({pageNo});
    // A screen that this build lacks must not leave the child behind the overlay.
    isLeaving_ = gotoScene(target, transition::back()) || gotoScene(scene_info::home(), transition::back());
}

}  // namespace ruxi::car
