/*
 * Stops touches with a listener that answers true to each; coverScreen() puts it on an invisible
 * rectangle that lives as long as the returned pointer.
 */
#include "lib/system/touch_blockers.h"

#include "engine/display/group.h"
#include "engine/display/helpers.h"
#include "engine/display/shape.h"
#include "lib/system/screen.h"

namespace ruxi {

ListenerId blockTouches(DisplayObject& object) {
    return object.addTouchListener([](TouchEvent&) { return true; }, {.isBlocker = true});
}

std::shared_ptr<void> coverScreen() {
    struct Cover {
        Ref<Rect> rect;
        ~Cover() { rect->removeSelf(); }
    };
    const Screen area = screen();
    // Built in place, since a temporary Cover would remove the rectangle when it died. The
    // shared_ptr<void> still runs ~Cover() with its last copy.
    const auto cover = std::make_shared<Cover>(create<Rect>(area.CX, area.CY, area.RW, area.RH));
    cover->rect->isVisible = false;
    cover->rect->isHitTestable = true;
    blockTouches(*cover->rect);
    cancelHeldTouches(stage());
    return cover;
}

}  // namespace ruxi
