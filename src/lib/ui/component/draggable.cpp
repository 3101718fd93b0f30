#include "lib/ui/component/draggable.h"

#include "lib/ui/axis.h"

namespace ruxi::component {

void Draggable::begin(TouchEvent& event) {
    place_ = {event.x, event.y};
    DragEvent drag{event, target()};
    options_.onBegan(drag);
}

void Draggable::move(TouchEvent& event) {
    const Vec2 way = wayInParent(target(), Vec2{event.x, event.y} - place_);
    place_ = {event.x, event.y};
    if (options_.autoMove) target().translate(way.x, way.y);
    DragEvent drag{event, target(), way.x, way.y};
    options_.onMoved(drag);
}

void Draggable::end(TouchEvent& event) {
    DragEvent drag{event, target()};
    (event.phase == TouchPhase::ended ? options_.onEnded : options_.onCancelled)(drag);
}

void Draggable::cancel() {
    if (!isFocused()) return;
    disable();
    enable();
    TouchEvent event;
    event.phase = TouchPhase::cancelled;
    event.target = &target();
    end(event);
}

}  // namespace ruxi::component
