/*
 * Narrows decoded and loaded JSON to objects, so that callers can look up members without checking
 * first.
 */
#include "services/json_fields.h"

#include "lib/storage/data_manager.h"

namespace ruxi::services {

namespace {

// An array, a number or a null counts as no object, just like a missing value.
Json objectOrEmpty(const std::optional<Json>& value) {
    return value && value->is_object() ? *value : Json::object();
}

}  // namespace

Json decodeObject(std::string_view text) {
    return objectOrEmpty(Data.jsonDecode(text));
}

Json loadObject(const std::string& name) {
    return objectOrEmpty(Data.loadJson(name));
}

}  // namespace ruxi::services
