#pragma once

#include "app/tools/drawing_sound.h"
#include "lib/scenes/context.h"
#include "lib/ui/ui.h"
#include "strokes/canvas/grid_canvas.h"
#include "strokes/drawing/wheel.h"

namespace ruxi::car {

// A popup in which a child paints a wheel of its own. It waits above the screen until it is shown;
// the page hands its canvas to the paint tools.
class DrawWheelLayer : public Group {
  public:
    DrawWheelLayer(std::string baseFile, DrawingSound& sound)
        : baseFile_(std::move(baseFile)), sound_(sound) {}

    // Confirming emits both and leaves the popup to its owner. The close button slides it out,
    // emits onClose and removes it.
    Signal<> onComplete, onClose;

    GridCanvas& canvas() const { return *canvas_; }
    // It keeps its painting when the popup is gone.
    Ref<WheelCustom> generateWheel(Group& parent) const;
    // Slides in, by default to the middle of the screen. Each runs only after the other has.
    void show(double time = 300, std::optional<Vec2> place = {});
    void hide(Callback<> done);
    void setPosition(Vec2 place);

  protected:
    void build() override;

  private:
    void addButtons(const DisplayObject& paper);
    double hiddenPlace() const;

    std::string baseFile_;
    DrawingSound& sound_;
    Context ctx_;
    Ref<Rect> bkg_;
    Ref<Group> view_;
    Ref<GridCanvas> canvas_;
    bool isShown_ = false, isClosing_ = false;
};

// Lets the crayon be heard while a finger paints on a canvas. The sound must outlive it.
void scratchOn(BaseCanvas& canvas, DrawingSound& sound);

}  // namespace ruxi::car
