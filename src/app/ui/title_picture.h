#pragma once

#include <string>

#include "engine/app/facts.h"

namespace ruxi {

// The program's name as cut-out letters, for the language of this device.
inline std::string titlePicture() {
    const char* name = languageCode().starts_with("zh_") ? "title-zh" : "title";
    return std::string("assets/images/scene/home/") + name + ".png";
}

}  // namespace ruxi
