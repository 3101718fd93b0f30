#pragma once

#include <span>

#include "engine/base/random.h"
#include "strokes/brush/base_brush.h"

namespace ruxi {

// The dabs of a brush along a line. All random values are stored in them, so repainting gives the
// same picture.
StampBatch stampsAlong(const BaseBrush& brush, std::span<const Vec2> samples, Random& random);

// The one dab of a tap.
StampBatch stampAt(const BaseBrush& brush, Vec2 place, Random& random);

}  // namespace ruxi
