#pragma once

#include "strokes/canvas/multitouch_canvas.h"
#include "strokes/cells/grid.h"
#include "strokes/records/remote_touch.h"

namespace ruxi::two_device {

// A canvas whose strokes are the same on two devices. They travel in whole units from its middle.
class GameCanvas : public MultitouchCanvas {
  public:
    using MultitouchCanvas::MultitouchCanvas;

    // Cuts strokes off at a rectangle of this size around the middle.
    void limitTo(Vec2 size);
    Vec2 sharedPlace(Vec2 place) const;
    std::vector<Vec2> sharedStrokeUnder(const TouchId& finger) const;
    void drawRemote(const RemoteTouch& touch, const BaseBrush& pen);
    // Ends the strokes under way as if the fingers were lifted, and returns those ends.
    std::vector<TouchEvent> liftFingers();
    // Hides the canvas while it goes on painting. An invisible one would paint nothing until the card with
    // the result opens, and then everything at once.
    void conceal() { isConcealed_ = true; }

  private:
    void draw(Painter& painter) override;

    bool isConcealed_ = false;
};

// Can hide all that was drawn so far, and show it again.
class TutorialCanvas : public GameCanvas {
  public:
    using GameCanvas::GameCanvas;

    void fakeClear();
    void removeAllFakeClearObjects();
};

// Knows the cells that its strokes run through.
class GridMultitouchCanvas : public GameCanvas {
  public:
    GridMultitouchCanvas(MultitouchCanvasOptions options, Grid grid)
        : GameCanvas(std::move(options)), grid_(grid) {}

    CellSet getRecordGrids() const;

  private:
    Ref<CanvasStroke> createStroke(const BaseBrush& brush) override;
    void onPoint(CanvasStroke& stroke, Vec2 place, Vec2 local) override;

    Grid grid_;
};

// The share of the course's cells that are painted; 0 for a course without any.
double calcScore(const CellSet& course, const CellSet& painted);

}  // namespace ruxi::two_device
