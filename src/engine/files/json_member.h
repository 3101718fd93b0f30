#pragma once

#include "engine/files/json.h"

namespace ruxi {

// A member of an object. Null when it is missing, or when the value is no object.
// The result refers into the object, so that must not be a temporary.
const Json& memberOf(const Json& object, const char* key);
const Json& memberOf(Json&& object, const char* key) = delete;

}  // namespace ruxi
