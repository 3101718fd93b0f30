#include "levels/destruction/render_target.h"

#include "engine/display/touches.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi::levels {

namespace {

// Returns whether the object, or one in it, took the touch. A group is asked once one of its leaves was hit.
bool offer(DisplayObject& object, TouchEvent& event, bool& isHit) {
    if (const auto* group = dynamic_cast<Group*>(&object)) {
        for (const Ref<DisplayObject>& child : group->children()) {
            bool isChildHit = false;
            if (offer(*child, event, isChildHit)) return true;
            isHit = isHit || isChildHit;
        }
    } else {
        isHit = object.covers(object.contentToLocal({event.x, event.y}));
    }
    return isHit && object.hasTouchListener() && touches().send(object, event);
}

}  // namespace

Ref<RenderTarget> RenderTarget::replace(const Ref<Group>& layer) {
    Group& parent = *layer->parent();
    const Ref<RenderTarget> target = createIn<RenderTarget>(parent, layer);
    parent.insert(parent.indexOf(layer.get()), target);
    target->group().insert(layer);
    target->coverScreen();
    target->update();
    return target;
}

RenderTarget::RenderTarget(Ref<Group> layer)
    : Snapshot(0, 0, screen().RW, screen().RH),
      layer_(std::move(layer)),
      initTransfrom_(layer_->transform()) {}

Vec2 RenderTarget::screenCentre() const {
    return parent()->contentToLocal(screen().bounds().centre());
}

void RenderTarget::fitPosition(Vec2 shift, Vec2 zoom) {
    if (!parent() || zoom.x * zoom.y == 0) return;
    const Vec2 centre = screenCentre();
    x = centre.x;
    y = centre.y;
    scale(1 / zoom.x, 1 / zoom.y);
    layer_->translate(shift.x, shift.y);
    layer_->scale(zoom.x, zoom.y);
}

void RenderTarget::coverScreen() {
    constexpr double unseen = 1e-6;
    if (!parent()) return;
    const Vec2 centre = screenCentre(), zoom{worldXScale(), worldYScale()};
    if (distance(centre, {x, y}) < unseen && distance(zoom, {1, 1}) < unseen) return;
    const Vec2 origin = Vec2{initTransfrom_.x0, initTransfrom_.y0} - centre;
    fitPosition(
        {origin.x * parent()->worldXScale() - layer_->x, origin.y * parent()->worldYScale() - layer_->y},
        zoom);
    update();
}

void RenderTarget::followScreen() {
    if (isRemoved() || everyTick_.isActive()) return;
    coverScreen();
    everyTick_ = lateFrame().subscribe([this](const FrameEvent&) { coverScreen(); },
                                       static_cast<DisplayObject*>(this));
}

void RenderTarget::deliverTouchEventToChildren() {
    const auto pass = [this](TouchEvent& event) {
        TouchEvent inner = event;
        const Vec2 place = contentToLocal({event.x, event.y});
        inner.rt = this;
        inner.wx = event.x;
        inner.wy = event.y;
        inner.x = place.x;
        inner.y = place.y;
        bool isHit = false;
        return offer(group(), inner, isHit);
    };
    addTouchListener(pass, {.owner = this});
}

}  // namespace ruxi::levels
