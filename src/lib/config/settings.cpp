/*
 * Turns a JSON settings file into Settings in three steps: the whole file is read as text, the
 * text is parsed into one object, and the known names are copied over the defaults. Each step
 * throws ProgramError at the first fault. readSettings() catches it and refuses the start with the
 * reason, so a caller sees an empty optional and no half-filled settings.
 */
#include "lib/config/settings.h"

#include <fcntl.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>

#include "engine/base/error.h"
#include "engine/base/start_failure.h"
#include "engine/files/descriptor.h"
#include "engine/files/json.h"
#include "lib/config/store.h"

namespace ruxi {

namespace {

// All of these throw ProgramError with the cause. They say where a fault is, but never
// quote the file: the text around may be a key.

std::string readText(const std::string& path) {
    const Descriptor file(path, O_RDONLY);
    if (!file.isOpen()) throw ProgramError(std::strerror(errno));
    const std::optional<std::uint64_t> size = file.size();
    if (!size) throw ProgramError("it is not a plain file");
    const std::optional<std::string> text = file.read(0, *size);
    if (!text) throw ProgramError(std::strerror(errno));
    return *text;
}

std::string placeIn(std::string_view text, std::size_t offset) {
    const std::string_view before = text.substr(0, offset);
    // Without a newline rfind() gives npos, and adding 1 wraps it to 0, the start of the text.
    const std::size_t lineStart = before.rfind('\n') + 1;
    return "line " + std::to_string(std::ranges::count(before, '\n') + 1) + ", column " +
           std::to_string(before.size() - lineStart + 1);
}

Json parse(const std::string& text) {
    const JsonResult json = decodeJson(text);
    // The place to report when decoding fails. The max() keeps an end of 0 from wrapping round to
    // a huge offset.
    const std::size_t lastRead = std::max<std::size_t>(json.end, 1) - 1;
    // Settings behind a brace that closes too early would be silently ignored.
    const std::size_t fault = json ? text.find_first_not_of(" \t\r\n", json.end) : lastRead;
    // For decoded text, npos means that nothing but white space follows the value.
    if (fault != std::string::npos) throw ProgramError("it is not valid JSON at " + placeIn(text, fault));
    if (!json.value->is_object()) throw ProgramError("it is not a JSON object");
    return *json.value;
}

// A name that the object lacks leaves the value untouched, which is how the defaults of Settings
// survive.
template <class T>
void take(const Json& json, const char* name, T& value) {
    try {
        if (json.contains(name)) value = json.at(name).get<T>();
    } catch (const Json::type_error&) {
        throw ProgramError(std::string("the value of ") + name + " is of the wrong kind");
    }
}

// Names that are not listed here are ignored, so a misspelt one has no effect and no message.
Settings settingsOf(const Json& json) {
    Settings settings;
    take(json, "server", settings.server);
    take(json, "apiKey", settings.apiKey);
    take(json, "archiveKey", settings.archiveKey);
    take(json, "savedDataKey", settings.savedDataKey);
    take(json, "digestPrefix", settings.digestPrefix);
    take(json, "link", settings.link);
    take(json, "store", settings.store);
    take(json, "supportMail", settings.supportMail);
    take(json, "website", settings.website);
    take(json, "buildServer", settings.buildServer);
    take(json, "courseServer", settings.courseServer);
    take(json, "uuid_flag", settings.uuid_flag);
    take(json, "editLimit", settings.editLimit);
    take(json, "downloadLimit", settings.downloadLimit);
    take(json, "uploadLimit", settings.uploadLimit);
    take(json, "updateLimitTime", settings.updateLimitTime);
    take(json, "debug", settings.debug);
    take(json, "testMode", settings.testMode);
    // Refused here, at the start, rather than by a throw from getTargetStore() later on.
    if (!settings.store.empty() && !isKnownStore(settings.store))
        throw ProgramError("it names an unknown store");
    // "host/api" becomes "host/api/". An empty address must stay empty, because that means there
    // is no server.
    for (std::string* address : {&settings.server, &settings.buildServer, &settings.courseServer})
        if (!address->empty() && !address->ends_with('/')) *address += '/';
    return settings;
}

}  // namespace

std::optional<Settings> readSettings(const std::string& path) {
    try {
        return settingsOf(parse(readText(path)));
    } catch (const ProgramError& error) {
        refuseStart("cannot read the settings file " + path + ": " + error.what());
        return std::nullopt;
    }
}

std::string userSettingsPath() {
    const char* folder = std::getenv("XDG_CONFIG_HOME");
    const char* home = std::getenv("HOME");
    // A relative XDG_CONFIG_HOME is ignored like an unset one. With HOME as /home/u the result is
    // /home/u/.config/ruxi-pintamo/settings.json.
    const std::string base = folder && *folder == '/' ? folder : std::string(home ? home : "") + "/.config";
    return base + "/ruxi-pintamo/settings.json";
}

}  // namespace ruxi
