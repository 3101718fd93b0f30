#pragma once

#include <optional>
#include <string_view>

#include "engine/time/easing.h"

namespace ruxi {

// For curves that data names: "linear", "inOutSine" …
std::optional<Easing> easingNamed(std::string_view name);

}  // namespace ruxi
