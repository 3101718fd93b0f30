/*
 * Runs the recording page from its opening to the save. onCreate() builds the page for the
 * character passed in, and the page's callbacks lead to go(), which asks about saving, or straight
 * back to the list. Since question and loading overlay take time, save() runs only if the same
 * page is still there.
 */
#include "devtools/recorder/scene_new.h"

#include "app/car/painting/draw_wheel_layer.h"
#include "app/drawings/build_record.h"
#include "devtools/recorder/custom_page.h"
#include "engine/dialogs/alert.h"
#include "lib/graphics/display.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"

namespace ruxi::recorder {

// The header merely declares CustomPage, so these are defined here, where the type held by page_
// is complete.
SceneNew::SceneNew() = default;
SceneNew::~SceneNew() = default;

void SceneNew::onCreate() {
    RecorderParams character = info<RecorderParams>();
    // Opened without a character, the screen takes the first one of the first role.
    if (character.typeName.empty()) character = charactersOf("").front();
    list_ = scene_info::select({character.pageNo, character.typeName});
    addFullScreenColorBackground(view(), Colour::fromHex("#e4e4e4"));
    sound_.init();
    sndMgr.fadeCommonBg();
    page_ = createIn<CustomPage>(
        view(), {character, [this] { go(); }, [this] { gotoSceneBehindLoading(list_); }}, *this);
    for (const Layer layer : layers) car::scratchOn(page_->canvasLayer().getTargetCanvas(layer), sound_);
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void SceneNew::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    // This also tells a pending question from go() that its page is gone.
    page_ = nullptr;
    sound_.destroy();
}

void SceneNew::go() {
    const auto saveIfShown = [self = Ref(this), page = page_] {
        if (self->page_ == page)
            self->save();
        else
            loading::destroy();
    };
    showAlert({.title = "Ruxi drawing record",
               .message = "Do You Want To Save?",
               .buttons = {"Yes", "No"},
               .onAnswer =
                   [saveIfShown](std::optional<int> button) {
                       // Button 0 is "Yes". "No" and a dialog closed without an answer both save
                       // nothing.
                       if (button == 0) loading::start(saveIfShown);
                   },
               .greenButton = 0});
}

// On failure the page stays open with its recording. On success the overlay from go() is already
// up, so the plain gotoScene() is enough.
void SceneNew::save() {
    if (!page_->saveToFile()) {
        loading::destroy();
        showAlert({.title = "!!", .message = "Not enough storage.", .buttons = {"Ok"}});
        return;
    }
    countBuild();
    gotoScene(list_);
}

}  // namespace ruxi::recorder
