#include "levels/water/pool_view.h"

#include "engine/device/viewport.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

constexpr double foamDepth = 20;
// The camera may move after the update.
constexpr double lookAhead = 48;
// A snapshot's sides are multiples of this, so that waves and scrolling seldom need a new one.
constexpr double sizeStep = 128;

// Whether a side of a snapshot is long enough, and not wasteful.
bool suits(double side, double needed) {
    return side >= std::min(needed, largestCanvas) && side <= needed + 3 * sizeStep;
}

double sideFor(double needed) {
    return std::min((std::ceil(needed / sizeStep) + 1) * sizeStep, largestCanvas);
}

}  // namespace

void PoolView::build() {
    shelf_ = new Group;
    shelf_->insert(liquid_);
}

void PoolView::update() {
    const std::optional<Bounds> drops = liquid_->localBounds();
    const Transform toLocal = contentTransform().inverse();
    const Bounds window = viewport().visibleArea(), seen = toLocal.apply(inset(window, -lookAhead));
    liquid_->isPaused = drops && !drops->meets(toLocal.apply(inset(window, -screen().RW)));
    if (!drops || !drops->meets(seen)) return dropSnapshot();

    // With free room above, where the effect looks for the surface.
    cover({std::max(drops->xMin, seen.xMin), std::max(drops->yMin - foamDepth, seen.yMin),
           std::min(drops->xMax, seen.xMax), std::min(drops->yMax, seen.yMax)});
    if (std::exchange(drawnVersion_, liquid_->version()) != liquid_->version()) snapshot_->invalidate();
}

void PoolView::cover(const Bounds& area) {
    const bool isSuited =
        snapshot_ && suits(covered_.width(), area.width()) && suits(covered_.height(), area.height());
    if (isSuited && covered_.united(area) == covered_) return;
    if (!isSuited) {
        dropSnapshot();
        snapshot_ = createIn<Snapshot>(*this, 0, 0, sideFor(area.width()), sideFor(area.height()));
        snapshot_->canvasMode = Snapshot::CanvasMode::discard;
        snapshot_->fill.effect = "liquid";
        snapshot_->fill.effect.set("foam", foamDepth / snapshot_->height());
        snapshot_->group().insert(liquid_);
    }
    // On whole pixels of the snapshot, or resting water would shimmer when it is moved.
    const double scale = viewport().scale;
    snapshot_->x = std::round(area.centre().x * scale) / scale;
    snapshot_->y = std::round(area.centre().y * scale) / scale;
    snapshot_->group().x = -snapshot_->x;
    snapshot_->group().y = -snapshot_->y;
    covered_ = *snapshot_->boundsThrough(snapshot_->transform());
    drawnVersion_ = -1;
}

void PoolView::dropSnapshot() {
    if (!snapshot_) return;
    shelf_->insert(liquid_);
    std::exchange(snapshot_, {})->removeSelf();
}

void PoolView::onRemove() {
    liquid_->removeSelf();
    snapshot_ = nullptr;
}

}  // namespace ruxi::levels
