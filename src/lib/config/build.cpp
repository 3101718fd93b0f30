#include "lib/config/build.h"

namespace ruxi {

std::string buildName() {
    return buildIdentity.version + "-" + std::to_string(RUXI_REVISION);
}

}  // namespace ruxi
