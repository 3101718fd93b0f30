#pragma once

#include "app/car/painting/spine_canvas.h"
#include "levels/runtime/triggers.h"
#include "strokes/canvas/grid_canvas.h"

namespace ruxi::car {

// An area with a figure in its middle. It has no surface of its own: each dab goes to a paintable part of
// the figure, and marks a cell of a grid over the area.
class SpineCanvasLayer : public GridCanvas {
  public:
    SpineCanvasLayer(std::string figure, Vec2 area);

    SpineCanvas& figure() const { return *figure_; }
    bool isAllPainted() const;
    // The rim of the cells painted on the figure, then a box for each part that can't be painted. Empty once
    // cells have been handed out.
    std::vector<levels::PaintedShape> getFinalPhysicShapes();

  private:
    void build() override;
    void onDraw(const StampBatch& batch) override;

    std::string figureName_;
    Vec2 area_;
    Ref<SpineCanvas> figure_;
    Ref<PaintablePart> currentCanvas_;  // gets the dabs that lie on no part too
    bool canCreatePhysics_ = true;
};

}  // namespace ruxi::car
