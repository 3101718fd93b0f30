/*
 * Draws a source into a texture with room for the blur and shows that texture in two shifted
 * copies. The source is kept so that rePaint() can draw it again at another zoom; a shadow of a
 * canvas has none and uses the given texture directly. Once automatic updates are on, each tick
 * runs one queued procedure and then places the copies anew.
 */
#include "strokes/shapes/shadow.h"

#include "engine/time/frames.h"

namespace ruxi {

namespace {

constexpr double margin = 8;  // for the soft edge
constexpr std::array<Vec2, 2> shifts{{{-2, -2}, {2, 2}}};

// The holder can be moved and scaled for drawing while the object's own place in it stays as it
// was.
Ref<Group> holderOf(const Ref<DisplayObject>& object) {
    const Ref<Group> holder = new Group;
    holder->insert(object);
    return holder;
}

Ref<DisplayObject> filledRect(const Fill& fill, Vec2 size) {
    const Ref<Rect> rect = new Rect(0, 0, size.x, size.y);
    rect->fill = fill;
    return rect;
}

Ref<CanvasTexture> render(const Ref<Group>& source, double pixelScale) {
    const Bounds box = source->contentBounds();
    // The margin counts on both sides: a source of 100 by 40 gets a texture of 116 by 56.
    const Ref<CanvasTexture> texture =
        new CanvasTexture(box.width() + 2 * margin, box.height() + 2 * margin, pixelScale);
    source->translate(-box.centre().x, -box.centre().y);
    texture->draw(source);
    texture->invalidate();
    return texture;
}

}  // namespace

Shadow::Shadow(const Fill& fill, double width, double height) : Shadow(filledRect(fill, {width, height})) {}

Shadow::Shadow(const Ref<DisplayObject>& object, double pixelScale)
    : source_(holderOf(object)),
      size_{source_->contentWidth(), source_->contentHeight()},
      texture_(render(source_, pixelScale)) {}

Shadow::Shadow(Ref<CanvasTexture> texture)
    : size_{texture->width(), texture->height()}, texture_(std::move(texture)) {}

Ref<Shadow> Shadow::createByMaterial(Group& parent, const Shape& material) {
    return createIn<Shadow>(parent, material.fill, material.width(), material.height());
}

void Shadow::build() {
    for (std::size_t i = 0; i < copies_.size(); ++i)
        copies_[i] =
            createIn<Image>(*this, texture_, texture_->width(), texture_->height(), shifts[i].x, shifts[i].y);
    changeEffect(Look::blur);
}

void Shadow::onRemove() {
    everyTick_.reset();
    procedures = {};
}

void Shadow::rePaint(const std::optional<Fill>& fill) {
    const Vec2 zoom{std::abs(worldXScale()), std::abs(worldYScale())};
    const Ref<Group> source = fill ? holderOf(filledRect(*fill, size_)) : source_;
    // A zoom of zero would be divided by below.
    if (isRemoved() || !source || zoom.x == 0 || zoom.y == 0) return;
    source->xScale = zoom.x;
    source->yScale = zoom.y;
    texture_ = render(source, 1);
    removeChildren();
    // The new copies start with the blur look and the plain shifts, so another look or an
    // expansion has to be set again.
    build();
    // Undoes the zoom of the drawing: at a zoom of 2, a source 100 wide is drawn 200 wide and
    // shown at half size.
    for (const Ref<Rect>& copy : copies_) copy->scale(1 / zoom.x, 1 / zoom.y);
    procedures = {};
}

void Shadow::changeEffect(Look look) {
    for (const Ref<Rect>& copy : copies_) copy->fill.effect = look == Look::outline ? "outline" : "fast_blur";
}

void Shadow::expand(double value, double grey) {
    const double zoom = std::abs(worldXScale());
    if (zoom == 0) return;
    for (const Ref<Rect>& copy : copies_) {
        // Divided by the zoom to reach equally far on the screen: 6 at a zoom of 2 is set as 3.
        copy->fill.effect.set("widthOffset", value / zoom);
        copy->fill.effect.set("heightOffset", value / zoom);
        copy->fill.effect.set("grey", grey);
    }
}

void Shadow::startAutoUpdate() {
    if (everyTick_.isActive() || isRemoved()) return;
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { update(); }, this);
}

void Shadow::update() {
    const Ref<Shadow> self(this);  // a procedure may remove it
    if (!procedures.empty()) {
        // Taken out of the queue before it runs, because the procedure may call rePaint() or
        // remove the shadow, and both replace the queue.
        const std::function<void()> procedure = std::move(procedures.front());
        procedures.pop();
        procedure();
    }
    for (std::size_t i = 0; i < copies_.size(); ++i) {
        // The shift is added in content coordinates and converted back: in an unturned shadow
        // scaled by 2, (2, 2) becomes (1, 1).
        const Vec2 place = contentToLocal(localToContent({}) + shifts[i]);
        copies_[i]->x = place.x;
        copies_[i]->y = place.y;
    }
}

}  // namespace ruxi
