#pragma once

#include "engine/base/geometry.h"
#include "lib/system/screen.h"

namespace ruxi {

// How far the buttons in the upper corners of a screen lie from its edges, by their
// middle, and from each other.
inline constexpr double cornerInset = 116, cornerStep = 200;

// The place of a button there: the first one in the corner, the next ones beside it.
inline Vec2 leftCorner(int index = 0) {
    return {screen().L + cornerInset + index * cornerStep, screen().T + cornerInset};
}
inline Vec2 rightCorner(int index = 0) {
    return {screen().R - cornerInset - index * cornerStep, screen().T + cornerInset};
}

}  // namespace ruxi
