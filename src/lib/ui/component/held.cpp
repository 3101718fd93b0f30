#include "lib/ui/component/held.h"

#include "engine/display/touches.h"

namespace ruxi::component {

bool Held::touch(TouchEvent& event) {
    if (id_ && !isHolding()) id_.reset();  // somebody took the touch over
    if (event.phase == TouchPhase::began) {
        if (!accepts(event)) return false;
        if (id_) return true;
        id_ = event.id;
        touches().setFocus(touchObject(), event.id, FocusStrength::firm);
        begin(event);
        return true;
    }
    if (!id_ || *id_ != event.id) return false;
    if (event.phase == TouchPhase::moved) {
        move(event);
    } else {
        letGo();
        end(event);
    }
    return true;
}

void Held::disable() {
    letGo();
    ignore(touchObject());
}

bool Held::isHolding() const {
    return touches().owner(*id_) == &touchObject();
}

void Held::letGo() {
    if (id_ && isHolding()) touches().unsetFocus(*id_);
    id_.reset();
}

}  // namespace ruxi::component
