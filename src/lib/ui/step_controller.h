#pragma once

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
};

// The buttons over a drawing page that lead from step to step, to its end, and out
// of it. Steps count from 1. While it changes step the buttons slide out and in, and
// nothing can be touched.
class StepController : public Group {
  public:
    using Options = StepControllerOptions;
    StepController(MyScene& scene, StepControllerOptions options);

    int getCurrentStep() const { return control_.getStep(); }
    // At once, without a motion. A step that there is not becomes the nearest one.
    void setCurrentStep(int step);
    void next() { setCurrentStep(getCurrentStep() + 1); }

    // The page allows to go on, or no longer does.
    void setCanGoToNextStep(bool canGo);

    // All buttons slide out and back in, as the tools of the page do.
    void hide();
    void show(double delay = 0);
    // Sends the back button behind its tab.
    void hideBack() { backTrigger_->hide(); }

  protected:
    void build() override;
    void onRemove() override;

  private:
    // A button, or the tab, that slides out and back in.
    struct Sliding {
        Ref<DisplayObject> object;
        Vec2 initPos;
        Vec2 way;  // out, in parts of its size
        ObjectTrans trans;
    };
    Ref<ui::Button> addCornerButton(ui::ButtonOptions options, bool isRight);
    void addBackButton();
    void addSliding(const Ref<DisplayObject>& object, Vec2 way);
    void changeStep(int step);
    void onStep();
    const PageStep& step() const { return options_.steps[getCurrentStep() - 1]; }

    MyScene& scene_;
    StepControllerOptions options_;
    StepControl control_;
    Context ctx_;  // ends with the buttons, whoever removes them
    Ref<ui::Button> go_, backstep_, nextstep_;
    Ref<LeftTopHiddenTrigger> backTrigger_;
    Ref<Rect> leftTopDetector_;
    std::vector<Sliding> sliding_;
    std::shared_ptr<void> blocker_;
};

}  // namespace ruxi
