/*
 * Gathers the places of unhandled touches into strokes, has them classified, and can draw a fading
 * trail under the finger. Touches arrive through the subscription made in build(); their points
 * wait until the release or, with timerFlag, until a timer tick turns them into a tag in
 * resultList. The trail keeps its own path and takes no part in the classification. The
 * subscription and the timer both call back into the object, so onRemove() ends them.
 */
#include "spare/touch/gesture.h"

#include "engine/base/random.h"
#include "engine/display/shape.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::spare {

namespace {

constexpr const char* tailColours[] = {"#e49163", "#ffd400", "#feba43", "#92b95f", "#82ceeb",
                                       "#009edd", "#6579c4", "#ea5c78", "#db4529"};
constexpr double curveSpacing = 10, straightSpacing = 2, leastStraight = 8;
constexpr double checkPeriod = 500;

}  // namespace

void GestureTail::begin(Vec2 finger) {
    path_ = MidpointPath(finger);
    const Colour colour = Colour::fromHex(random().pick(tailColours));
    for (const Ref<DisplayObject>& object : children())
        if (const Ref<Shape> shape = object.as<Shape>()) shape->setFillColor(colour);
}

void GestureTail::drawBezierTail(Vec2 finger) {
    if (!path_.hasMovedTo(finger)) return;
    for (const Vec2 place : path_.advance(finger, curveSpacing)) drop(place);
}

void GestureTail::drawTail(Vec2 finger) {
    path_.currP = finger;
    const Vec2 start = path_.lastP;
    const double length = distance(start, finger);
    // A short way leaves lastP where it was, so slow moves add up until they exceed 8 units. A way
    // of 10 drops shapes at 1, 3, 5, 7 and 9, and the next one starts from 9.
    if (length <= leastStraight) return;
    for (double way = 1; way <= length; way += straightSpacing) {
        path_.lastP = start + (finger - start) * (way / length);
        drop(path_.lastP);
    }
}

void GestureTail::drop(Vec2 place) {
    if (count() == 0) return;
    // The shapes form a ring: with five of them, the sixth drop takes the first again. The
    // remainder is taken here too, since the group may have shrunk since the last drop.
    const Ref<DisplayObject> object = child(next_ % count());
    next_ = (next_ + 1) % count();
    // A reused shape may still be fading, and that transition would go on changing its scale and
    // alpha.
    transitions().cancel(object.get());
    object->x = place.x;
    object->y = place.y;
    object->xScale = object->yScale = 1;
    object->alpha = 0.8;
    transitions().add(object, {.time = 300, .xScale = 0.1, .yScale = 0.1, .alpha = 0});
}

void Gesture::build() {
    tail_ = createIn<GestureTail>(*this);
    if (options_.isText) setText();
    if (options_.timerFlag) timerMgr.setInterval(checkPeriod, [this] { checkGesture(); });
    touches_ = touches().unhandled().subscribe([this](TouchEvent& event) {
        if (!isPaused_) touch(event);
        return false;
    });
}

void Gesture::onRemove() {
    touches_.reset();
    timerMgr.cancelAll();
    resultList.clear();
    reset();
}

void Gesture::setText(std::optional<Vec2> place) {
    if (!text_) text_ = createIn<Text>(*this, {.text = "Gesture:", .size = 72, .colour = {1, 0, 0}});
    text_->x = place ? place->x : screen().CX;
    text_->y = place ? place->y : screen().CY;
}

void Gesture::checkGesture() {
    // With the timer, a lone point is kept and joins those that come before the next tick.
    if (points_.size() < 2) return;
    resultList.push_back(classifyGesture(points_));
    if (text_) text_->setText("Gesture: " + std::string(nameOf(resultList.back())));
    reset();
}

void Gesture::touch(const TouchEvent& event) {
    const Vec2 point{event.x, event.y};
    if (event.phase == TouchPhase::began) {
        points_.push_back(point);
        if (options_.openGestureTail) tail_->begin(tail_->contentToLocal(point));
    } else if (event.phase == TouchPhase::moved) {
        points_.push_back(point);
        if (options_.openGestureTail) tail_->drawBezierTail(tail_->contentToLocal(point));
        if (!options_.openGestureAudio.empty()) SoundLoader.playIfNotPlaying(options_.openGestureAudio);
    } else if (event.phase == TouchPhase::ended && !options_.timerFlag) {
        checkGesture();
        reset();  // the lone point of a tap would bend the next stroke
    }
}

}  // namespace ruxi::spare
