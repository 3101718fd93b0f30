#pragma once

#include <string>
#include <vector>

#include "engine/files/json.h"

namespace ruxi {

// A member of an object. Null when it is missing, or when the value is no object.
// The result refers into the object, so that must not be a temporary.
const Json& memberOf(const Json& object, const char* key);
const Json& memberOf(Json&& object, const char* key) = delete;

// Tolerant readers, for documents in which anything may stand: what is missing or has another
// type counts as `otherwise`.

std::string textOr(const Json& value, std::string otherwise);
double numberOr(const Json& value, double otherwise);
// The same for a member of an object.
std::string textOf(const Json& object, const char* key, std::string otherwise = "");
double numberOf(const Json& object, const char* key, double otherwise = 0);
// A text, or a number as its digits.
std::string idOf(const Json& object, const char* key);

// Strict readers, for documents that are refused when they are faulty: a member of another type
// throws Json::exception, and only a missing one counts as `otherwise`.
namespace strict {

std::string textOf(const Json& object, const char* key);  // throws when it is missing, too
std::string textOr(const Json& object, const char* key, const std::string& otherwise);
double numberOr(const Json& object, const char* key, double otherwise);
int intOr(const Json& object, const char* key, int otherwise);
bool boolOr(const Json& object, const char* key, bool otherwise);
std::vector<double> numbersOf(const Json& object, const char* key);  // none when it is missing

}  // namespace strict

}  // namespace ruxi
