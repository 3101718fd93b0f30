/*
 * Loads the id of this installation or makes one, and hands it to the parts that use it. create
 * builds the object once a run, and the constructor does the work in a fixed order: the id is
 * settled and put into the network settings before an install report is added.
 */
#include "services/reports/install_id.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

#include "engine/base/random.h"
#include "engine/files/file.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "services/json_fields.h"
#include "services/one_per_run.h"
#include "services/reports/crash_reporter.h"
#include "services/reports/usage_reports.h"

namespace ruxi::services {

namespace {

const char* const fileName = "install_id";

std::string newId() {
    const LocalTime now = localTime(wallTimeMs() / 1000);
    char hour[48];
    // The 5th of March 2024 at 7 o'clock gives 24030507; the padding keeps the length at eight
    // digits.
    std::snprintf(hour, sizeof hour, "%02d%02d%02d%02d", now.year % 100, now.month, now.day, now.hour);
    return "V2" + std::string(hour) + random().hexId() + "_UV" + std::to_string(app().settings.uuid_flag);
}

int versionOf(const std::string& id) {
    int version = 1;
    const std::size_t mark = id.rfind("_UV");
    // An ending of _UV3 gives 3. Without the mark, or without a number after it, version stays 1,
    // and a 0 is raised to 1.
    if (mark != id.npos) std::from_chars(id.data() + mark + 3, id.data() + id.size(), version);
    return std::max(1, version);
}

// The server's answer to the install report tells it; it is looked for until it has come.
void addInstallDateHeader(NetworkConfig& network) {
    // This wraps the generator set before, so that one must be in place already. Once found, the
    // date is kept in the lambda and the record is not read again.
    network.genHeaders = [others = network.genHeaders, date = std::string()]() mutable {
        RequestHeaders headers = others();
        if (date.empty()) date = idOf(loadObject("install_response"), "msg");
        if (!date.empty()) headers["x-ruxi-install_date"] = date;
        return headers;
    };
}

}  // namespace

const InstallId& InstallId::create() {
    return onePerRun<InstallId>();
}

InstallId::InstallId() {
    const Json saved = Data.loadJson(fileName).value_or(Json());
    if (saved.is_string()) uuid = saved.get<std::string>();
    // An id of another form is replaced and counts as a first install, just like none at all.
    isFirstInstall = !uuid.starts_with("V2");
    if (isFirstInstall) uuid = newId();
    uuidVersion = versionOf(uuid);
    crashReporter->setUserIdentifier(uuid);

    app().config.network.installId = uuid;
    addInstallDateHeader(app().config.network);
    Report& reports = Report::start();
    // A server that was named later hears of it too.
    if (isFirstInstall || !Data.existsCompatibly("install_response")) reports.add(Report::INSTALL);
    // Saving also enciphers a plain file that an older version left.
    if (isFirstInstall || fileExists(fileName)) Data.save(fileName, uuid);
}

}  // namespace ruxi::services
