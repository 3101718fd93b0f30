#include "engine/display/veil.h"

#include "engine/draw/painter.h"

namespace ruxi {

Veil::Veil(const Bounds& screen, const Colour& colour)
    : Rect(screen.centre().x, screen.centre().y, screen.width(), screen.height()) {
    setFillColor(colour);
}

void Veil::draw(Painter& painter) {
    constexpr double reach = 4;  // no window is so much wider than its screen
    const double x = reach * width(), y = reach * height();
    painter.pushFirstClip();
    painter.box(fill, tint, {-x, -y, x, y});
    painter.popClip();
}

}  // namespace ruxi
