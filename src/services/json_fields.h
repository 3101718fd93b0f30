#pragma once

#include <string>

#include "engine/files/json_member.h"

// Members of objects that came from a server or a saved file: anything may stand there.

namespace ruxi::services {

// Empty when it is no text.
std::string textOf(const Json& object, const char* key);
// The same, but a number becomes its digits.
std::string idOf(const Json& object, const char* key);
double numberOf(const Json& object, const char* key, double otherwise = 0);

// The object that a text or a saved file holds; an empty one when it holds none.
Json decodeObject(std::string_view text);
Json loadObject(const std::string& name);

}  // namespace ruxi::services
