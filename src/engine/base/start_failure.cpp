/*
 * Logs each reason for not starting and gathers them in one string, parted by line breaks.
 */
#include "engine/base/start_failure.h"

#include "engine/base/error.h"

namespace ruxi {

namespace {
std::string reasons;
}

bool refuseStart(const std::string& reason) {
    logLine(reason);
    reasons += (reasons.empty() ? "" : "\n") + reason;
    return false;
}

const std::string& startFailure() {
    return reasons;
}

}  // namespace ruxi
