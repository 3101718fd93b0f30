/*
 * Joins the version and RUXI_REVISION with a hyphen.
 */
#include "lib/config/build.h"

namespace ruxi {

std::string buildName() {
    return buildIdentity.version + "-" + RUXI_REVISION;
}

}  // namespace ruxi
