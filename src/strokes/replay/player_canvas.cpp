#include "strokes/replay/player_canvas.h"

#include "lib/system/screen.h"

namespace ruxi {

void PlayerCanvas::clear() {
    steps_.clear();
    records_.clear();
    MultitouchCanvas::clear();
}

Vec2 PlayerCanvas::toCanvas(Vec2 place) const {
    return {place.x - screen().CX, place.y - screen().CY};
}

}  // namespace ruxi
