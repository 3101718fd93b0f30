/*
 * Follows each finger from press to lift and tells the objects below it. press(), move(),
 * release() and cancel() lead to phase(), which builds the event and hands it to deliver(); that
 * sends it to the object holding the touch's focus, or else from front to back until one takes it,
 * and at last to the listeners for unhandled touches. Listeners run in the midst of this and may
 * change the fingers, the focus and the tree, so the code copies what it needs beforehand and
 * looks fingers up again afterwards. The end of a touch frees its focus and drops its finger.
 */
#include "engine/display/touches.h"

#include <algorithm>
#include <utility>

#include "engine/device/viewport.h"
#include "engine/display/group.h"
#include "engine/display/layer.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {

// Measured from lift to lift: taps lifted at 1000 and 1300 make a double tap, while one at 1400
// would start again at 1.
constexpr double tapTime = 350;
constexpr double tapDistance = 30;

bool isEnd(TouchPhase phase) {
    return phase == TouchPhase::ended || phase == TouchPhase::cancelled;
}

// Walks the tree front to back below one finger.
class Search {
  public:
    explicit Search(std::vector<Ref<DisplayObject>>& found) : found_(found) {}

    // Returns whether the finger touches the object or something in it. Objects
    // that nobody listens to are measured only where an ancestor wants to know.
    bool visit(DisplayObject& object, Vec2 parentPoint, bool isClipped, bool isAsked) {
        // A closed group shuts off everything in it, as the walk ends here. A hit-testable object
        // stays open even when invisible.
        const bool isOpen = (object.isVisible && object.alpha > 0) || object.isHitTestable;
        if (!isOpen) return false;
        // Lifts the clipping of all groups above, for this object and what is in it; a group
        // further down may clip again.
        if (object.touchableOutsideClip) isClipped = false;
        const bool listens = object.hasTouchListener();
        auto* group = dynamic_cast<Group*>(&object);
        if (!group && !listens && !isAsked) return false;

        const Transform place = object.transform();
        if (place.determinant() == 0) return false;
        const Vec2 point = place.inverse().apply(parentPoint);
        const bool isTouched = group ? visitChildren(*group, point, isClipped, isAsked || listens)
                                     : !isClipped && object.covers(point);
        // Added after the children were visited, so contents come before their group in the list.
        if (isTouched && listens) found_.push_back(&object);
        return isTouched;
    }

  private:
    bool visitChildren(Group& group, Vec2 point, bool isClipped, bool isAsked) {
        isClipped = isClipped || group.clipsOff(point);
        bool isTouched = false;
        const auto& children = group.children();
        // The last child lies in front. Those behind are visited even after a hit, since they may
        // listen too, but no longer measured just for the sake of an ancestor.
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            isTouched |= visit(**child, point, isClipped, isAsked && !isTouched);
        return isTouched;
    }

    std::vector<Ref<DisplayObject>>& found_;
};

std::vector<const DisplayObject*> wayDownTo(const DisplayObject& object) {
    std::vector<const DisplayObject*> way;
    for (const DisplayObject* above = &object; above; above = above->parent()) way.push_back(above);
    std::ranges::reverse(way);
    return way;
}

// Whether one object is asked before another, wherever the two lie.
bool isInFront(const DisplayObject& one, const DisplayObject& other) {
    // Compares the two ways from the root down. Where they part stand two children of one group,
    // and the higher index is in front. If one way ends there, that object contains the other and
    // is asked after it, as in Search.
    const auto way = wayDownTo(one), otherWay = wayDownTo(other);
    const auto [fork, otherFork] = std::ranges::mismatch(way, otherWay);
    if (fork == way.end()) return false;  // its group, or the object itself
    if (otherFork == otherWay.end()) return true;
    const Group* group = (*fork)->parent();
    // Without a common root, the dialog layer comes before the stage, as in objectsUnder().
    return group ? group->indexOf(*fork) > group->indexOf(*otherFork) : *fork == &dialogLayer();
}

// Where a way from beside the area into it crosses the edge.
Vec2 crossing(const Bounds& area, Vec2 from, Vec2 to) {
    const auto share = [](double low, double high, double start, double end) {
        return (std::clamp(start, low, high) - start) / (end - start);
    };
    double way = 0;
    if (from.x != to.x) way = share(area.xMin, area.xMax, from.x, to.x);
    if (from.y != to.y) way = std::max(way, share(area.yMin, area.yMax, from.y, to.y));
    return from + (to - from) * way;
}

}  // namespace

// --- Focus

void Touches::setFocus(DisplayObject& object, const TouchId& id, FocusStrength strength) {
    if (object.isRemoved()) return;
    // Of a press that is over no phase would ever come to free it.
    if (!isDown(id)) return;
    // A touch has one focus at most; the former owner is not told.
    unsetFocus(id);
    focus_.push_back({id, &object, strength});
}

void Touches::unsetFocus(const TouchId& id) {
    std::erase_if(focus_, [&](const Focus& focus) { return focus.id == id; });
}

bool Touches::canFocus(const TouchId& id, const DisplayObject& object) const {
    const Focus* held = focus(id);
    return !held || held->owner == &object;
}

Ref<DisplayObject> Touches::owner(const TouchId& id) const {
    const Focus* held = focus(id);
    return held ? held->owner : nullptr;
}

std::vector<TouchId> Touches::touchesOf(const DisplayObject& object) const {
    std::vector<TouchId> ids;
    for (const Focus& focus : focus_)
        if (focus.owner == &object) ids.push_back(focus.id);
    return ids;
}

void Touches::clearAllFocus() {
    focus_.clear();
}

const Touches::Focus* Touches::focus(const TouchId& id) const {
    const auto found = std::ranges::find(focus_, id, &Focus::id);
    return found == focus_.end() ? nullptr : &*found;
}

void Touches::cancelTouch(const TouchEvent& event) {
    const Ref<DisplayObject> held = owner(event.id);
    if (!held) return;
    // A copy, so that the caller's event keeps its phase.
    TouchEvent copy = event;
    copy.phase = TouchPhase::cancelled;
    copy.isFocused = true;
    copy.isFromTouchManager = true;
    send(*held, copy);
    unsetFocus(event.id);
}

void Touches::listenerTaken(DisplayObject& object, const TouchListener& listener) {
    // touchesOf() returns a list of its own, so the listener may change the focus meanwhile. Only
    // this listener is called, and the focus stays as it is.
    for (const TouchId& id : touchesOf(object)) {
        TouchEvent event;
        event.phase = TouchPhase::cancelled;
        event.id = id;
        event.target = &object;
        event.isFocused = true;
        event.isFromTouchManager = true;
        guarded([&] { listener(event); });
    }
}

void Touches::forget(const DisplayObject& object) {
    std::erase_if(focus_, [&](const Focus& focus) { return focus.owner == &object; });
    for (Finger& finger : fingers_)
        if (finger.target == &object) finger.target = nullptr;
}

// --- Delivery

bool Touches::send(DisplayObject& object, TouchEvent& event) {
    // Without extras there are no listeners to call.
    if (!object.extras_) return false;
    const Ref<DisplayObject> alive = &object;
    event.target = alive;
    bool isTaken = false;
    // Answers false each time so that every listener of the object hears the event, even after one
    // has taken it. A blocker takes it whatever its function returns.
    object.extras_->touchListeners.any([&](const DisplayObject::TouchEntry& entry) {
        guarded([&] { isTaken |= entry.function(event); });
        isTaken |= entry.isBlocker;
        return false;
    });
    return isTaken;
}

bool Touches::deliver(TouchEvent& event) {
    // A handler may change the phase for those who come after; what happened to
    // the finger stays true.
    const TouchPhase phase = event.phase;
    const Focus* held = focus(event.id);
    // The focus is copied because listeners may change the list that held points into.
    const bool isTaken = held ? deliverFocused(Focus(*held), event) : deliverByPlace(event);
    if (isEnd(phase)) unsetFocus(event.id);
    return isTaken;
}

bool Touches::deliverFocused(const Focus& focus, TouchEvent& event) {
    if (focus.strength == FocusStrength::yielding) {
        for (const Ref<DisplayObject>& object : objectsUnder({event.x, event.y})) {
            // Only a blocker in front of the owner gets in between; other listeners, and blockers
            // behind the owner, are passed over.
            if (!isBlocker(*object) || !isInFront(*object, *focus.owner)) continue;
            const TouchEvent original = event;
            event.isFocused = false;
            send(*object, event);
            // The owner never misses the end of its touch.
            if (isEnd(original.phase) && owner(original.id) == focus.owner) cancelTouch(original);
            return true;
        }
    }
    event.isFocused = true;
    return send(*focus.owner, event);
}

bool Touches::deliverByPlace(TouchEvent& event) {
    event.isFocused = false;
    // The list was made before the first listener ran, so an object may have been removed since.
    for (const Ref<DisplayObject>& object : objectsUnder({event.x, event.y}))
        if (!object->isRemoved() && send(*object, event)) return true;
    // send() left the last object asked as target, though it did not take the event.
    event.target = nullptr;
    return unhandled_.any([&](const TouchListener& listener) {
        bool isTaken = false;
        guarded([&] { isTaken = listener(event); });
        return isTaken;
    });
}

std::vector<Ref<DisplayObject>> Touches::objectsUnder(Vec2 place) {
    std::vector<Ref<DisplayObject>> found;
    // Dialogs first: the order of this list is the order of asking.
    Search(found).visit(dialogLayer(), place, false, false);
    Search(found).visit(stage(), place, false, false);
    return found;
}

bool Touches::isBlocker(const DisplayObject& object) const {
    return object.extras_ &&
           object.extras_->touchListeners.any([](const auto& entry) { return entry.isBlocker; });
}

// --- Fingers

Touches::Finger* Touches::finger(long source) {
    const auto found = std::ranges::find(fingers_, source, &Finger::source);
    return found == fingers_.end() ? nullptr : &*found;
}

bool Touches::isPressed(long finger) const {
    return std::ranges::count(fingers_, finger, &Finger::source) > 0;
}

bool Touches::isDown(const TouchId& id) const {
    // A made-up id needs no entry among the fingers to count as down.
    return id.isMadeUp() || std::ranges::count(fingers_, id, &Finger::id) > 0;
}

Vec2 Touches::placeOf(long finger) const {
    const auto found = std::ranges::find(fingers_, finger, &Finger::source);
    return found == fingers_.end() ? Vec2() : found->place;
}

int Touches::getTargetTouchCount(const DisplayObject& object) const {
    return static_cast<int>(
        std::ranges::count_if(fingers_, [&](const Finger& finger) { return finger.target == &object; }));
}

void Touches::press(long source, Vec2 place, double time) {
    cancel(source);  // its end was lost on the way
    // An ignored press still joins the fingers, so isPressed() and placeOf() know of it.
    const bool isIgnored = isSwallowing_ || time < heldBackUntil_ || (isTapOver_ && followsTap(place, time));
    if (!isIgnored) isTapOver_ = false;
    // Every press gets a new number, so a source that is used again never meets the focus of its
    // earlier press.
    fingers_.push_back({source, TouchId{++presses_, ""}, place, place, isIgnored});
    // A press beside the visible area is not told yet; move() begins it at the edge once the
    // finger comes in.
    fingers_.back().isBeside = !viewport().visibleArea().contains(place);
    if (!fingers_.back().isBeside) phase(fingers_.back(), TouchPhase::began, place, time);
}

void Touches::move(long source, Vec2 place, double time) {
    Finger* moved = finger(source);
    if (!moved || moved->place == place) return;
    if (moved->isBeside) {
        const Bounds area = viewport().visibleArea();
        const Vec2 before = std::exchange(moved->place, place);
        if (!area.contains(place)) return;
        moved->isBeside = false;
        // The start moves to the edge too, so straying is measured from there.
        moved->start = crossing(area, before, place);
        const Vec2 edge = moved->start;
        phase(*moved, TouchPhase::began, edge, time);
        moved = finger(source);  // whoever heard of it may have ended it
        // Told twice, since a smoothed line sets in between its first two points.
        if (moved) phase(*moved, TouchPhase::moved, edge, time);
        moved = finger(source);
    }
    if (moved) phase(*moved, TouchPhase::moved, place, time);
}

void Touches::release(long source, Vec2 place, double time) {
    if (Finger* lifted = finger(source)) phase(*lifted, TouchPhase::ended, place, time);
}

void Touches::cancel(long source) {
    // No new place comes with a loss, so the last known one is used.
    if (Finger* lost = finger(source)) phase(*lost, TouchPhase::cancelled, lost->place, engineTime());
}

void Touches::cancelAll() {
    while (!fingers_.empty()) cancel(fingers_.back().source);
}

void Touches::holdBackPresses(double milliseconds) {
    // A shorter wait never cuts a longer one: held until 5000, a call at 4000 for 500 changes
    // nothing.
    heldBackUntil_ = std::max(heldBackUntil_, engineTime() + milliseconds);
}

void Touches::silence() {
    clearAllFocus();
    // These fingers stay listed until they lift, but their listeners hear no more of them, not
    // even an end. Later presses are not touched by this.
    for (Finger& finger : fingers_) finger.isSilent = true;
}

void Touches::phase(Finger& finger, TouchPhase phase, Vec2 place, double time) {
    finger.place = place;
    // Never reset: a finger that went 31 away and came back makes no tap.
    if (distance(finger.start, place) > tapDistance) finger.hasStrayed = true;
    const Finger now = finger;  // listeners may change the list of fingers
    if (!now.isSilent && !now.isBeside) {
        TouchEvent event;
        event.phase = phase;
        event.id = now.id;
        event.x = place.x;
        event.y = place.y;
        event.xStart = now.start.x;
        event.yStart = now.start.y;
        event.time = time;
        deliver(event);
        // Looked up again, as a listener may have ended the press while hearing of its beginning.
        Finger* pressed = phase == TouchPhase::began ? this->finger(now.source) : nullptr;
        if (pressed && event.target && !event.target->isRemoved()) pressed->target = event.target.get();
        if (phase == TouchPhase::ended && !now.hasStrayed) countTap(now, time);
    }
    // Compared by id, not source: a listener may have let the same source press anew. Silent and
    // waiting fingers must get here as well, or they would stay in the list.
    if (isEnd(phase)) std::erase_if(fingers_, [&](const Finger& other) { return other.id == now.id; });
}

bool Touches::followsTap(Vec2 place, double time) const {
    return time - lastTap_.time <= tapTime && distance(lastTap_.place, place) <= tapDistance;
}

void Touches::countTap(const Finger& finger, double time) {
    // The right side is worked out first and still reads the tap before, so three quick taps near
    // each other count 1, 2, 3.
    lastTap_ = {finger.place, time, followsTap(finger.place, time) ? lastTap_.count + 1 : 1};
    for (const Ref<DisplayObject>& object : objectsUnder(finger.place)) {
        // Only the frontmost object with a tap listener hears of it.
        if (object->extras_->tapped.isEmpty()) continue;
        object->tapped().emit({lastTap_.count, finger.place.x, finger.place.y});
        return;
    }
}

// Tells nobody. The count of presses goes on, so old ids are not given out again.
void Touches::clear() {
    fingers_.clear();
    focus_.clear();
    unhandled_.clear();
    lastTap_ = {};
    isSwallowing_ = false;
    heldBackUntil_ = 0;
    isTapOver_ = false;
}

Touches& touches() {
    static Touches all;
    return all;
}

}  // namespace ruxi
