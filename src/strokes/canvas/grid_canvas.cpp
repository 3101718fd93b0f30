/*
 * Paints strokes and marks the cells under their dabs, whose rim can then be read as a shape. Dabs
 * reach onDraw() by two ways: from ordinary brush strokes, which BaseCanvas handles, or from plain
 * discs that moveFinger() lays along a RoundLine. pressFinger() picks the way when a lone finger
 * comes down, and fingers that join it keep to that choice.
 */
#include "strokes/canvas/grid_canvas.h"

#include "engine/display/image.h"
#include "lib/system/screen.h"

namespace ruxi {

GridCanvas::GridCanvas(CanvasOptions options) : BaseCanvas(std::move(options)) {
    texture()->endUndo();
}

ShapeInfo GridCanvas::toData() const {
    if (!cells) throw ProgramError("a canvas without cells has no shape");
    const Bounds edge = *view()->localBounds();
    // Cell centres are in the canvas's units, as is the edge, but the polygon is in content
    // coordinates, so a centre is converted for the polygon alone.
    const auto counts = [&](Vec2 centre) {
        return polygon ? polygon->contains(view()->localToContent(centre)) : edge.contains(centre);
    };
    return {cells->grid().gridInfo(), cells->rim(screen().RW, counts)};
}

std::vector<GridCell> GridCanvas::getFinalPhysicShapes() {
    if (!canCreatePhysics_) return {};
    std::vector<GridCell> rim = toData().grids;
    // An empty rim does not use up the one handing out, so a call before anything is painted does
    // no harm.
    canCreatePhysics_ = rim.empty();
    return rim;
}

void GridCanvas::initOutline(std::span<const CellIndex> painted) {
    for (const auto [row, column] : painted)
        if (const auto cell = cells->grid().gridInIdx(row, column)) cells->mark(cell->centre);
}

void GridCanvas::onDraw(const StampBatch& batch) {
    if (!cells) return;
    const bool isErasing = batch.blendMode == BlendMode::erase;
    for (const Stamp& stamp : batch.stamps) {
        if (isErasing)
            cells->erase({stamp.x, stamp.y}, brush().getSize());
        else
            cells->mark({stamp.x, stamp.y});
    }
}

void GridCanvas::pressFinger(Finger& finger, const BaseBrush& brush) {
    if (getFingerCount() == 1) roundLine_ = isLegacy ? std::optional(RoundLine()) : std::nullopt;
    rules_ = {.leavesDot = !roundLine_, .leavesDotOnCancel = false};  // a disc lies there from the start
    if (!roundLine_) return BaseCanvas::pressFinger(finger, brush);
    BaseBrush discs = discBrush(brush.getSize(), brush.color(), brush.mode());
    discs.setSpacingScale(brush.spacingScale());
    BaseCanvas::pressFinger(finger, discs);
    // The line starts anew at each finger that comes down, so no discs are laid across the gap
    // from the last finger's place.
    roundLine_ = RoundLine(toCanvas(finger.place));
    if (!finger.isAdopted) drawMeshElement(*finger.stroke, finger.place);
}

void GridCanvas::moveFinger(Finger& finger, Vec2 place) {
    if (!roundLine_) return BaseCanvas::moveFinger(finger, place);
    finger.place = place;
    const BaseBrush& discs = finger.stroke->line->brush();
    const std::vector<Vec2> places =
        roundLine_->moveTo(toCanvas(place), discs.getSize() * discs.spacingScale());
    if (!places.empty()) paint(*finger.stroke, stampsAlong(discs, places, random()));
}

Mask loadMask(const std::string& path) {
    const PictureSize size = recordedSize(path).value_or(PictureSize{});
    return {loadTexture(path), size.width, size.height};
}

}  // namespace ruxi
