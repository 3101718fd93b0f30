/*
 * Sends fault texts to the server within a budget for the whole run; once registered, a listener
 * feeds unhandled errors into it.
 */
#include "services/reports/error_reports.h"

#include "lib/config/build.h"
#include "lib/start/start.h"
#include "lib/system/logger.h"
#include "services/one_per_run.h"

namespace ruxi::services {

namespace {

struct ReportAllowance {
    int left = 20;
};

}  // namespace

HttpHandle report(const std::string& kind, const std::string& text, ReportOptions options) {
    // A reference, so the calls of a run draw on one count. It drops only when a report is tried:
    // calls without a server leave it as it is.
    int& left = onePerRun<ReportAllowance>().left;
    if (!hasServer() || left == 0) return {};
    --left;
    const std::string url = options.url.empty() ? urlOf(Endpoint::report) : options.url;
    Log.debug("REPORT " + kind + " " + text + " " + url);
    Form form{{"type", kind}, {"content", text + "\nbuild " + buildName()}};
    if (options.detail) form.emplace_back("detail", *options.detail);
    return link(
        {.url = url, .body = std::move(form), .onComplete = options.onComplete, .onBlock = options.onBlock});
}

void registerCrashReporter() {
    setErrorListener([](const ErrorEvent& error) {
        report("error", "SceneName: " + reportedScene() + "\n" + error.message + error.stack);
    });
}

}  // namespace ruxi::services
