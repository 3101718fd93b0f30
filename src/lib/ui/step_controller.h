#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "lib/scenes/my_scene.h"
#include "lib/system/object_trans.h"
#include "lib/ui/step_control.h"
#include "lib/ui/ui.h"
#include "lib/ui/widget_helper.h"

namespace ruxi {

// A step of a drawing page, and which of the buttons it has.
struct PageStep {
    Callback<> prepare;  // the page gets ready for it
    // The button that leads on comes when the page allows it; else it is always there.
    bool waitsForPage = true;
    bool canGoBack = true;  // to the step before, if there is one
    bool canLeave = true;   // by the back button, which waits behind its drop tab
};

struct StepControllerOptions {
    std::vector<PageStep> steps;
    Callback<> onFinish;    // in the last step
    Callback<> onHomeBack;  // out of the page
    // Pictures.
    std::string finish = "assets/images/buttons/finish.png", back = "assets/images/buttons/back.png",
                backstep = "assets/images/buttons/back.png", nextstep = "assets/images/buttons/next.png";
    std::string confirm;    // with this picture the finish button shows it first, and waits for a second tap
    double backScale = 1;   // of the back button's picture
    bool breathes = false;  // the buttons that lead on swell and shrink
};

// The buttons over a drawing page that lead from step to step, to its end, and out
// of it. Steps count from 1. While it changes step the buttons slide out and in, and
// nothing can be touched.
//
// Most pages need only the options. A subclass adds buttons of its own in onInit(),
// moves the usual ones in placeButtons(), and overrides the other hooks.
class StepController : public Group {
  public:
    using Options = StepControllerOptions;
    StepController(MyScene& scene, StepControllerOptions options);

    int getCurrentStep() const { return step_; }  // the one entered last
    // Enters a step at once, without a motion; one that is out of range becomes the nearest. Without `apply`
    // it enters nothing, and only the next move starts from there.
    void setCurrentStep(int step, bool apply = true);
    // One step on, without a motion.
    void next();
    bool checkStatus(StepMove move) const { return control_.status() == move; }

    // The page allows to go on, or no longer does.
    virtual void setCanGoToNextStep(bool canGo);
    bool checkNextStep() const { return nextstep_->isVisible; }
    // Only stores a function, which a subclass may ask as `extraCheckFunc`.
    void setExtraCheck(std::function<bool()> check) { extraCheckFunc = std::move(check); }

    // Keeps all fingers off the screen, or lets them through again.
    void stopTouch(bool isStopped);
    // Hides the buttons, and 400 ms later shows them and calls `done`.
    void swapShow(Callback<> done = {});
    // All buttons slide out and back in, as the tools of the page do.
    void hide();
    void show(double delay = 0);
    // Sends the back button behind its tab.
    void hideBack() { backTrigger_->hide(); }

    ui::Button& getBackstepButton() const { return *backstep_; }

  protected:
    // Puts the four buttons where they rest: into the upper corners.
    virtual void placeButtons();
    // The buttons stand; the first step has not been entered.
    virtual void onInit();
    // The step has changed, and the buttons are about to slide out.
    virtual void onStepImmediately() {}
    // The step is entered: shows its buttons and prepares the page.
    virtual void onStep();
    virtual void onFinish() { options_.onFinish(); }
    // Before the way out of the page. A page whose screen holds unsaved work asks first.
    virtual void askToLeave(const Callback<>& onLeave) { scene_.askToLeave(onLeave); }

    void build() override;
    void onRemove() override;

    MyScene& scene() const { return scene_; }
    // For a subclass's own buttons and motions: they end with the controller.
    Context& context() { return ctx_; }
    const StepControl& control() const { return control_; }
    Group& finishButton() const { return *go_; }
    ui::Button& nextstepButton() const { return *nextstep_; }
    Group& backPanel() const { return *backPanel_; }  // holds the back button
    LeftTopHiddenTrigger& backTrigger() const { return *backTrigger_; }

    std::function<bool()> extraCheckFunc;

  private:
    // A button, or the tab, that slides out and back in.
    struct Sliding {
        Ref<DisplayObject> object;
        Vec2 initPos;
        Vec2 direction;  // out, in parts of its size
        ObjectTrans trans;
    };
    void addButtons();
    void addSliding(const Ref<DisplayObject>& object, Vec2 direction);
    void move(StepMove direction);
    void changeStep(StepMove direction);
    const PageStep& step() const { return options_.steps[getCurrentStep() - 1]; }

    MyScene& scene_;
    StepControllerOptions options_;
    StepControl control_;
    int step_ = 1;
    Context ctx_;                  // ends with the buttons, whoever removes them
    TransitionManager breathing_;  // apart, since sliding cancels a button's other transitions
    Ref<Group> go_;
    Ref<ui::Button> backstep_, nextstep_;
    Ref<Group> backPanel_;
    Ref<LeftTopHiddenTrigger> backTrigger_;
    std::vector<Sliding> sliding_;
    std::shared_ptr<void> blocker_;
};

}  // namespace ruxi
