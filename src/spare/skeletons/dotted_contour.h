#pragma once

#include <string>
#include <vector>

#include "engine/display/image.h"
#include "strokes/brush/base_brush.h"
#include "strokes/shapes/poly.h"

namespace ruxi::spare {

// The outline of a part's picture, which must have a recorded size.
Poly outlineOf(const std::string& imagePath, Ref<DisplayObject> target);
// Points at even distances along an outline, in its own frame.
std::vector<Vec2> pointsAlong(const Poly& outline, double spacing);

// That outline as one picture: dabs of the brush, with gaps as wide as they are.
Ref<Image> addDottedContour(Group& group, const std::string& imagePath, const BaseBrush& brush);
// The same for the outline in a path file, whose origin is the picture's centre.
Ref<Image> createDottedContourByPSD(Group& group, const std::string& pathFile, const BaseBrush& brush);

}  // namespace ruxi::spare
