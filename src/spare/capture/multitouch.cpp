/*
 * Turns touches into dots and moves, zooms and swings an object by how the dots move. A hidden
 * full-screen rectangle below the object catches each new touch and makes a dot that takes over
 * that finger. Every dot movement runs follow(), which compares the dots with their last centre
 * and arms. When a dot comes or goes, measure() sets a new starting point, so the object does not
 * jump.
 */
#include "spare/capture/multitouch.h"

#include "engine/display/touches.h"
#include "lib/config/app.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"

namespace ruxi::spare {

namespace {
constexpr double dotRadius = 20, leastZoom = 0.5, mostZoom = 2;
constexpr double shortestArm = 1;  // a finger on the centre has neither direction nor ratio
}  // namespace

void placeOnScreen(DisplayObject& object, Vec2 point) {
    const Vec2 place = object.parent()->contentToLocal(point);
    object.x = place.x;
    object.y = place.y;
}

Ref<PinchTracker> addMultiTouch(DisplayObject& object, Callback<> onMoved) {
    return createIn<PinchTracker>(*object.parent(), &object, std::move(onMoved));
}

PinchTracker::PinchTracker(Ref<DisplayObject> tiedObject, Callback<> onMoved)
    : Rect(0, 0, screen().RW, screen().RH),
      tiedObject_(std::move(tiedObject)),
      onMoved_(std::move(onMoved)) {}

void PinchTracker::build() {
    isVisible = false;
    // An invisible object gets touches only with this set.
    isHitTestable = true;
    // Taking the object's own index puts the tracker just below it, so things above can take a
    // touch first.
    parent()->insert(parent()->indexOf(tiedObject_.get()), this);
    placeOnScreen(*this, screen().bounds().centre());
    addTouchListener([this](TouchEvent& event) {
        if (event.phase == TouchPhase::began) addDot(event);
        return true;
    });
}

void PinchTracker::onRemove() {
    // The list is emptied before the marks go, so a late touch event finds no dot.
    for (const Dot& dot : std::exchange(dots_, {})) dot.mark->removeSelf();
}

void PinchTracker::addDot(const TouchEvent& event) {
    const Ref<Circle> mark = createIn<Circle>(*parent(), 0, 0, dotRadius);
    mark->name = "dot";
    mark->alpha = 0.5;
    mark->addTouchListener([this, &mark = *mark](TouchEvent& touch) { return touchDot(mark, touch); });
    mark->tapped().add([this, &mark = *mark](const TapEvent& tap) {
        if (tap.count == 2) removeDot(mark);
    });
    placeOnScreen(*mark, {event.x, event.y});
    // From here on the events of this finger go to the dot, not to the tracker.
    touches().setFocus(*mark, event.id);
    dots_.push_back({mark, {event.x, event.y}, {}});
    measure();
}

bool PinchTracker::touchDot(Circle& mark, const TouchEvent& event) {
    const bool staysLying = app().pf.isSimulator;
    // In the simulator a lying dot can be picked up again. On a device the touch is passed on, so
    // the tracker below can make a dot of its own.
    if (event.phase == TouchPhase::began) {
        if (staysLying) touches().setFocus(mark, event.id);
        return staysLying;
    }
    const auto dot = std::ranges::find(dots_, &mark, [](const Dot& each) { return each.mark.get(); });
    if (!event.isFocused || dot == dots_.end()) return false;
    if (event.phase == TouchPhase::moved) {
        dot->place = {event.x, event.y};
        placeOnScreen(mark, dot->place);
        follow();
    } else if (!staysLying) {
        // Any phase other than began and moved lifts the finger, cancelling included.
        removeDot(mark);
    }
    return true;
}

void PinchTracker::removeDot(Circle& mark) {
    // The list may hold the last other reference, so this one keeps the mark alive until it has
    // been removed.
    const Ref<Circle> held = &mark;
    std::erase_if(dots_, [&](const Dot& dot) { return dot.mark == held; });
    held->removeSelf();
    if (!dots_.empty()) measure();
}

Vec2 PinchTracker::centre() const {
    Vec2 sum;
    for (const Dot& dot : dots_) sum = sum + dot.place;
    // Needs at least one dot, or it divides by zero.
    return sum * (1.0 / static_cast<double>(dots_.size()));
}

void PinchTracker::measure() {
    prevCentre_ = centre();
    for (Dot& dot : dots_) dot.arm = dot.place - prevCentre_;
}

void PinchTracker::follow() {
    double turns = 0, ratios = 0;
    int counted = 0;
    for (Dot& dot : dots_) {
        const Vec2 before = std::exchange(dot.arm, dot.place - prevCentre_);
        // A single finger, or an arm too short to measure, adds nothing. With none counted the
        // turn is 0 and the ratio 1, so the object is only moved.
        if (dots_.size() < 2 || std::min(before.length(), dot.arm.length()) < shortestArm) continue;
        turns += degrees(std::atan2(cross(before, dot.arm), ruxi::dot(before, dot.arm)));
        // Right after measure() with fingers at 100 and 200, the arms are 50 each. Moving the
        // second to 220 gives ratios 50 / 50 = 1 and 70 / 50 = 1.4, with a mean of 1.2.
        ratios += dot.arm.length() / before.length();
        ++counted;
    }
    const double turn = counted ? turns / counted : 0, ratio = counted ? ratios / counted : 1;

    DisplayObject& object = *tiedObject_;
    object.scale(ratio, ratio);
    if (object.xScale <= leastZoom || object.xScale >= mostZoom)
        object.xScale = object.yScale = std::clamp(object.xScale, leastZoom, mostZoom);
    const Vec2 now = centre(), before = std::exchange(prevCentre_, now);
    // Only the object's position goes round the centre; its own rotation is left alone.
    placeOnScreen(object, rotateAboutPoint(now + (object.localToContent({}) - before) * ratio, now, turn));
    // Comes last, because the listener reads the new place and zoom.
    onMoved_();
}

}  // namespace ruxi::spare
