/*
 * Maps recorded places and touches to the canvas's own coordinates, whose origin is its centre.
 * setRecordDrawInfo chooses the magnification that toCanvas applies.
 */
#include "strokes/replay/player_canvas.h"

#include "lib/system/screen.h"

namespace ruxi {

void PlayerCanvas::clear() {
    steps_.clear();
    records_.clear();
    MultitouchCanvas::clear();
}

void PlayerCanvas::takeFingers(const BaseBrush& fingerBrush) {
    brush() = fingerBrush;
    const auto asRecorded = [this](TouchEvent event) {
        const Vec2 local = view()->contentToLocal({event.x, event.y});
        // The screen's centre is added because toCanvas subtracts it when no other centre is set.
        event.x = screen().CX + local.x;
        event.y = screen().CY + local.y;
        return touch(event);
    };
    addTouchListener(asRecorded, {.owner = this});
}

void PlayerCanvas::setRecordDrawInfo(double scale, std::optional<Vec2> centre) {
    drawScale_ = scale;
    if (scale == 1)
        drawCentre_.reset();
    else if (centre)
        drawCentre_ = centre;
}

Vec2 PlayerCanvas::toCanvas(Vec2 place) const {
    // At scale 2 about (100, 50), the place (110, 50) lands on (20, 0).
    return (place - drawCentre_.value_or(Vec2{screen().CX, screen().CY})) * drawScale_;
}

}  // namespace ruxi
