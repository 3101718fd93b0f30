#include "spare/game/camera_draggable.h"

#include <algorithm>

#include "engine/display/shape.h"
#include "spare/touch/mtouch_dragger.h"

namespace ruxi::spare {

Ref<DisplayObject> makeDraggable(Camera& camera, const DisplayObject& target, std::optional<Bounds> bounds,
                                 Vec2 position) {
    if (!target.parent()) throw ProgramError("a camera cannot be dragged by an object without a parent");
    const Ref<Rect> handle =
        createIn<Rect>(*target.parent(), position.x, position.y, target.width(), target.height());
    handle->anchorX = target.anchorX;
    handle->anchorY = target.anchorY;
    handle->isVisible = false;
    // Set apart from visibility, so that the unseen handle can still be touched.
    handle->isHitTestable = true;
    const auto keepInside = [&place = *handle, bounds] {
        if (!bounds) return;
        // The lower bound is applied last, so it wins if the two are crossed.
        place.x = std::max(bounds->xMin, std::min(place.x, bounds->xMax));
        place.y = std::max(bounds->yMin, std::min(place.y, bounds->yMax));
    };
    component::add<MTouchDragger>(*handle, {.share = -1, .onMoved = keepInside});
    // The hook holds a reference to the handle until the view goes.
    camera.getView()->addRemovalHook([handle] { handle->removeSelf(); });
    camera.setFocus(handle);
    return handle;
}

}  // namespace ruxi::spare
