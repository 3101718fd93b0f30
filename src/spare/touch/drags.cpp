/*
 * Moves objects by the way a finger has come between two events. A slot drag also shows the holder
 * while pieces are held, and on release sends its piece to the slot or to the bottom edge.
 * settle() runs when the flight into the slot is over and counts the piece off.
 */
#include "spare/touch/drags.h"

#include "engine/display/transitions.h"
#include "lib/math/geometry.h"
#include "lib/system/screen.h"
#include "lib/ui/axis.h"

namespace ruxi::spare {

namespace {

constexpr double flightTime = 200;

}  // namespace

Vec2 Drag::takeWay(const TouchEvent& event) {
    const Vec2 now{event.x, event.y};
    // After (10, 5) a touch at (13, 9) gives (3, 4). Each begin() calls this just to set the
    // starting place.
    return now - std::exchange(place_, now);
}

void PlainDrag::begin(TouchEvent& event) {
    takeWay(event);
    options_.onPress(event);
}

void PlainDrag::move(TouchEvent& event) {
    const Vec2 way = takeWay(event);
    target().translate(way.x, way.y);
    options_.onMoved(event);
}

void PlainDrag::end(TouchEvent& event) {
    if (event.phase == TouchPhase::ended) options_.onRelease(event);
}

SlotDrag::SlotDrag(DisplayObject& piece, Options options) : Drag(piece), options_(std::move(options)) {
    // Checked here because end() looks the slot up with at().
    if (!options_.holder->edgeByName.contains(piece.name))
        throw ProgramError("there is no slot for the piece " + piece.name);
}

void SlotDrag::begin(TouchEvent& event) {
    takeWay(event);
    transitions().cancel(options_.holder.get());
    transitions().cancel(&target());
    options_.holder->heldPieces.insert(target().name);
    options_.holder->alpha = 1;
}

void SlotDrag::move(TouchEvent& event) {
    const Vec2 way = wayInParent(target(), takeWay(event));
    target().translate(way.x, way.y);
    isPlaySound_ = true;
}

void SlotDrag::disable() {
    Drag::disable();
    endHold();
}

void SlotDrag::endHold() {
    SlotHolder& holder = *options_.holder;
    // Another piece still held keeps the holder visible. A second call for the same piece erases
    // nothing and so changes nothing.
    if (holder.heldPieces.erase(target().name) && holder.heldPieces.empty()) holder.alpha = 0;
    isPlaySound_ = false;
}

void SlotDrag::end(TouchEvent&) {
    endHold();
    const Vec2 place = target().localToContent({});
    const Bounds& slot = options_.holder->edgeByName.at(target().name);
    // Set before the flight, so that touches can't start a new drag during it.
    isDead_ = slot.contains(place);
    // The callback's Ref keeps this drag alive until the piece arrives.
    if (isDead_) return sendTo(slot.centre(), [self = Ref<SlotDrag>(this)] { self->settle(); });

    const Vec2 half{options_.originalW / 2, options_.originalH / 2};
    // The box round the piece gives the sideways shift that keeps it wholly on the screen.
    const Bounds box{place.x - half.x, place.y - half.y, place.x + half.x, place.y + half.y};
    sendTo({place.x + clampBoxInToBox(box, screen().bounds()).x, screen().B - half.y});
}

void SlotDrag::sendTo(Vec2 contentPlace, Callback<> onArrival) {
    const Vec2 way = wayInParent(target(), contentPlace - target().localToContent({}));
    transitions().add(&target(),
                      {.time = flightTime, .x = way.x, .y = way.y, .delta = true, .onComplete = onArrival});
}

void SlotDrag::settle() {
    if (options_.tiedEdge) options_.tiedEdge->isVisible = false;
    disable();
    if (--options_.holder->count == 0) options_.onAllPlaced();
}

}  // namespace ruxi::spare
