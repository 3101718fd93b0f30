#pragma once

#include "lib/scenes/my_scene.h"
#include "strokes/drawing/canvas_manager.h"
#include "strokes/replay/record_player.h"

namespace ruxi::devtools {

// A page to draw on with all that strokes can do, for looking at them closely.
// "replay" draws the stream of the page again, beside what is on it; "pen"
// demonstrates the outline.
class StrokesTrial : public MyScene, private DrawingPage {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;

  private:
    void addControls();
    void use(int layer, const BrushLook& brush);
    void nextColour();
    void replay();
    void demonstrate();

    Ref<DrawDataPacker> packer_;
    Ref<CanvasManager> drawing_;
    Ref<Group> replay_;
    std::size_t colour_ = 0;
};

}  // namespace ruxi::devtools
