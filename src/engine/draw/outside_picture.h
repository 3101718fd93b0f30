#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/draw/texture.h"

// Pictures that a server sent. They count as damaged when a side is longer than 4096 pixels.

namespace ruxi {

// May be called beside the main thread.
bool isSoundOutsidePicture(std::string_view encoded);

// Calls `read` and decodes its bytes beside the main thread. `done` comes in a later tick,
// with nothing when they are no picture.
void loadOutsidePicture(std::function<std::string()> read, std::function<void(const Ref<Texture>&)> done);

}  // namespace ruxi
