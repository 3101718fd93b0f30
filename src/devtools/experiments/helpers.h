#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/display/group.h"
#include "strokes/brush/base_brush.h"

// What several experiments use.

namespace ruxi::devtools {

inline constexpr Colour black{0, 0, 0}, white{1, 1, 1}, red{1, 0, 0};

// Moves an object so that the middle of what it shows, not its origin, lies in the middle of the screen.
void putInTheMiddle(DisplayObject& object);

// Runs the work, and returns the real time that it took: "1.25 ms".
std::string timeOf(const std::function<void()>& work);

std::shared_ptr<BaseBrush> newBrush(std::string_view preset);
// The outline brush of the courses, at a fifth of its size.
std::shared_ptr<BaseBrush> newThinPen();

// A handle that stands upright on the middle of its base, near the bottom right corner.
struct Lever {
    Ref<DisplayObject> base, handle;
};
Lever addLever(Group& parent);

}  // namespace ruxi::devtools
