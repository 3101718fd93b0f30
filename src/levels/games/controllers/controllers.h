#pragma once

#include "levels/games/controllers/controller_base.h"

namespace ruxi::levels {

// Makes the controller of that name in the game's view. Throws unless the table has it.
Ref<ControllerBase> createController(const std::string& typeName, Control& game,
                                     const std::vector<Ref<DisplayObject>>& targets,
                                     const std::string& uiName);

}  // namespace ruxi::levels
