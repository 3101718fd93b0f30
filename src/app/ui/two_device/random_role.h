#pragma once

#include <iterator>

#include "app/courses/character.h"
#include "app/courses/role_config.h"
#include "engine/base/random.h"

namespace ruxi::two_device {

// A mixture of that role's variants.
inline Character randomCharacter(const std::string& typeName) {
    return {.typeName = typeName, .combinationKey = Combination(roleFolder(typeName)).randomCombinationKey()};
}

// The same of any role that two can draw.
inline Character randomCharacter() {
    const int last = static_cast<int>(roleConfig().size()) - 1;
    return randomCharacter(std::next(roleConfig().begin(), random().whole(0, last))->first);
}

inline int randomConfigIndex() {
    return random().whole(1, 2);
}

}  // namespace ruxi::two_device
