#include "app/ui/scene_tutorial_draw/scene_tutorial_draw.h"

#include <utility>

#include "app/drawings/build_record.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "app/ui/way_back.h"
#include "engine/device/events.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/popups/draw_complete.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/logo.h"
#include "lib/storage/storage_status.h"
#include "lib/system/logger.h"

namespace ruxi::tutorial_draw {

SceneTutorialDraw::SceneTutorialDraw() = default;
SceneTutorialDraw::~SceneTutorialDraw() = default;

void SceneTutorialDraw::onCreate() {
    const Ref<Rect> paper = addFullScreenColorBackground(view(), Colour{});
    repeatFill(*paper, "assets/images/scene/game/grid.png");
    sound_.init();
    sound_.fadeCommonBg();
    drawnAtWarning_.reset();

    TutorialDrawParams params = info<TutorialDrawParams>();
    if (!params.dataDir.empty() && !SavedDrawing{params.dataDir, params.type}.isSafe()) {
        Log.error("no folder of a drawing: " + params.dataDir);
        params.dataDir.clear();
    }
    if (params.character && !params.character->isValid()) params.character.reset();
    page_ = createIn<CustomPage>(view(), *this, sound_, params);
    page_->onFinish.add([this] { go(); });
    page_->onHomeBack.add([this] { back(); });
    if (app().pf.isNeedToRestoreOnResume)
        app().onResumeCustom = [page = page_.get()] { page->onSystemResume(); };
    // As "back" does, so that the gallery has its picture the next time.
    end_ = systemEvents().subscribe([this](SystemEvent event) {
        if (event == SystemEvent::applicationExit && page_->hasChanges()) page_->saveToFile([](bool) {});
    });
    const auto uncover = [this] { timerMgr.setTimeout(100, [] { loading::destroy(); }); };
    if (page_->isReady()) return uncover();
    loading::start();
    page_->onReady.add(uncover);
}

void SceneTutorialDraw::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void SceneTutorialDraw::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    app().onResumeCustom = nullptr;
    end_.reset();
    sound_.destroy();
    if (const Ref<CustomPage> page = std::exchange(page_, nullptr)) page->removeSelf();
}

// A character that the child has put together is kept with the first line of its lesson, and not before.
bool SceneTutorialDraw::isBusy() const {
    return page_ && page_->holdsUnsavedWork() && page_->canvasLayer().hasNoRecord();
}

bool SceneTutorialDraw::holdsUnsavedWork() const {
    if (!page_) return false;
    const DualDraw* const dualDraw = page_->dualDraw();
    return page_->holdsUnsavedWork() || (dualDraw && dualDraw->hasPartner());
}

// The invitation promised that the drawing is kept. A saved one that is unchanged needs no copy.
void SceneTutorialDraw::onConnect(const std::function<void(bool)>& done, const std::string& deviceId) {
    if (!page_ || !page_->isReady()) return done(true);
    const bool hadPartner = page_->dualDraw() && page_->dualDraw()->base().onConnect(deviceId);
    const bool isNew = info<TutorialDrawParams>().dataDir.empty();
    if (page_->hasChanges() || (isNew && !page_->canvasLayer().hasNoRecord()))
        return page_->saveToFile([done](bool isSafe) {
            done(isSafe);
            if (!isSafe) showSaveFailure();
        });
    timerMgr.setTimeout(hadPartner ? 300 : 0, [done] { done(true); });
}

void SceneTutorialDraw::go() {
    const Ref<Image> drawing = page_->captureDraw();
    if (!drawing) return;
    const auto leave = [this] {
        if (page_->dualDraw()) page_->dualDraw()->base().disconnectRemoteDevice();
        loading::start([this] { finish(); });
    };
    const Ref<DrawComplete> popup = createIn<DrawComplete>(
        view(), *this,
        DrawCompleteOptions{
            .drawing = drawing, .realWH = Vec2{drawing->width(), drawing->height()}, .onBack = leave});
    popup->popupMotion->popup();
}

void SceneTutorialDraw::finish() {
    if (!page_) return;
    page_->saveToFile([this](bool isSafe) {
        if (!isSafe) return showSaveFailure([] { loading::destroy(); });
        countBuild();
        gotoPrevScene();
    });
}

// When the drawing can't be saved, the first try only tells so. The second one leaves, unless
// more was drawn in between.
void SceneTutorialDraw::back() {
    loading::start([this] {
        if (!page_) return;
        if (!page_->hasChanges()) return gotoPrevScene();
        page_->saveToFile([this](bool isSafe) {
            const std::size_t drawn = page_->saver().packer()->stream().size();
            if (isSafe || std::exchange(drawnAtWarning_, drawn) == drawn) return gotoPrevScene();
            showSaveFailure([] { loading::destroy(); });
        });
    });
}

void SceneTutorialDraw::gotoPrevScene() {
    sound_.restoreCommonBg();
    int pageNo = info<TutorialDrawParams>().pageNo;
    if (page_->saver().hasMovedToNewest()) {
        // It hangs on the first page now.
        pageNo = 1;
        setVariable("galleryPageNo", 1);
    }
    ruxi::gotoPrevScene(pageNo);
}

}  // namespace ruxi::tutorial_draw
