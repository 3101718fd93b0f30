/*
 * Draws groups of fixed size, one by clipping its children as they are painted, the other by way
 * of a texture. A snapshot's two inner groups are not its children: their contents reach the
 * screen only through the texture that fills its rectangle. Changes in them show after an
 * invalidate call.
 */
#include "engine/display/container.h"

#include "engine/device/viewport.h"
#include "engine/draw/painter.h"

namespace ruxi {

// --- Container

Container::Container(double x, double y, double width, double height)
    : Group(x, y), width_(width), height_(height) {}

void Container::setSize(double width, double height) {
    width_ = width;
    height_ = height;
}

std::optional<Bounds> Container::localBounds() const {
    return anchoredBox(width_, height_);
}

std::optional<Bounds> Container::boundsThrough(const Transform& transform) const {
    // Passes over the Group version, which unites the children's boxes and so would count parts
    // that the clip cuts off.
    return DisplayObject::boundsThrough(transform);
}

void Container::draw(Painter& painter) {
    const Bounds box = anchoredBox(width_, height_);
    if (box.width() == 0 || box.height() == 0) return;
    painter.pushClip(box);
    Group::draw(painter);
    painter.popClip();
}

// --- Snapshot

Snapshot::Snapshot(double x, double y, double width, double height)
    : Rect(x, y, width, height),
      group_(new Group),
      canvas_(new Group),
      texture_(new CanvasTexture(width, height, viewport().scale)) {
    fill.picture = Picture(texture_);
    texture_->draw(group_);
    texture_->invalidate();  // as yet an empty picture: the first in the list
}

void Snapshot::invalidate() {
    texture_->redraw();
}

void Snapshot::invalidateCanvas() {
    const std::vector<Ref<DisplayObject>> painted = canvas_->children();
    // The list is a copy, so its size still tells how many entries to take off again, whatever
    // happens to the canvas meanwhile.
    for (const Ref<DisplayObject>& object : painted) texture_->draw(object);
    texture_->invalidate();
    if (canvasMode == CanvasMode::discard) texture_->removeLast(static_cast<int>(painted.size()));
}

void Snapshot::onRemove() {
    // No parent's removal reaches these two groups, so they are removed by hand.
    group_->removeSelf();
    canvas_->removeSelf();
}

}  // namespace ruxi
