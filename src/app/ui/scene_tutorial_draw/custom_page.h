#pragma once

#include <functional>
#include <memory>

#include "app/courses/tutorial_draw_params.h"
#include "app/drawings/drawing_saver.h"
#include "app/tools/worktable.h"
#include "app/ui/scene_tutorial_draw/draw_mode.h"
#include "app/ui/scene_tutorial_draw/dual_draw.h"
#include "lib/ui/step_controller.h"

namespace ruxi::tutorial_draw {

// A sheet with all tools around it, that saves itself. First the child draws, then it
// places stickers; a mode says what it begins with.
class CustomPage : public Group, public ToolPage {
  public:
    // The screen outlives its page.
    CustomPage(MyScene& scene, DrawingSound& sound, const TutorialDrawParams& params);

    Signal<> onFinish, onHomeBack;  // the child is done, or wants to leave

    // A long drawing takes many ticks to open. Until then the page is empty.
    bool isReady() const { return worktable_ != nullptr; }
    Signal<> onReady;

    // Nothing unless the page offers drawing together.
    DualDraw* dualDraw() const { return dualDraw_.get(); }

    // For modes.
    CanvasManager& canvasLayer() const { return *canvasLayer_; }
    Worktable& worktable() const { return *worktable_; }
    DrawingSaver& saver() const { return *saver_; }
    void prepareToDraw();
    void prepareToAttach();
    // Stickers that are there already can be dragged.
    void adoptAttachments() { worktable_->adoptAttachments(); }

    // The drawing with some border.
    Ref<Image> captureDraw() const;
    // Whether the child has changed the drawing since it was opened.
    bool hasChanges() const { return saver_->hasQuickSaved() && !canvasLayer_->hasNoRecord(); }
    // A lesson is kept only once its last line is drawn.
    bool holdsUnsavedWork() const {
        return !mode_->maySave() && (hasOwnCharacter_ || !canvasLayer_->outlineCanvas().isEmpty());
    }
    // Saves the whole drawing with its pictures. Returns whether that worked; if not, the child
    // can go on.
    void saveToFile(std::function<void(bool)> done);

    void onSystemResume();

    Context& context() override { return scene_; }
    DrawingSound& sound() override { return sound_; }
    Group& top() override { return *top_; }
    void hide() override;
    void show(double delay) override;
    void activateColorPannelMask() override { maskTouches_ = 0; }
    void deactivateColorPannelMask() override { maskTouches_.reset(); }
    void quickSave() override;
    bool showNextStep() override;

  protected:
    void build() override;
    void onRemove() override;

  private:
    void makeTools();
    void makeSteps();
    void makeDualSteps();
    void makeColorPanelMask();
    DrawingDocument document() const;

    MyScene& scene_;
    DrawingSound& sound_;
    std::unique_ptr<DrawingSaver> saver_;
    std::unique_ptr<DrawMode> mode_;
    bool isDualDraw_, hasOwnCharacter_;
    std::string inviterId_;
    std::unique_ptr<DualDraw> dualDraw_;
    bool hasToldOfFailure_ = false;

    Ref<CanvasManager> canvasLayer_;
    Ref<Worktable> worktable_;
    Ref<StepController> stepController_;
    Ref<Group> top_;
    std::optional<int> maskTouches_;  // while the mask over the tray is active
};

}  // namespace ruxi::tutorial_draw
