#pragma once

#include <string>

#include "app/car/document/level_info.h"
#include "lib/scenes/scene_info.h"

namespace ruxi {

// What the screens of the car game are opened with.

struct CarDrawParams {
    int pageNo = 1;         // of the screen to return to
    std::string sceneName;  // a course; anything else is a free car
    std::string dataDir;    // of a car to reopen: "data/", its name and "/"
};

struct GameParams {
    int pageNo = 1;        // of the screen to return to
    std::string dataPath;  // the car's folder: "data/", its name and "/"; empty: the newest car
    car::LevelInfo levelInfo{"1"};
};

struct LevelSelectParams {
    int pageNo = 1;        // of the screen to return to
    std::string dataPath;  // the car's folder: "data/", its name and "/"; empty: the newest car
};

}  // namespace ruxi
