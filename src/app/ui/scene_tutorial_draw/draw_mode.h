#pragma once

#include <functional>
#include <memory>

#include "lib/scenes/scene_info.h"
#include "strokes/drawing/canvas_manager.h"

namespace ruxi::tutorial_draw {

class CustomPage;

// What a drawing page begins with, and how it leads the child from there.
class DrawMode {
  public:
    virtual ~DrawMode() = default;
    // Makes the page's canvases, with all that is on them at first.
    virtual Ref<CanvasManager> createCanvasLayer(CustomPage& page) = 0;
    // Loads what takes more than a tick. The page has no tools until `done` is called.
    virtual void load(CustomPage&, std::function<void()> done) { done(); }
    // Called when the page has its tools.
    virtual void start(CustomPage& page) = 0;

    // Hide what the mode has put on the page while a stroke is drawn, and show it again after so many ms.
    virtual void hide() {}
    virtual void show(double /*delay*/) {}
    // While this is false, nothing of the drawing is saved.
    virtual bool maySave() const { return true; }
    virtual void onSystemResume() {}
};

// For modes: canvases in the middle of the page, not drawable yet.
Ref<CanvasManager> newCanvasLayer(CustomPage& page, CanvasManagerOptions options);
// The drawing of a course is made smaller for colouring; a canvas of this size still
// reaches to the edges then.
Vec2 courseCanvasSize();

// An empty sheet, a saved drawing, a course: whatever the parameters ask for.
std::unique_ptr<DrawMode> createDrawMode(const TutorialDrawParams& params);

}  // namespace ruxi::tutorial_draw
