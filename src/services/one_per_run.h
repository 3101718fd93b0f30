#pragma once

#include <memory>
#include <typeinfo>

#include "engine/scene/scenes.h"

namespace ruxi::services {

// The one object of a class, made on first use. It goes with the engine, so that a test
// begins anew.
template <class T, class... Args>
T& onePerRun(Args&&... args) {
    std::any& slot = scenes().variable(typeid(T).name());
    if (!slot.has_value()) slot = std::make_shared<T>(std::forward<Args>(args)...);
    return *std::any_cast<std::shared_ptr<T>&>(slot);
}

}  // namespace ruxi::services
