#include "services/reports/usage_reports.h"

#include <algorithm>

#include "engine/device/events.h"
#include "engine/files/preferences.h"
#include "engine/time/clock.h"
#include "lib/storage/data_manager.h"
#include "services/json_fields.h"
#include "services/one_per_run.h"
#include "services/server/requests.h"

namespace ruxi::services {

namespace {

const char* const reportCache = "report.cache";
constexpr double retryTime = 7201 * tickTime;

bool isInstall(const Json& item) {
    return textOf(item, "type") == Report::INSTALL;
}

std::vector<Json> cachedItems() {
    const Json list = Data.loadJson(reportCache).value_or(Json::array());
    std::vector<Json> items;
    if (list.is_array())
        std::ranges::copy_if(list, std::back_inserter(items),
                             [](const Json& item) { return item.is_object(); });
    return items;
}

// The file never holds two install reports.
void cache(const Json& item) {
    std::vector<Json> items = cachedItems();
    if (isInstall(item) && std::ranges::any_of(items, isInstall)) return;
    items.push_back(item);
    Data.save(reportCache, items);
}

template <class Predicate>
void dropFromCache(Predicate isDropped) {
    std::vector<Json> items = cachedItems();
    if (std::erase_if(items, isDropped) > 0) Data.save(reportCache, items);
}

}  // namespace

Report& Report::start() {
    return onePerRun<Report>();
}

Report::Report() : storeReferrer_(preferenceText("store_referrer")) {
    if (!hasServer()) return;
    loadCache();
    timerMgr_.setInterval(retryTime, [this] { loadCache(); });
    systemEvents_ = systemEvents().subscribe([this](SystemEvent event) {
        if (event == SystemEvent::applicationExit) std::ranges::for_each(std::exchange(pending_, {}), cache);
    });
}

void Report::add(const std::string& kind, Json content) {
    if (!hasServer() || (kind != INSTALL && kind != R_TEST)) return;
    if (content.is_object()) content.erase("source");
    if (content.is_object() && !storeReferrer_.empty()) content["source"] = storeReferrer_;
    const Json item{{"type", kind}, {"content", std::move(content)}};
    if (isInstall(item)) {
        cache(item);
        if (std::ranges::any_of(pending_, isInstall) || std::ranges::any_of(inFlight_, isInstall)) return;
    }
    pending_.push_back(item);
    sendSoon();
}

void Report::clearCache() {
    pending_.clear();
    inFlight_.clear();
    Data.save(reportCache, Json::array());
}

void Report::clearLocalCache() {
    inFlight_.clear();
    sendSoon();
}

void Report::loadCache() {
    for (const Json& item : cachedItems()) add(textOf(item, "type"), memberOf(item, "content"));
    dropFromCache([](const Json& item) { return !isInstall(item); });
}

void Report::sendSoon() {
    timerMgr_.setTimeout(0, [this] {
        if (!inFlight_.empty()) return;
        inFlight_ = std::exchange(pending_, {});
        for (const Json& item : inFlight_) post(item);
    });
}

// The queue lasts as long as the engine, and so as long as any request.
void Report::post(const Json& item) {
    const Json content = memberOf(item, "content");
    const auto onEnd = [this, item](const Outcome& outcome) { end(item, outcome); };
    link({.url = urlOf(Endpoint::statReport),
          .body = {{"type", textOf(item, "type")},
                   {"content", content.is_structured() ? encodeJson(content) : ""}},
          .onComplete = onEnd,
          .onBlock = onEnd});
}

void Report::end(const Json& item, const Outcome& outcome) {
    if (const auto sent = std::ranges::find(inFlight_, item); sent != inFlight_.end()) inFlight_.erase(sent);
    if (outcome.isOk() && isInstall(item)) {
        // Whatever it says: this file also tells that the server knows.
        Data.save("install_response", Data.jsonDecode(outcome.answer.body).value_or(Json::object()));
        dropFromCache(isInstall);
    }
    if (!pending_.empty()) sendSoon();
}

}  // namespace ruxi::services
