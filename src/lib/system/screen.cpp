/*
 * Turns a viewport into the numbers for layouts, taking the safe insets off the visible area and
 * deriving the far edges from the near ones.
 */
#include "lib/system/screen.h"

#include <algorithm>

#include "engine/device/viewport.h"

namespace ruxi {

Screen screen() {
    return screenFor(viewport());
}

Screen screenFor(const Viewport& view) {
    // The same margin above and below keeps layouts in the middle.
    const double inset = std::max(view.safeTop, view.safeBottom);
    Screen screen{.W = view.contentWidth, .H = view.contentHeight, .CX = view.centreX, .CY = view.centreY};
    screen.RW = view.visibleWidth - view.safeLeft - view.safeRight;
    // With safeTop 100, safeBottom 40 and a visible height of 2048, RH is 1848.
    screen.RH = view.visibleHeight - 2 * inset;
    screen.L = view.originX + view.safeLeft;
    screen.R = screen.L + screen.RW;
    screen.T = view.originY + inset;
    screen.B = screen.T + screen.RH;
    return screen;
}

}  // namespace ruxi
