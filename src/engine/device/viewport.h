#pragma once

#include "engine/base/geometry.h"

namespace ruxi {

// How the design area of 1536 × 2048 units lies in a window.
struct Viewport {
    // Of a very wide window only this much is used, in the middle. A laptop's maximised window is
    // wider than its display of 16:9, since the desktop keeps a strip for its panel and one for the title.
    static constexpr double widestVisible = 4000;

    double contentWidth = 1536, contentHeight = 2048;
    double visibleWidth = 1536, visibleHeight = 2048;  // the used part of the window, in units
    double originX = 0, originY = 0;                   // the top left corner of that part: 0 or negative
    double centreX = 768, centreY = 1024;
    double scale = 0.5;                        // pixels per unit
    int pixelWidth = 768, pixelHeight = 1024;  // of the window, the shorter side as width
    double safeTop = 0, safeLeft = 0, safeBottom = 0, safeRight = 0;

    static Viewport forWindow(int pixelWidth, int pixelHeight);
    // For the same window: shows an area of this size as a whole, as large as it fits. The design area is
    // always part of it.
    Viewport showing(Vec2 size) const;
    Bounds visibleArea() const { return {originX, originY, originX + visibleWidth, originY + visibleHeight}; }
    // From content space to the pixels of a window of any size that shows this
    // visible area, centred.
    Transform toWindow(int pixelWidth, int pixelHeight) const;
};

// What the present screen is laid out for. It stays until the next one begins: when the window changes its
// shape, the finished picture is scaled to fit.
const Viewport& viewport();
// What the window is now, and the next screen will be laid out for.
const Viewport& windowViewport();
// They differ: the window has changed its shape since the present screen began, or that shows a sheet of
// another.
bool windowHasNewShape();

namespace detail {
void setViewport(const Viewport& viewport);
void setWindowViewport(const Viewport& viewport);
}  // namespace detail

}  // namespace ruxi
