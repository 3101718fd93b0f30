#pragma once

#include "levels/runtime/action.h"

namespace ruxi::levels {

// Like runs(), for an action whose later runs do nothing.
inline ActionFactory runsOnce(std::function<void(LevelContext&, Action&)> function) {
    return [function](ActionSetup setup) {
        return runs([function, hasRun = false](LevelContext& context, Action& action) mutable {
            if (!std::exchange(hasRun, true)) function(context, action);
        })(std::move(setup));
    };
}

}  // namespace ruxi::levels
