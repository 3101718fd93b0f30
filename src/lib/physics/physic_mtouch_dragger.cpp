/*
 * Turns touches on the added objects into joints that pull their bodies, and tells the listeners
 * of each step. touch() sends a new finger to begin(), which lists it and makes its joint; later
 * moves shift the joint's target, and a lift drops the finger and then the joint. cancelDrags()
 * leaves a finger listed without a joint, so its later touches are still taken but not reported.
 * Listeners run in the midst of this and may change the lists, so fingers are looked up again
 * before the work goes on.
 */
#include "lib/physics/physic_mtouch_dragger.h"

#include <algorithm>

#include "engine/display/group.h"
#include "engine/display/touches.h"
#include "engine/time/frames.h"
#include "lib/physics/physic_helper.h"

namespace ruxi {

namespace {

Vec2 inFrameOfBody(const TouchEvent& event) {
    const Group* parent = event.target->parent();
    return parent ? parent->contentToLocal({event.x, event.y}) : Vec2{event.x, event.y};
}

}  // namespace

void PhysicMtouchDragger::addObject(const Ref<DisplayObject>& object) {
    // A listed object has an id, so adding it twice gives it no second listener or hook.
    if (object->isRemoved() || !dragId(*object).empty()) return;
    object->addTouchListener([this](TouchEvent& event) { return touch(event); }, {.owner = this});
    const ListenerId hook = object->addRemovalHook([this, gone = object.get()] {
        const Ref<PhysicMtouchDragger> alive = this;
        // Must come before forget(), which drops the fingers without telling the listeners.
        cancelDrags([&](const Finger& finger) { return finger.object == gone; });
        forget(*gone);
    });
    objects_.push_back({object, std::to_string(objects_.size() + 1), hook});
}

void PhysicMtouchDragger::removeObject(const DisplayObject& object) {
    const Ref<PhysicMtouchDragger> alive = this;
    cancel();
    forget(object);
}

void PhysicMtouchDragger::forget(const DisplayObject& object) {
    const auto found =
        std::ranges::find_if(objects_, [&](const Draggable& held) { return held.object == &object; });
    if (found == objects_.end()) return;
    // A copy, since the erased entry may hold the last reference to the object, which is still
    // needed below.
    const Draggable held = *found;
    objects_.erase(found);
    dropFingers([&](const Finger& finger) { return finger.object == &object; });
    held.object->dropRemovalHook(held.removalHook);
    held.object->removeTouchListener(this);
}

std::vector<Ref<DisplayObject>> PhysicMtouchDragger::getObjects() const {
    std::vector<Ref<DisplayObject>> all;
    for (const Draggable& held : objects_) all.push_back(held.object);
    return all;
}

std::string PhysicMtouchDragger::dragId(const DisplayObject& object) const {
    for (const Draggable& held : objects_)
        if (held.object == &object) return held.id;
    return {};
}

int PhysicMtouchDragger::mtouchTimers(const DisplayObject& object) const {
    return std::ranges::count_if(fingers_, [&](const Finger& finger) { return finger.object == &object; });
}

void PhysicMtouchDragger::removeListener(ListenerId id) {
    const Ref<PhysicMtouchDragger> alive = this;
    // From here on begin() still takes fingers but gives them no joint. The listener is removed
    // last, so it hears its own drags being cancelled.
    isStopped_ = true;
    cancel();
    dragged_.remove(id);
}

void PhysicMtouchDragger::cancel() {
    cancelDrags([](const Finger&) { return true; });
}

void PhysicMtouchDragger::removeSelf() {
    const Ref<PhysicMtouchDragger> alive = this;
    cancel();
    while (!objects_.empty()) forget(*objects_.back().object);
    dragged_.clear();
}

bool PhysicMtouchDragger::touch(TouchEvent event) {
    const Ref<PhysicMtouchDragger> alive = this;  // a listener may let go of it
    if (event.phase == TouchPhase::began) return begin(event);
    const Finger* held = finger(event.id);
    if (!held) return false;
    if (event.phase != TouchPhase::moved) {
        // Kept apart because dropFingers() destroys the entry that `held` points to.
        const Ref<physics::Joint> joint = held->joint;
        dropFingers([&](const Finger& finger) { return finger.id == event.id; });
        endDrag(joint, event);
    } else if (held->joint) {
        held->joint->setTarget(inFrameOfBody(event));
        dragged_.emit(event);
    }
    return true;
}

bool PhysicMtouchDragger::begin(const TouchEvent& event) {
    if (!physic_helper::isOnBody({event.x, event.y}, *event.target)) return false;
    touches().setFocus(*event.target, event.id);
    // Listed before the listeners are told: if one of them takes the object away, this entry goes
    // too and the lookup below finds nothing.
    fingers_.push_back({event.id, event.target});
    if (isStopped_) return true;
    dragged_.emit(event);

    // The listeners may have taken the object, its body or the dragger away.
    Finger* held = isStopped_ ? nullptr : finger(event.id);
    if (held) held->joint = physics::touchJoint(event.target, inFrameOfBody(event));
    if (!held || !held->joint) {
        // The listeners have already heard "began", so a drag that gets no joint still has to end
        // for them.
        dragged_.emit({.phase = TouchPhase::cancelled, .id = event.id, .target = event.target});
        return true;
    }
    held->joint->maxForce = force;
    // A body can go without its object, and tells nobody.
    everyTick_ = lateFrame().subscribe(
        [this](const FrameEvent&) {
            cancelDrags([](const Finger& finger) { return finger.joint && !finger.joint->isAlive(); });
        },
        this);
    return true;
}

void PhysicMtouchDragger::endDrag(const Ref<physics::Joint>& joint, const TouchEvent& event) {
    // An empty joint marks a drag that is already over or never got going.
    if (!joint) return;
    joint->removeSelf();
    dragged_.emit(event);
}

void PhysicMtouchDragger::cancelDrags(const std::function<bool(const Finger&)>& isMeant) {
    const Ref<PhysicMtouchDragger> alive = this;
    for (const Finger& listed : std::vector(fingers_)) {
        Finger* held = finger(listed.id);  // a listener may have dropped it
        if (!held || !isMeant(*held)) continue;
        // The joint leaves the entry before the listeners are told, so a cancel() from one of them
        // does not report the same drag twice.
        endDrag(std::exchange(held->joint, {}),
                {.phase = TouchPhase::cancelled, .id = listed.id, .target = listed.object});
    }
}

void PhysicMtouchDragger::dropFingers(const std::function<bool(const Finger&)>& isMeant) {
    std::erase_if(fingers_, isMeant);
    // The check for dead joints runs only while fingers are listed; begin() starts it again.
    if (fingers_.empty()) everyTick_.reset();
}

PhysicMtouchDragger::Finger* PhysicMtouchDragger::finger(const TouchId& id) {
    const auto found = std::ranges::find(fingers_, id, &Finger::id);
    return found == fingers_.end() ? nullptr : &*found;
}

}  // namespace ruxi
