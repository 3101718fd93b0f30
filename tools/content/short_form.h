#pragma once

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/base/geometry.h"

// What the short sources of scene exports and of levels have in common.

namespace content {

using Json = nlohmann::ordered_json;

// Takes a field out of a record, so that the caller can tell in the end which ones nobody has read.
inline Json take(Json& record, const char* key, Json otherwise = nullptr) {
    if (!record.contains(key)) return otherwise;
    Json value = std::move(record[key]);
    record.erase(key);
    return value;
}

// From [x, y], or from one number for both.
inline ruxi::Vec2 toPoint(const Json& value) {
    return value.is_number() ? ruxi::Vec2{value, value} : ruxi::Vec2{value.at(0), value.at(1)};
}

// A record on top of the style that it names under "like".
inline Json styled(Json record, const Json& styles) {
    const Json like = take(record, "like");
    if (like.is_null()) return record;
    if (!styles.contains(like)) throw std::runtime_error("there is no style " + like.dump());
    Json whole = styles[like.get<std::string>()];
    whole.merge_patch(record);
    return whole;
}

}  // namespace content
