#pragma once

#include <functional>
#include <string>

#include "engine/display/group.h"

namespace ruxi::devtools {

// A yellow card, 276 by 110, that shows its name and is found by it.
Ref<Group> addTrialButton(Group& parent, const std::string& name, Vec2 place, std::function<void()> onTap);

}  // namespace ruxi::devtools
