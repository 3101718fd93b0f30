#include "engine/files/json_member.h"

#include <algorithm>

namespace ruxi {

const Json& memberOf(const Json& object, const char* key) {
    static const Json none;
    const auto member = object.find(key);  // end() for anything but an object
    return member == object.end() ? none : *member;
}

std::string textOr(const Json& value, std::string otherwise) {
    return value.is_string() ? value.get<std::string>() : std::move(otherwise);
}

double numberOr(const Json& value, double otherwise) {
    return value.is_number() ? value.get<double>() : otherwise;
}

std::string textOf(const Json& object, const char* key, std::string otherwise) {
    return textOr(memberOf(object, key), std::move(otherwise));
}

double numberOf(const Json& object, const char* key, double otherwise) {
    return numberOr(memberOf(object, key), otherwise);
}

std::string idOf(const Json& object, const char* key) {
    const Json& value = memberOf(object, key);
    return value.is_number() ? encodeJson(value) : textOr(value, "");
}

namespace strict {

std::string textOf(const Json& object, const char* key) {
    return memberOf(object, key).get<std::string>();
}

std::string textOr(const Json& object, const char* key, const std::string& otherwise) {
    const Json& value = memberOf(object, key);
    return value.is_null() ? otherwise : value.get<std::string>();
}

double numberOr(const Json& object, const char* key, double otherwise) {
    const Json& value = memberOf(object, key);
    return value.is_null() ? otherwise : value.get<double>();
}

int intOr(const Json& object, const char* key, int otherwise) {
    return static_cast<int>(std::clamp(numberOr(object, key, otherwise), -1e9, 1e9));
}

bool boolOr(const Json& object, const char* key, bool otherwise) {
    const Json& value = memberOf(object, key);
    return value.is_null() ? otherwise : value.get<bool>();
}

std::vector<double> numbersOf(const Json& object, const char* key) {
    const Json& list = memberOf(object, key);
    return list.is_null() ? std::vector<double>() : list.get<std::vector<double>>();
}

}  // namespace strict

}  // namespace ruxi
