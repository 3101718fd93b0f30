#include "services/json_fields.h"

#include "lib/storage/data_manager.h"

namespace ruxi::services {

namespace {

Json objectOrEmpty(const std::optional<Json>& value) {
    return value && value->is_object() ? *value : Json::object();
}

}  // namespace

std::string textOf(const Json& object, const char* key) {
    const Json& value = memberOf(object, key);
    return value.is_string() ? value.get<std::string>() : "";
}

std::string idOf(const Json& object, const char* key) {
    const Json& value = memberOf(object, key);
    return value.is_number() ? encodeJson(value) : textOf(object, key);
}

double numberOf(const Json& object, const char* key, double otherwise) {
    const Json& value = memberOf(object, key);
    return value.is_number() ? value.get<double>() : otherwise;
}

Json decodeObject(std::string_view text) {
    return objectOrEmpty(Data.jsonDecode(text));
}

Json loadObject(const std::string& name) {
    return objectOrEmpty(Data.loadJson(name));
}

}  // namespace ruxi::services
