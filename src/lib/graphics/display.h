#pragma once

#include "engine/display/shape.h"

namespace ruxi {

// How something is scaled to fit an area.
enum class ZoomMode {
    letterBox,  // the largest size that fits whole
    zoomEven,   // the smallest size that covers the area
    zoomStretch,
    clamp,  // like letterBox, but never enlarged
    clampToWidth,
    clampToHeight,
    zoomToWidth,
    zoomToHeight,
};

// The factors on both axes that make a size fit. 1 where there is nothing to scale.
Vec2 getObjectScaleValue(Vec2 size, Vec2 room, ZoomMode mode = ZoomMode::letterBox);
// Scales an object so that it fits, as large as it is on the screen now.
void zoomObject(DisplayObject& object, Vec2 room, ZoomMode mode = ZoomMode::letterBox);

// A rectangle over the whole usable area.
Ref<Rect> addFullScreenColorBackground(Group& group, const Colour& colour);

// One that dims what lies behind it, in a wide window also beside the screen.
Ref<Rect> addVeil(Group& group, const Colour& colour);

// A white disc whose rim fades over `softness` of its diameter.
Ref<Rect> newCircle(Group& parent, double x, double y, double radius, double softness = 0.05);

}  // namespace ruxi
