/*
 * Paints the touches of another device on a canvas that has the size of its drawing area, within
 * limits on the area and on the fingers held at once.
 */
#include "app/ui/scene_monitor/mirror_canvas.h"

#include "app/connect/game_pen.h"
#include "engine/device/viewport.h"

namespace ruxi::monitor {

namespace {

constexpr double largestArea = Viewport::widestVisible * 2048;  // no screen has more
constexpr int mostFingers = 128;

}  // namespace

// Besides the limit on each side, the height is cut so that width times height stays within
// largestArea: twice the width leaves half the height.
MirrorCanvas::MirrorCanvas(Vec2 size, Vec2 origin, double scale, int layer)
    : MultitouchCanvas({.width = std::min(size.x, largestCanvas),
                        .height = std::min({size.y, largestCanvas, largestArea / size.x}),
                        .layerIndex = layer}),
      origin_(origin),
      scale_(scale) {}

// The sender cuts its strokes at the same edges.
void MirrorCanvas::build() {
    MultitouchCanvas::build();
    const double x = texture()->width() / 2.0, y = texture()->height() / 2.0;
    setDrawingRegion(SimplePolygon::make({{-x, -y}, {x, -y}, {x, y}, {-x, y}}));
}

void MirrorCanvas::mirror(const RemoteTouch& touch) {
    const bool begins = touch.phase == TouchPhase::began;
    // Only a new finger is turned away. Moves and ends must still get through, or strokes already
    // begun could not be finished.
    if (begins && getFingerCount() >= mostFingers) return;
    // The brush matters only when a stroke begins, so later phases pass a plain one.
    const BaseBrush brush = !begins       ? BaseBrush()
                            : touch.brush ? BaseBrush(*touch.brush)
                                          : connect::gamePen();
    touchRemote(
        {.phase = touch.phase, .id = touch.id, .x = touch.place.x, .y = touch.place.y, .isFake = true},
        brush);
}

}  // namespace ruxi::monitor
