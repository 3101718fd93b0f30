#pragma once

#include "engine/display/group.h"
#include "lib/system/callback.h"

namespace ruxi::spare {

// For developers: the numbers 1 to 35 over the whole screen. It goes when one is chosen, or is closed.
Ref<Group> createTestLevelList(Callback<int> onChoose);

}  // namespace ruxi::spare
