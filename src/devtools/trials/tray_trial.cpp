/*
 * Puts a worktable and its canvases on one page and switches them between drawing and attaching.
 * TrayPage is the link: it is handed to both as their page and passes on the scene and the sound
 * that TrayTrial lends it. The sound is started before the page is built and ended when the scene
 * is about to hide.
 */
#include "devtools/trials/tray_trial.h"

#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"
#include "lib/system/screen.h"
#include "lib/ui/widget.h"

namespace ruxi::devtools {

namespace {

class TrayPage : public Group, public ToolPage {
  public:
    // Both are held by reference and belong to the scene, which has to outlive the page.
    TrayPage(Context& scene, DrawingSound& sound) : scene_(scene), sound_(sound) {}

    Context& context() override { return scene_; }
    DrawingSound& sound() override { return sound_; }
    Group& top() override { return *top_; }

  private:
    // The canvases come first because the worktable is given them, and top_ comes last of the
    // three so that it lies in front. top() can be used only from then on. The page starts in
    // drawing mode.
    void build() override {
        const Screen area = screen();
        canvasLayer_ = createIn<CanvasManager>(
            *this, {.width = area.RW, .height = area.RH, .drawingBounds = Worktable::drawingBounds()}, *this);
        canvasLayer_->x = area.CX;
        canvasLayer_->y = area.CY;
        worktable_ = createIn<Worktable>(*this, *this, *canvasLayer_);
        top_ = createIn<Group>(*this);
        canvasLayer_->prepareToColor();
        turnTo(false);
        addButton("next", area.R - 110, true);
        addButton("back", area.L + 110, false);
    }

    void addButton(const std::string& name, double place, bool isAttaching) {
        const Ref<ui::Button> button =
            widget::newEasyButton(*this, scene_,
                                  {.image = "assets/images/buttons/" + name + ".png",
                                   .onRelease = [this, isAttaching] { turnTo(isAttaching); }});
        button->x = place;
        button->y = screen().T + 110;
    }

    // Both parts are switched in one call, so that the tray and the canvases do not end up in
    // different modes.
    void turnTo(bool isAttaching) {
        if (isAttaching) {
            worktable_->prepareToAttach();
            canvasLayer_->prepareToAttach();
        } else {
            worktable_->prepareToDraw();
            canvasLayer_->prepareToDraw();
        }
    }

    Context& scene_;
    DrawingSound& sound_;
    Ref<CanvasManager> canvasLayer_;
    Ref<Worktable> worktable_;
    Ref<Group> top_;
};

}  // namespace

void TrayTrial::onCreate() {
    sound_.init();
    const Ref<Rect> paper = addFullScreenColorBackground(view(), Colour{});
    repeatFill(*paper, "assets/images/scene/game/grid.png");
    createIn<TrayPage>(view(), *this, sound_);
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void TrayTrial::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void TrayTrial::onHide(ScenePhase phase) {
    if (phase == ScenePhase::will) sound_.destroy();
}

}  // namespace ruxi::devtools
