#include "engine/link/device_link.h"

#include "engine/base/random.h"

namespace ruxi {

std::string_view ownIdOf(std::string_view deviceId) {
    return deviceId.substr(0, deviceId.find('@'));
}

std::string_view addressOf(std::string_view deviceId) {
    const std::size_t sign = deviceId.find('@');
    return sign == deviceId.npos ? "" : deviceId.substr(sign + 1);
}

std::string newDeviceId() {
    return Random().id(12);
}

}  // namespace ruxi
