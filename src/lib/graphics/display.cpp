#include "lib/graphics/display.h"

#include <algorithm>

#include "engine/display/group.h"
#include "engine/display/veil.h"
#include "lib/system/screen.h"

namespace ruxi {

Vec2 getObjectScaleValue(Vec2 size, Vec2 room, ZoomMode mode) {
    if (size.x <= 0 || size.y <= 0) return {1, 1};
    const double x = room.x / size.x, y = room.y / size.y;
    const auto both = [](double factor) { return Vec2{factor, factor}; };
    switch (mode) {
        case ZoomMode::letterBox:
            return both(std::min(x, y));
        case ZoomMode::zoomEven:
            return both(std::max(x, y));
        case ZoomMode::zoomStretch:
            return {x, y};
        case ZoomMode::clamp:
            return both(std::min({1.0, x, y}));
        case ZoomMode::clampToWidth:
            return both(std::min(1.0, x));
        case ZoomMode::clampToHeight:
            return both(std::min(1.0, y));
        case ZoomMode::zoomToWidth:
            return both(x);
        case ZoomMode::zoomToHeight:
            return both(y);
    }
    return {1, 1};
}

void zoomObject(DisplayObject& object, Vec2 room, ZoomMode mode) {
    const Bounds box = object.contentBounds();
    const Vec2 factors = getObjectScaleValue({box.width(), box.height()}, room, mode);
    object.scale(factors.x, factors.y);
}

Ref<Rect> addFullScreenColorBackground(Group& group, const Colour& colour) {
    const Screen area = screen();
    const Ref<Rect> background = createIn<Rect>(group, area.CX, area.CY, area.RW, area.RH);
    background->setFillColor(colour);
    return background;
}

Ref<Rect> addVeil(Group& group, const Colour& colour) {
    return createIn<Veil>(group, screen().bounds(), colour);
}

Ref<Rect> newCircle(Group& parent, double x, double y, double radius, double softness) {
    const Ref<Rect> disc = createIn<Rect>(parent, x, y, 2 * radius, 2 * radius);
    disc->fill.effect = "circle";
    disc->fill.effect.set("softness", softness);
    return disc;
}

}  // namespace ruxi
