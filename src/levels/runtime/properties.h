#pragma once

#include "lib/game/values.h"

namespace ruxi::levels {

enum class PropertyType { number, text, flag };

// One key that an action knows. Write it with the functions below.
struct Property {
    std::string_view name;
    PropertyType type = PropertyType::text;
    Value fallback;           // never tested against the limits
    double min = 0, max = 0;  // of a number, or of a text's length
    bool isRequired = false;

    Property required() const { return {name, type, fallback, min, max, true}; }
};
using Schema = std::vector<Property>;

// `{}` is no default. Whole numbers are not told from others.
inline Property numberProperty(std::string_view name, Value fallback, double min, double max) {
    return {name, PropertyType::number, std::move(fallback), min, max};
}
inline Property textProperty(std::string_view name, Value fallback = "", double min = 0, double max = 10000) {
    return {name, PropertyType::text, std::move(fallback), min, max};
}
inline Property flagProperty(std::string_view name, Value fallback) {
    return {name, PropertyType::flag, std::move(fallback)};
}

// A given value as the property's type; none where the default applies. Beyond the limits, or no number
// where one is wanted, it is a ProgramError that names the target. A function passes as a text.
Value parseProperty(const Property& property, const Value& given, const DisplayObject& target);

// What a text outside the schema stands for: "int#3", "float#0.5", "bool#true", "$variable" or itself.
Value extensionValue(const std::string& text, const Values& variables);

}  // namespace ruxi::levels
