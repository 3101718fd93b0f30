#pragma once

#include <string>
#include <vector>

#include "engine/base/signal.h"
#include "engine/files/json.h"
#include "lib/system/timer_manager.h"
#include "services/server/outcome.h"

namespace ruxi::services {

// The queue of usage reports. They are sent in batches, one batch at a time.
//
// An install report stands in "report.cache" until the server has accepted it, and is tried
// again every two minutes and at every start. A test report is tried once; it is kept over
// the end of the program only if it had not been sent. Without a server nothing is queued.
class Report {
  public:
    static constexpr const char *INSTALL = "install", *R_TEST = "rtest";

    // The one queue, which begins with what "report.cache" holds.
    static Report& start();
    Report();

    void add(const std::string& kind, Json content = Json::object());
    // Forgets all reports, also those in the file.
    void clearCache();
    // Forgets those on their way, so that the next batch need not wait for them.
    void clearLocalCache();

  private:
    void loadCache();
    void sendSoon();
    void post(const Json& item);
    void end(const Json& item, const Outcome& outcome);

    std::string storeReferrer_;
    std::vector<Json> pending_, inFlight_;
    TimerManager timerMgr_;
    Subscription systemEvents_;
};

}  // namespace ruxi::services
