#include "lib/ui/component/draggable.h"

#include "engine/input/touches.h"
#include "lib/ui/axis.h"

namespace ruxi::component {

bool Draggable::touch(TouchEvent& event) {
    if (id_ && touches().owner(*id_) != &touchObject()) id_.reset();  // somebody took the touch over
    if (event.phase == TouchPhase::began) return begin(event);
    if (!id_ || *id_ != event.id) return false;
    DragEvent drag{event};
    if (event.phase == TouchPhase::moved) {
        const Vec2 way = wayInParent(target(), Vec2{event.x, event.y} - place_);
        place_ = {event.x, event.y};
        drag.dx = way.x;
        drag.dy = way.y;
        if (options_.autoMove) target().translate(way.x, way.y);
        options_.onMoved(drag);
        return true;
    }
    letGo();
    (event.phase == TouchPhase::ended ? options_.onEnded : options_.onCancelled)(drag);
    return true;
}

bool Draggable::begin(TouchEvent& event) {
    if (options_.touchCheck && !options_.touchCheck(event)) return false;
    // A second finger would make the object jump to and fro. It rests.
    if (id_) return true;
    id_ = event.id;
    place_ = {event.x, event.y};
    touches().setFocus(touchObject(), event.id, FocusStrength::firm);
    DragEvent drag{event};
    options_.onBegan(drag);
    return true;
}

void Draggable::cancel() {
    if (!id_) return;
    TouchEvent event;
    event.phase = TouchPhase::cancelled;
    event.id = *id_;
    event.target = &target();
    touch(event);
}

void Draggable::disable() {
    letGo();
    ignore(touchObject());
}

void Draggable::letGo() {
    if (id_ && touches().owner(*id_) == &touchObject()) touches().unsetFocus(*id_);
    id_.reset();
}

}  // namespace ruxi::component
