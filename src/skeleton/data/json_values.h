#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/colour.h"
#include "engine/files/json_member.h"
#include "skeleton/data/skeleton_data.h"

namespace ruxi {

// Reads the values of skeleton documents. What has another type than it should
// throws Json::exception.

double numberOr(const Json& object, const char* key, double other);
int intOr(const Json& object, const char* key, int other);
bool boolOr(const Json& object, const char* key, bool other);
std::string textOr(const Json& object, const char* key, const std::string& other);
std::string textOf(const Json& object, const char* key);  // must be there
std::vector<double> numbersOf(const Json& object, const char* key);
Colour colourOr(const Json& object, const char* key);  // white when missing
ConstraintMix mixOf(const Json& object);

// A position that was looked up; throws `message` and the name when it is -1.
int found(int position, const char* message, const std::string& name);

}  // namespace ruxi
