#pragma once

#include <optional>
#include <string>

#include "services/server/requests.h"

namespace ruxi::services {

struct ReportOptions {
    std::optional<std::string> detail;
    std::string url;  // empty: the server's own
    OnOutcome onComplete, onBlock;
};

// Tells the maker's server of a fault, and of which build, 20 times a run at most. A report that cannot be
// sent is lost, and without a server none is tried: then nobody is called back.
HttpHandle report(const std::string& kind, const std::string& text, ReportOptions options = {});

// From now on unhandled errors are reported in short form, with the screen's name and no detail.
void registerCrashReporter();

}  // namespace ruxi::services
