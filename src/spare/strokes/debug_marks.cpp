/*
 * Makes a red arrow or dot as a display object at each call and paints it onto the canvas.
 */
#include "spare/strokes/debug_marks.h"

#include <cmath>

#include "engine/display/image.h"
#include "lib/graphics/display.h"

namespace ruxi::spare {

void drawArrow(BaseCanvas& canvas, Vec2 from, Vec2 to) {
    const Ref<Image> arrow = create<Image>("assets/test/arrow.png");
    arrow->setFillColor(1, 0, 0);
    // Without any movement atan2(0, 0) gives 0, and the arrow stays unturned.
    arrow->rotation = degrees(std::atan2(to.y - from.y, to.x - from.x));
    canvas.paint(arrow, to);
}

void drawDebugDot(BaseCanvas& canvas, Vec2 place) {
    constexpr double radius = 8;
    const Ref<Rect> dot = newCircle(stage(), 0, 0, radius);
    dot->setFillColor(1, 0, 0);
    canvas.paint(dot, place);
}

}  // namespace ruxi::spare
