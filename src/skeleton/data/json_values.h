#pragma once

#include <string>
#include <string_view>

#include "engine/base/colour.h"
#include "engine/files/json_member.h"
#include "skeleton/data/skeleton_data.h"

namespace ruxi {

// Values that only skeleton documents have. They are read strictly, like the others there.
Colour colourOf(const Json& object, const char* key);  // white when missing
ConstraintMix mixOf(const Json& object);

// A position that was looked up; throws `message` and the name when it is -1.
int found(int position, const char* message, const std::string& name);

}  // namespace ruxi
