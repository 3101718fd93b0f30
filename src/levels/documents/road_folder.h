#pragma once

#include <string>

#include "lib/config/app.h"

namespace ruxi::levels {

// Where the sections of the road lie among the resources.
inline std::string roadFolder() {
    return "assets/levels/road" + app().config.age;
}

}  // namespace ruxi::levels
