/*
 * Moves a knob along a track and turns its place into a value from 0 to 1. A press on the knob and
 * one on the track end in the same drag: fetchKnob() hands a track press on to the knob, follow()
 * adds the finger's moves, and moveKnob() clamps, stores and reports. setSliderValue() goes round
 * that path and marks the value as fake, so that listeners of onMove can tell the program from a
 * finger.
 */
#include "lib/ui/slider.h"

#include <algorithm>

#include "engine/display/touches.h"
#include "lib/ui/component/draggable.h"

namespace ruxi {

void Slider::build() {
    track_ = createIn<Image>(*this, options_.bottom);
    // No larger than its picture: a child may draw right beside it.
    track_->addTouchListener([this](TouchEvent& event) { return fetchKnob(event); });
    knob_ = new Image(options_.top);
    top = createIn<Group>(*this);
    // Unseen but touchable, so that the knob can be caught beside its picture: with the default
    // range, one of 80 by 80 answers in 140 by 160.
    const Ref<Rect> area = createIn<Rect>(*top, 0, 0, knob_->width() + options_.touchRange.x,
                                          knob_->height() + options_.touchRange.y);
    area->isVisible = false;
    area->isHitTestable = true;
    top->insert(knob_);

    options_.onPress.listenTo(onPress);
    options_.onMove.listenTo(onMove);
    options_.onRelease.listenTo(onRelease);
    const auto release = [this] { onRelease.emit(*this); };
    // autoMove is off because follow() has to keep the knob on its axis and within its travel.
    component::add<component::Draggable>(*top, {.autoMove = false,
                                                .onBegan =
                                                    [this] {
                                                        isFirstMove_ = true;
                                                        onPress.emit(*this);
                                                    },
                                                .onMoved =
                                                    [this](component::DragEvent& event) {
                                                        follow(along(Vec2{event.dx, event.dy}, direction()));
                                                    },
                                                .onEnded = release,
                                                .onCancelled = release});
}

double Slider::travel() const {
    const auto length = [this](const Image& image) {
        return along(boundsInParent(image), direction()).length();
    };
    // A track of 400 and a knob of 80 give 360: the knob's middle goes 180 either way, and its
    // edge 20 past the track's end.
    return length(*track_) - length(*knob_) / 2;
}

// A finger on the track gets hold of the knob, which comes to it.
bool Slider::fetchKnob(TouchEvent& event) {
    if (event.phase != TouchPhase::began) return false;
    const double place = along(contentToLocal({event.x, event.y}), direction());
    touches().send(*top, event);
    if (touches().owner(event.id) != top) return true;  // another finger has it
    // The touch just sent begins a drag, whose onBegan sets this flag. It is cleared afterwards,
    // since the knob comes to the finger here and the next move must count.
    isFirstMove_ = false;
    moveKnob(place);
    return true;
}

// The first move only tells where the finger holds the knob, so that a press on it
// changes nothing.
void Slider::follow(double way) {
    if (!std::exchange(isFirstMove_, false)) moveKnob(placeAlong(*top, direction()) + way);
}

void Slider::moveKnob(double place) {
    place = std::clamp(place, -travel() / 2, travel() / 2);
    placeAlong(*top, direction()) = place;
    const double value = 0.5 + place / travel();
    // Nothing is reported while a finger pulls on past the end. isFake_ then stays as it was, too.
    if (value == value_) return;
    value_ = value;
    isFake_ = false;
    onMove.emit(*this);
}

void Slider::setSliderValue(double value) {
    // Not clamped: the caller keeps to 0 to 1. With a travel of 360, 0.25 puts the knob at -90.
    placeAlong(*top, direction()) = (value - 0.5) * travel();
    value_ = value;
    isFake_ = true;
    onMove.emit(*this);
}

}  // namespace ruxi
