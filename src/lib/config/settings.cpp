#include "lib/config/settings.h"

#include <cstdlib>
#include <fstream>
#include <iterator>

#include "engine/files/json.h"
#include "lib/system/logger.h"

namespace ruxi {

namespace {

template <class T>
void take(const Json& json, const char* name, T& value) {
    if (json.contains(name)) value = json.at(name).get<T>();
}

}  // namespace

std::optional<Settings> readSettings(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    const JsonResult json = decodeJson(text);
    if (!json || !json.value->is_object()) {
        // Where, but not what: the text around may be a key.
        Log.error("cannot read the settings file " + path + ": " +
                  (text.empty() ? "it is not there" : "no JSON at byte " + std::to_string(json.end)));
        return std::nullopt;
    }
    Settings settings;
    try {
        take(*json.value, "server", settings.server);
        take(*json.value, "apiKey", settings.apiKey);
        take(*json.value, "archiveKey", settings.archiveKey);
        take(*json.value, "savedDataKey", settings.savedDataKey);
        take(*json.value, "digestPrefix", settings.digestPrefix);
        take(*json.value, "link", settings.link);
        take(*json.value, "debug", settings.debug);
        take(*json.value, "testMode", settings.testMode);
    } catch (const Json::type_error&) {  // its message may quote a key
        Log.error("a value of the settings file " + path + " is of the wrong kind");
        return std::nullopt;
    }
    if (!settings.server.empty() && !settings.server.ends_with('/')) settings.server += '/';
    return settings;
}

std::string userSettingsPath() {
    const char* folder = std::getenv("XDG_CONFIG_HOME");
    const char* home = std::getenv("HOME");
    const std::string base = folder && *folder == '/' ? folder : std::string(home ? home : "") + "/.config";
    return base + "/ruxi-pintamo/settings.json";
}

}  // namespace ruxi
