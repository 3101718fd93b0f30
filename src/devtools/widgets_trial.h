#pragma once

#include "engine/display/text.h"
#include "lib/layout/layout_node.h"
#include "lib/scenes/my_scene.h"

namespace ruxi {

// A drawing screen without drawing: a layout, buttons, popups, the gate for
// grown-ups and the buttons that lead from step to step.
class WidgetsTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;

  private:
    void makeCells();
    void openDrawing(DisplayObject& cell);
    void openGate(DisplayObject& cell);
    void say(const std::string& text) { said_->setText(text); }

    Ref<LayoutNode> tray_;
    Ref<Text> said_;
};

}  // namespace ruxi
