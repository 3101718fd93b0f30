#pragma once

#include <string>

#include "engine/files/json_member.h"

namespace ruxi::services {

// The object that a text or a saved file holds; an empty one when it holds none.
Json decodeObject(std::string_view text);
Json loadObject(const std::string& name);

}  // namespace ruxi::services
