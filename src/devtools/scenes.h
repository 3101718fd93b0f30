#pragma once

#include <span>

#include "engine/scene/scene.h"

namespace ruxi::devtools {

struct DeveloperScene {
    const char* name;  // for --scene
    const char* heading;
    const char* text;
    Ref<Scene> (*make)();
};

// Every screen for developers. Rows of one heading stand together.
std::span<const DeveloperScene> developerScenes();

// Enters them in the registry.
void enterDeveloperScenes();

}  // namespace ruxi::devtools
