/*
 * Holds the rules of each known store and decides whose rules apply to this run. Both checks look
 * up what getTargetStore() returns, and since that throws for a store outside the table, their
 * at() always finds an entry.
 */
#include "lib/config/store.h"

#include <map>

#include "engine/base/error.h"
#include "lib/config/app.h"
#include "lib/config/build.h"

namespace ruxi {

namespace {

// What an entry leaves out stays false: {true} asks for the agreement alone, {} for neither.
struct Store {
    bool needsAgreement = false;
    bool needsComplaint = false;
};

const std::map<std::string, Store> stores = {
    {"huawei_ohos", {true, true}},
    {"huawei", {true, true}},
    {"xunfei", {true}},
    {"vivo", {true}},
    {"oppo", {true}},
    {"tencent", {true}},
    {"xiaomi", {true}},
    {"samsung", {true}},
    {"legend", {true}},
    {"ruxi", {true}},
    {"bbk", {true}},
    {"honor", {true}},
    {"jdf", {true}},
    {"yxp", {true}},
    {"egame", {true}},
    {"xy", {true}},
    {"onestore", {}},
    {"apple_ios", {}},
    {"apple_macos", {}},
    {"google", {}},
    {"win32", {}},
    {"steam", {}},
    {"ohos", {}},
    {"amazon", {}},
    {"gdsa", {}},
};

}  // namespace

bool isKnownStore(const std::string& store) {
    return stores.contains(store);
}

std::string getTargetStore() {
    const Settings& settings = app().settings;
    // Used only when the settings name no store.
    const std::string usual = settings.server.empty() ? buildIdentity.appstore : "ruxi";
    const std::string store = settings.store.empty() ? usual : settings.store;
    // The build's own store passes this check too, not just one from the settings.
    if (!isKnownStore(store)) throw ProgramError("getTargetStore() return " + store);
    return store;
}

bool checkIfNeedsAgreementAndPrivacyPopup() {
    return stores.at(getTargetStore()).needsAgreement;
}
bool checkIfNeedsComplaintEntry() {
    return stores.at(getTargetStore()).needsComplaint;
}

}  // namespace ruxi
