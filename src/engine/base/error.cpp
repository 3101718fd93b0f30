#include "engine/base/error.h"

#include <cstdio>
#include <set>
#include <utility>

#include "engine/base/error_place.h"

namespace ruxi {

namespace {
ErrorListener errorListener;
std::set<std::string> reportedErrors;
bool isReporting = false;
long errorCount = 0;
}  // namespace

void setErrorListener(ErrorListener listener) {
    errorListener = std::move(listener);
    reportedErrors.clear();
}

long unhandledErrorCount() {
    return errorCount;
}

void reportError(const std::string& message) {
    ++errorCount;
    if (isReporting) {
        logLine("error while reporting an error: " + message);
        return;
    }
    const std::string stack = errorPlace();
    if (!reportedErrors.insert(message + stack).second) return;
    logLine("unhandled error: " + message + stack);
    if (!errorListener) return;
    isReporting = true;
    try {
        errorListener({message, stack});
    } catch (const std::exception& error) {
        logLine(std::string("error while reporting an error: ") + error.what());
    } catch (...) {
        logLine("error while reporting an error");
    }
    isReporting = false;
}

void logLine(const std::string& text) {
    std::fprintf(stderr, "%s\n", text.c_str());
}

}  // namespace ruxi
