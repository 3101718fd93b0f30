#include "strokes/drawing/sticker.h"

#include "engine/display/image.h"

namespace ruxi {

void Sticker::build() {
    createIn<Image>(*this, filename);
}

void Sticker::setDraggable(bool isDraggable) {
    removeTouchListener(this);
    if (!isDraggable) return;
    addTouchListener([this](TouchEvent& event) { return onTouch && onTouch(event); }, {.owner = this});
}

AttachmentRecord Sticker::toRecord() const {
    return {.name = name,
            .filename = filename,
            .size = {width(), height()},
            .transform = Placement::of(*this),
            .isParticle = isParticle,
            .isAlarm = isAlarm};
}

}  // namespace ruxi
