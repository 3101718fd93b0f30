#pragma once

#include "engine/display/image.h"

namespace ruxi::spare {

// Three splashes of water. Each plays once, when it is told to.
Ref<Sprite> createSpray(Group& parent);
Ref<Sprite> createSpray1(Group& parent);
Ref<Sprite> createSpray2(Group& parent);

}  // namespace ruxi::spare
