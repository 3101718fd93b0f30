#include "engine/files/json_member.h"

namespace ruxi {

const Json& memberOf(const Json& object, const char* key) {
    static const Json none;
    const auto member = object.find(key);  // end() for anything but an object
    return member == object.end() ? none : *member;
}

}  // namespace ruxi
