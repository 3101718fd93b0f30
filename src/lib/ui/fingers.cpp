/*
 * Stores the last place of each finger and turns one finger's move into the move of their middle.
 */
#include "lib/ui/fingers.h"

#include <algorithm>

#include "engine/display/touches.h"

namespace ruxi {

bool Fingers::has(const TouchId& id) const {
    return std::ranges::count(fingers_, id, &Finger::id) > 0;
}

void Fingers::put(const TouchId& id, Vec2 place) {
    // An id is held only once, since a double entry would make move() divide by too many.
    drop(id);
    fingers_.push_back({id, place});
}

void Fingers::drop(const TouchId& id) {
    std::erase_if(fingers_, [&](const Finger& finger) { return finger.id == id; });
}

void Fingers::keepThoseOf(const DisplayObject& owner) {
    std::erase_if(fingers_, [&](const Finger& finger) { return touches().owner(finger.id) != &owner; });
}

Vec2 Fingers::move(const TouchId& id, Vec2 place) {
    const auto moved = std::ranges::find(fingers_, id, &Finger::id);
    if (moved == fingers_.end()) return {};
    const Vec2 way = place - moved->place;
    moved->place = place;
    // If one of two fingers goes 10, the middle goes 5. An unknown finger moves nothing.
    return way * (1.0 / static_cast<double>(fingers_.size()));
}

}  // namespace ruxi
