#pragma once

#include "engine/display/text.h"
#include "lib/layout/layout_node.h"
#include "lib/scenes/my_scene.h"
#include "lib/ui/step_controller.h"

namespace ruxi::devtools {

// A drawing screen without drawing: a layout, buttons, popups, the gate for
// grown-ups and the buttons that lead from step to step.
class WidgetsTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;

  private:
    void makeCells();
    void addCell(const std::string& name, double x, Callback<Vec2> open);
    void makeSteps();
    void openDrawing(Vec2 place);
    void save();
    void openGate(Vec2 place);
    void say(const std::string& text) { said_->setText(text); }

    Ref<LayoutNode> tray_;
    Ref<Text> said_;
    Ref<StepController> steps_;
};

}  // namespace ruxi::devtools
