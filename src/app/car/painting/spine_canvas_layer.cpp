/*
 * Sends each dab of a brush to a part of a figure, and turns what was painted into shapes for the
 * physics. build makes the cell grid, the figure and the first current canvas, which the other
 * methods rely on. onDraw lets the base class handle the batch, then shares its dabs out among the
 * parts and marks those it hits as dirty. getFinalPhysicShapes later compares the cells with the
 * outlines of the parts.
 */
#include "app/car/painting/spine_canvas_layer.h"

#include "lib/graphics/display.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

constexpr double spineCellSize = 64;
constexpr double figureShare = 0.8;  // of the area; the rest is room for laying its parts out
constexpr double boxShare = 0.45;

}  // namespace

SpineCanvasLayer::SpineCanvasLayer(std::string figure, Vec2 area)
    : GridCanvas({.width = 1, .height = 1}), figureName_(std::move(figure)), area_(area) {}

void SpineCanvasLayer::build() {
    GridCanvas::build();
    view()->isVisible = false;
    // Unseen, but it takes touches over the whole area, also beside the figure, and its bounds
    // give the cell grid its extent.
    const Ref<Rect> area = createIn<Rect>(*this, 0.0, 0.0, area_.x, area_.y);
    area->isVisible = false;
    area->isHitTestable = true;
    cells = std::make_shared<PaintedCells>(GridInfo{*area->localBounds(), spineCellSize, spineCellSize});

    figure_ = createIn<SpineCanvas>(*this, figureName_);
    figure_->centreContents();
    zoomObject(*figure_, area_ * figureShare, ZoomMode::clamp);
    // The rearmost part is the first target, so that a stroke begun beside the figure has a
    // canvas.
    if (const auto parts = figure_->paintableParts(); !parts.empty()) currentCanvas_ = parts.front();
}

void SpineCanvasLayer::onDraw(const StampBatch& batch) {
    GridCanvas::onDraw(batch);
    const std::vector<Ref<PaintablePart>> parts = figure_->paintableParts();
    // Neighbouring dabs for one part are painted in one call. For dabs on A, A and B, two go to A
    // when B is met, and one goes to B at the end.
    StampBatch run{batch.sheet, batch.effect, batch.blendMode};
    const auto paintRun = [&] {
        if (currentCanvas_ && !run.stamps.empty()) currentCanvas_->paint(run, *this);
        run.stamps.clear();
    };
    for (const Stamp& dab : batch.stamps) {
        const Vec2 place = localToContent({dab.x, dab.y});
        // This tests bounds, not outlines, and the list runs back to front: where bounds overlap,
        // the rearmost part gets the dab.
        const auto under = std::ranges::find_if(
            parts, [place](const Ref<PaintablePart>& part) { return part->contentBounds().contains(place); });
        if (under != parts.end()) {
            // The waiting run belongs to the old part, so it must be painted before currentCanvas_
            // changes.
            if (*under != currentCanvas_) paintRun();
            currentCanvas_ = *under;
            currentCanvas_->isDirty = true;
        }
        run.stamps.push_back(dab);
    }
    paintRun();
}

// True as well for a figure that has no paintable parts.
bool SpineCanvasLayer::isAllPainted() const {
    return std::ranges::all_of(figure_->paintableParts(),
                               [](const Ref<PaintablePart>& part) { return part->isDirty; });
}

std::vector<levels::PaintedShape> SpineCanvasLayer::getFinalPhysicShapes() {
    if (!canCreatePhysics_) return {};
    std::vector<Poly> outlines;
    for (const Ref<PaintablePart>& part : figure_->paintableParts()) outlines.push_back(part->polygon());
    const auto isOnFigure = [&](Vec2 centre) {
        const Vec2 place = localToContent(centre);
        return std::ranges::any_of(outlines,
                                   [place](const Poly& outline) { return outline.contains(place); });
    };

    std::vector<levels::PaintedShape> shapes;
    for (const GridCell& cell : cells->rim(screen().RW, isOnFigure))
        shapes.push_back({cell.centre, spineCellSize / 2, spineCellSize / 2, cell.id, cell.row, cell.column});
    // Judged before the boxes are added: a call that finds no painted rim leaves the flag set, so
    // a later call can still hand out cells.
    canCreatePhysics_ = shapes.empty();
    for (const Ref<DisplayObject>& part : figure_->getSpineGroup()->children())
        if (!part.as<PaintablePart>())
            shapes.push_back({contentToLocal(part->localToContent({})), part->contentWidth() * boxShare,
                              part->contentHeight() * boxShare});
    return shapes;
}

}  // namespace ruxi::car
