#pragma once

namespace ruxi::devtools {

// Enters the developers' screens in the registry.
void enterDeveloperScenes();

}  // namespace ruxi::devtools
