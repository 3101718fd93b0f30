/*
 * Works out the place and bounds of everything on the stage, and handles its listeners, painting
 * and removal. Geometry is computed afresh on each call from the plain fields and the chain of
 * parent_ links, so nothing needs refreshing when a field is written. Listeners, removal hooks and
 * the mask share one Extras block, made when first needed. Removal has a fixed order: children,
 * hooks and onRemove() come while isRemoved_ is still false, then the flag is set, the registries
 * let go, and the parent does so last.
 */
#include "engine/display/object.h"

#include <algorithm>

#include "engine/display/group.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "engine/draw/painter.h"
#include "engine/time/frames.h"

namespace ruxi {

DisplayObject::DisplayObject() {
    static long made = 0;
    number_ = ++made;
}

DisplayObject::~DisplayObject() = default;

DisplayObject::Extras& DisplayObject::extras() {
    if (!extras_) extras_ = std::make_unique<Extras>();
    return *extras_;
}

// --- Size and place

double DisplayObject::width() const {
    return 0;
}
double DisplayObject::height() const {
    return 0;
}
void DisplayObject::setSize(double, double) {}

void DisplayObject::translate(double dx, double dy) {
    x += dx;
    y += dy;
}

void DisplayObject::rotate(double degrees) {
    rotation += degrees;
}

void DisplayObject::scale(double xFactor, double yFactor) {
    xScale *= xFactor;
    yScale *= yFactor;
}

Transform DisplayObject::transform() const {
    return Transform::place(x, y, rotation, xScale, yScale);
}

Transform DisplayObject::contentTransform() const {
    Transform whole = transform();
    // Each parent's transform goes on the left, so it acts after all below it: with plain shifts,
    // a point at 10 in a child at 5 in a group at 100 lands at 115.
    for (const Group* above = parent_; above; above = above->parent_) whole = above->transform() * whole;
    return whole;
}

Vec2 DisplayObject::localToContent(Vec2 point) const {
    return contentTransform().apply(point);
}
Vec2 DisplayObject::contentToLocal(Vec2 point) const {
    return contentTransform().inverse().apply(point);
}

Bounds DisplayObject::anchoredBox(double width, double height) const {
    // The origin is the anchor: a width of 100 runs from -50 to 50 with anchorX 0.5, from 0 to 100
    // with anchorX 0.
    const double left = -anchorX * width, top = -anchorY * height;
    // An elastic transition may swing a size below 0.
    return {std::min(left, left + width), std::min(top, top + height), std::max(left, left + width),
            std::max(top, top + height)};
}

std::optional<Bounds> DisplayObject::localBounds() const {
    return anchoredBox(width(), height());
}

std::optional<Bounds> DisplayObject::boundsThrough(const Transform& transform) const {
    const std::optional<Bounds> box = localBounds();
    return box ? std::optional(transform.apply(*box)) : std::nullopt;
}

Bounds DisplayObject::contentBounds() const {
    const Transform whole = contentTransform();
    return boundsThrough(whole).value_or(Bounds{whole.x0, whole.y0, whole.x0, whole.y0});
}

double DisplayObject::worldXScale() const {
    double product = 1;
    // Ends at the stage, or at null when the chain of parents does not reach it, so this works off
    // the display too.
    for (const DisplayObject* object = this; object && object != &stage(); object = object->parent_)
        product *= object->xScale;
    return product;
}

double DisplayObject::worldYScale() const {
    double product = 1;
    for (const DisplayObject* object = this; object && object != &stage(); object = object->parent_)
        product *= object->yScale;
    return product;
}

double DisplayObject::worldRotation() const {
    double sum = 0;
    for (const DisplayObject* object = this; object && object != &stage(); object = object->parent_)
        sum += object->rotation;
    return sum;
}

bool DisplayObject::isOnDisplay() const {
    const DisplayObject* top = this;
    while (top->parent_) top = top->parent_;
    return top == &stage();
}

std::string DisplayObject::idText() const {
    return std::string(kind()) + "-" + std::to_string(number_);
}

// --- Removal

void DisplayObject::removeSelf() {
    // isRemoving_ turns away a hook or an onRemove() that calls removeSelf() again.
    if (isRemoved_ || isRemoving_) return;
    if (this == &stage()) throw ProgramError("the stage cannot be removed");
    const Ref<DisplayObject> alive = this;  // its group may be the last holder
    isRemoving_ = true;
    finalizeChildren();
    runRemovalHooks();
    guarded([&] { onRemove(); });
    // Set after the hooks, so that they can still add further hooks for the loop to run, and
    // before the cleaning up, so that a "cancelled" handler can no longer add a touch listener.
    isRemoved_ = true;

    transitions().cancel(this);
    touches().forget(*this);
    enterFrame().removeOwner(this);
    lateFrame().removeOwner(this);
    removeListeners();
    if (parent_) parent_->letGo(this);
}

void DisplayObject::runRemovalHooks() {
    // One by one from the end: a hook may add and drop others.
    while (extras_ && !extras_->removalHooks.empty()) {
        // Moved out and popped before the call: a hook that adds another may make the vector grow,
        // which would move the function while it runs.
        const std::function<void()> hook = std::move(extras_->removalHooks.back().function);
        extras_->removalHooks.pop_back();
        guarded(hook);
    }
}

ListenerId DisplayObject::addRemovalHook(std::function<void()> hook) {
    // Ids count up from 1, so 0 means no hook, and dropping 0 finds nothing.
    if (isRemoved_) return 0;
    Extras& own = extras();
    own.removalHooks.push_back({++own.lastHook, std::move(hook)});
    return own.lastHook;
}

void DisplayObject::dropRemovalHook(ListenerId id) {
    if (!extras_) return;
    std::vector<RemovalHook>& hooks = extras_->removalHooks;
    const auto found = std::ranges::find(hooks, id, &RemovalHook::id);
    if (found == hooks.end()) return;
    // What the hook holds may end with it, and reach back into this list.
    const RemovalHook dropped = std::move(*found);
    hooks.erase(found);
}

// --- Listeners

ListenerId DisplayObject::addTouchListener(TouchListener listener, TouchListenerOptions options) {
    if (isRemoved_) return 0;
    return extras().touchListeners.add({std::move(listener), options.isBlocker}, options.owner);
}

void DisplayObject::removeTouchListener(ListenerId id) {
    if (!extras_) return;
    const Ref<DisplayObject> alive = this;  // a "cancelled" may remove it
    // A copy, because remove() takes the entry out of the list while listenerTaken() still needs
    // its function.
    const std::optional<TouchEntry> taken = extras_->touchListeners.function(id);
    if (!taken) return;
    extras_->touchListeners.remove(id);
    touches().listenerTaken(*this, taken->function);
}

void DisplayObject::removeTouchListener(const void* owner) {
    if (extras_) removeTouchListener(extras_->touchListeners.idOf(owner));
}

bool DisplayObject::hasTouchListener() const {
    return extras_ && !(extras_->touchListeners.isEmpty() && extras_->tapped.isEmpty());
}

Signal<const TapEvent&>& DisplayObject::tapped() {
    return extras().tapped;
}

void DisplayObject::removeListeners() {
    if (!extras_) return;
    const Ref<DisplayObject> alive = this;  // a "cancelled" may remove it
    std::vector<TouchEntry> taken;
    extras_->touchListeners.any([&](const TouchEntry& entry) {
        taken.push_back(entry);
        return false;
    });
    extras_->touchListeners.clear();
    extras_->tapped.clear();
    // Told only after the lists are empty, and from copies, so a handler that changes this
    // object's listeners cannot disturb the loop.
    for (const TouchEntry& entry : taken) touches().listenerTaken(*this, entry.function);
}

// --- Picture

void DisplayObject::setMask(std::optional<Mask> mask) {
    // Clearing a mask that was never set must not allocate the extras.
    if (mask || extras_) extras().mask = std::move(mask);
}

Mask* DisplayObject::mask() {
    // Points into extras_, so it must not be kept past a setMask() that clears the mask.
    return extras_ && extras_->mask ? &*extras_->mask : nullptr;
}

void DisplayObject::paint(Painter& painter) {
    if (!isVisible || alpha <= 0 || xScale == 0 || yScale == 0) return;
    painter.push(transform(), alpha);
    if (const Mask* shape = mask()) {
        // Pushed after the transform, so the mask lies in the object's own frame; the pops undo
        // both in reverse order.
        painter.pushMask(*shape);
        draw(painter);
        painter.popMask();
    } else {
        draw(painter);
    }
    painter.pop();
}

bool DisplayObject::covers(Vec2 point) const {
    const std::optional<Bounds> box = localBounds();
    return box && box->contains(point);
}

}  // namespace ruxi
