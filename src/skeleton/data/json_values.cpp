#include "skeleton/data/json_values.h"

#include <algorithm>

#include "engine/base/error.h"

namespace ruxi {

double numberOr(const Json& object, const char* key, double other) {
    const Json& value = memberOf(object, key);
    return value.is_null() ? other : value.get<double>();
}

int intOr(const Json& object, const char* key, int other) {
    return static_cast<int>(std::clamp(numberOr(object, key, other), -1e9, 1e9));
}

bool boolOr(const Json& object, const char* key, bool other) {
    const Json& value = memberOf(object, key);
    return value.is_null() ? other : value.get<bool>();
}

std::string textOr(const Json& object, const char* key, const std::string& other) {
    const Json& value = memberOf(object, key);
    return value.is_null() ? other : value.get<std::string>();
}

std::string textOf(const Json& object, const char* key) {
    return memberOf(object, key).get<std::string>();
}

std::vector<double> numbersOf(const Json& object, const char* key) {
    const Json& list = memberOf(object, key);
    return list.is_null() ? std::vector<double>() : list.get<std::vector<double>>();
}

Colour colourOr(const Json& object, const char* key) {
    const std::string text = textOr(object, key, "");
    return text.empty() ? Colour() : Colour::fromHex(text);
}

ConstraintMix mixOf(const Json& object) {
    return {numberOr(object, "rotateMix", 1), numberOr(object, "translateMix", 1),
            numberOr(object, "scaleMix", 1), numberOr(object, "shearMix", 1)};
}

int found(int position, const char* message, const std::string& name) {
    if (position < 0) throw ProgramError(message + name);
    return position;
}

}  // namespace ruxi
