/*
 * Holds the canvases that two devices draw on in step. Places leave a canvas as whole numbers in
 * its own coordinates, and drawRemote() turns such places back into content coordinates before it
 * feeds them in as touches. The tutorial's canvas can look empty without losing its strokes. The
 * grid canvas notes the cell under each point as it is drawn; getRecordGrids() gathers these
 * cells, and calcScore() compares them with those of the character.
 */
#include "app/ui/two_device/game_canvas.h"

#include <algorithm>

#include "lib/system/screen.h"

namespace ruxi::two_device {

namespace {

struct GridStroke : CanvasStroke {
    using CanvasStroke::CanvasStroke;
    // Filled by onPoint() in step with the points of the base class.
    std::vector<CellIndex> grids;  // one for each point
};

Vec2 rounded(Vec2 point) {
    return {roundHalfUp(point.x), roundHalfUp(point.y)};
}

}  // namespace

// The edges lie between whole numbers, so that rounding takes no point across them.
void GameCanvas::limitTo(Vec2 size) {
    // A width of 100 gives 50 - 0.5 = 49.5, so 49 is the last whole number inside, and 49.4 still
    // rounds to it.
    const double right = std::floor(size.x / 2) - 0.5, bottom = std::floor(size.y / 2) - 0.5;
    setDrawingRegion(
        SimplePolygon::make({{-right, -bottom}, {right, -bottom}, {right, bottom}, {-right, bottom}}));
}

Vec2 GameCanvas::sharedPlace(Vec2 place) const {
    return rounded(toCanvas(place));
}

std::vector<Vec2> GameCanvas::sharedStrokeUnder(const TouchId& finger) const {
    std::vector<Vec2> places = strokeUnder(finger);
    for (Vec2& place : places) place = sharedPlace(place);
    return places;
}

void GameCanvas::drawRemote(const RemoteTouch& touch, const BaseBrush& pen) {
    // The partner sends canvas coordinates, while touches are expected in content coordinates.
    const Vec2 place = view()->localToContent(touch.place);
    touchRemote({.phase = touch.phase, .id = touch.id, .x = place.x, .y = place.y, .isFake = true}, pen);
}

std::vector<TouchEvent> GameCanvas::liftFingers() {
    std::vector<TouchEvent> ends;
    for (const TouchId& id : fingerIds()) {
        // Read before the release, since the finger is needed for its last place. The returned
        // events let the caller report the same ends.
        const Vec2 place = finger(id)->place;
        releaseFinger(id, place, true);
        ends.push_back({.phase = TouchPhase::ended, .id = id, .x = place.x, .y = place.y});
    }
    return ends;
}

void GameCanvas::draw(Painter& painter) {
    if (isConcealed_)
        texture()->glName();
    else
        MultitouchCanvas::draw(painter);
}

void TutorialCanvas::fakeClear() {
    // The erasing rectangle becomes one more entry on top of the dabs. They stay in the texture
    // underneath, so taking the rectangle out and redrawing brings them back.
    const Ref<Rect> wipe(new Rect(0, 0, texture()->width(), texture()->height()));
    wipe->fill.blendMode = BlendMode::erase;
    texture()->draw(wipe);
    texture()->invalidate();
}

// All else in the texture is dabs.
void TutorialCanvas::removeAllFakeClearObjects() {
    texture()->removeIf(
        [](const CanvasTexture::Entry& entry) { return std::holds_alternative<Ref<DisplayObject>>(entry); });
    texture()->redraw();
}

Ref<CanvasStroke> GridMultitouchCanvas::createStroke(const BaseBrush& brush) {
    // Every stroke of this canvas is made here, which is what the casts to GridStroke below rely
    // on.
    return new GridStroke(brush);
}

// Rounded as the partner gets it: both devices come to the same score.
void GridMultitouchCanvas::onPoint(CanvasStroke& stroke, Vec2 place, Vec2 local) {
    GameCanvas::onPoint(stroke, place, local);
    // Local places count from the middle of the canvas, but the grid is centred on the middle of
    // the screen. With that at 500, a local 12.4 is rounded to 12 and looked up at 512.
    static_cast<GridStroke&>(stroke).grids.push_back(
        grid_.getIndexInPostion(rounded(local) + Vec2{screen().CX, screen().CY}));
}

// Joins the cells of the records and of the current steps. A cell crossed several times counts
// once.
CellSet GridMultitouchCanvas::getRecordGrids() const {
    CellSet cells;
    const auto add = [&cells](const StrokeRecord& strokes) {
        for (const Ref<CanvasStroke>& stroke : strokes) {
            const std::vector<CellIndex>& grids = static_cast<const GridStroke&>(*stroke).grids;
            cells.insert(grids.begin(), grids.end());
        }
    };
    for (const auto& record : records_) add(*record);
    add(steps_);
    return cells;
}

double calcScore(const CellSet& course, const CellSet& painted) {
    // Avoids a division by zero. Painted cells outside the character do not lower the score: 3 of
    // 4 matched gives 0.75, whatever else was drawn.
    if (course.empty()) return 0;
    const auto matched =
        std::ranges::count_if(course, [&](CellIndex cell) { return painted.contains(cell); });
    return static_cast<double>(matched) / static_cast<double>(course.size());
}

}  // namespace ruxi::two_device
