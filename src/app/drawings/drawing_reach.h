#pragma once

#include <optional>
#include <string>

#include "strokes/records/drawing_info.h"

namespace ruxi {

// The bounds of all that a drawing shows, in design coordinates, but for the width of the strokes. Those in
// its document may be out of date.
std::optional<Bounds> reachOf(const DrawingInfo& info, std::string strokes);
inline constexpr double crayonWidth = 64;

// As large as the room, or larger where the drawing reaches beyond that.
Vec2 sheetAround(const Bounds& reach, Vec2 room);
// How large the sheet of a drawing is. In a game for two the canvas was larger than what the children saw of
// it: there it is `room`, unless the drawing reaches beyond that.
Vec2 sheetOf(const DrawingInfo& info, const std::optional<Bounds>& reach, Vec2 room);

}  // namespace ruxi
