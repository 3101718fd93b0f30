#include "engine/device/viewport.h"

#include <algorithm>

namespace ruxi {

namespace {
Viewport current, ofWindow;
}  // namespace

Viewport Viewport::forWindow(int pixelWidth, int pixelHeight) {
    Viewport view;
    view.scale = std::min(pixelWidth / view.contentWidth, pixelHeight / view.contentHeight);
    view.visibleWidth = std::min(pixelWidth / view.scale, widestVisible);
    view.visibleHeight = pixelHeight / view.scale;
    view.originX = (view.contentWidth - view.visibleWidth) / 2;
    view.originY = (view.contentHeight - view.visibleHeight) / 2;
    view.pixelWidth = std::min(pixelWidth, pixelHeight);
    view.pixelHeight = std::max(pixelWidth, pixelHeight);
    return view;
}

Viewport Viewport::showing(Vec2 size) const {
    Viewport view = *this;
    view.visibleWidth = std::max(size.x, contentWidth);
    view.visibleHeight = std::max(size.y, contentHeight);
    view.scale *= std::min(visibleWidth / view.visibleWidth, visibleHeight / view.visibleHeight);
    view.originX = (contentWidth - view.visibleWidth) / 2;
    view.originY = (contentHeight - view.visibleHeight) / 2;
    return view;
}

Transform Viewport::toWindow(int pixelWidth, int pixelHeight) const {
    const double fit = std::min(pixelWidth / visibleWidth, pixelHeight / visibleHeight);
    return {fit, 0, 0, fit, pixelWidth / 2.0 - centreX * fit, pixelHeight / 2.0 - centreY * fit};
}

const Viewport& viewport() {
    return current;
}

const Viewport& windowViewport() {
    return ofWindow;
}

bool windowHasNewShape() {
    return ofWindow.visibleArea() != current.visibleArea();
}

void detail::setViewport(const Viewport& viewport) {
    current = viewport;
}

void detail::setWindowViewport(const Viewport& viewport) {
    ofWindow = viewport;
}

}  // namespace ruxi
