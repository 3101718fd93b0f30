#pragma once

#include <functional>
#include <string>

#include "engine/display/shape.h"

namespace ruxi::devtools {

// A yellow card, 276 by 110, that shows its name and is found by it.
Ref<Group> addTrialButton(Group& parent, const std::string& name, Vec2 place, std::function<void()> onTap);
// A plain coloured square that is a button.
Ref<Rect> addSquareButton(Group& parent, const std::string& name, Vec2 place, double side,
                          const Colour& colour, std::function<void()> onTap);

}  // namespace ruxi::devtools
