#pragma once

#include <span>

#include "engine/display/mesh.h"
#include "strokes/brush/base_brush.h"

// Marks of a brush as display objects, for where there is no canvas to take dabs.
namespace ruxi {

// A soft disc of the brush's size and colour; in erase mode it erases.
Ref<Rect> createDisplayObject(const BaseBrush& brush, Group& parent, Vec2 place);

// A whole stroke as one mesh, at the origin of a group. To lay it onto the points, move it by its vertex
// offset. All dabs show one frame of the tip, in one colour. Nothing when the points give no dabs.
Ref<Mesh> drawPointsDirectly(std::span<const Vec2> points, const BaseBrush& brush, Group& group);
// The same with a dab at each of the given places.
Ref<Mesh> drawMeshPointsDirectly(std::span<const Vec2> samples, const BaseBrush& brush, Group& group);

}  // namespace ruxi
