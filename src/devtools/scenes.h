#pragma once

namespace ruxi {

// Enters the developers' screens in the registry.
void enterDeveloperScenes();

}  // namespace ruxi
