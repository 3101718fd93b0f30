#pragma once

#include <memory>
#include <optional>

#include "strokes/canvas/base_canvas.h"
#include "strokes/cells/grid.h"
#include "strokes/cells/painted_cells.h"
#include "strokes/line/round_line.h"
#include "strokes/shapes/poly.h"

namespace ruxi {

// The shape of a painting, as documents keep it.
struct ShapeInfo {
    GridInfo info;
    std::vector<GridCell> grids;  // the rim
};

// A paint surface without undo, on which all fingers draw one line. Given cells, it marks the one
// under the centre of every dab, and the eraser clears them again.
class GridCanvas : public BaseCanvas {
  public:
    explicit GridCanvas(CanvasOptions options);

    bool isLegacy = false;  // the next strokes are plain discs along a RoundLine
    // In the canvas's own units. Canvases may share them.
    std::shared_ptr<PaintedCells> cells;
    // Cells outside it are no part of the shape. Without one, the canvas's own edge counts.
    std::optional<Poly> polygon;

    // Throws when there are no cells.
    ShapeInfo toData() const;
    // The same rim, to make a physics body of. It is handed out once: after that the list is empty.
    std::vector<GridCell> getFinalPhysicShapes();
    // Marks these cells as painted, or all. Those outside the grid are skipped.
    void initOutline(std::span<const CellIndex> painted);
    void initOutline() { cells->markAll(); }

  protected:
    void onDraw(const StampBatch& batch) override;
    void pressFinger(Finger& finger, const BaseBrush& brush) override;
    void moveFinger(Finger& finger, Vec2 place) override;

  private:
    std::optional<RoundLine> roundLine_;  // of the present stroke, if it is made of discs
    bool canCreatePhysics_ = true;
};

// The mask in a resource picture, at its recorded size.
Mask loadMask(const std::string& path);

}  // namespace ruxi
