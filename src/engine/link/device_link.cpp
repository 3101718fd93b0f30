#include "engine/link/device_link.h"

#include "engine/base/random.h"

namespace ruxi {

std::string newDeviceId() {
    return Random().id(12);
}

}  // namespace ruxi
