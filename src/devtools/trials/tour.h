#pragma once

#include "engine/display/canvas_texture.h"
#include "engine/scene/scene.h"

namespace ruxi::devtools {

// A tour of the engine: one screen that shows every kind of display object, to be
// looked at and played with. The field at the bottom can be drawn on.
class Tour : public Scene {
  protected:
    void create() override;
    void show(ScenePhase phase) override;

  private:
    Ref<Group> field(int column, int row, const std::string& title);
    void showShapes();
    void showStrokes();
    void showTexts();
    void showTints();
    void showMask();
    void showClips();
    void showBlending();
    void showMeshes();
    void showEffects();
    void showCanvas();
    void scribble(Vec2 from, Vec2 to);

    Ref<CanvasTexture> canvas_;
};

}  // namespace ruxi::devtools
