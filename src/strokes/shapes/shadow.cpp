#include "strokes/shapes/shadow.h"

#include "engine/time/frames.h"

namespace ruxi {

namespace {

constexpr double margin = 8;  // for the soft edge
constexpr std::array<Vec2, 2> shifts{{{-2, -2}, {2, 2}}};

Ref<CanvasTexture> render(const Ref<DisplayObject>& object, double pixelScale) {
    const Bounds box = object->contentBounds();
    const Ref<CanvasTexture> texture =
        new CanvasTexture(box.width() + 2 * margin, box.height() + 2 * margin, pixelScale);
    object->translate(-box.centre().x, -box.centre().y);
    texture->draw(object);
    texture->invalidate();
    return texture;
}

Ref<CanvasTexture> render(const Fill& fill, Vec2 size) {
    const Ref<Rect> rect = new Rect(0, 0, size.x, size.y);
    rect->fill = fill;
    return render(rect, 1);
}

}  // namespace

Shadow::Shadow(Fill fill, double width, double height)
    : fill_(std::move(fill)), size_{width, height}, texture_(render(*fill_, size_)) {}

Shadow::Shadow(const Ref<DisplayObject>& object, double pixelScale)
    : size_{object->contentWidth(), object->contentHeight()}, texture_(render(object, pixelScale)) {}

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
    if (isRemoved() || !(fill || fill_) || zoom.x == 0 || zoom.y == 0) return;
    texture_ = render(fill ? *fill : *fill_, {size_.x * zoom.x, size_.y * zoom.y});
    removeChildren();
    build();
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
        const std::function<void()> procedure = std::move(procedures.front());
        procedures.pop();
        procedure();
    }
    for (std::size_t i = 0; i < copies_.size(); ++i) {
        const Vec2 place = contentToLocal(localToContent({}) + shifts[i]);
        copies_[i]->x = place.x;
        copies_[i]->y = place.y;
    }
}

}  // namespace ruxi
