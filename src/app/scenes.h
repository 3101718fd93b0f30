#pragma once

namespace ruxi {

// Enters the screens of this room in the registry.
void enterScenes();

}  // namespace ruxi
