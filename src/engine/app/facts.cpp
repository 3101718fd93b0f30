#include "engine/app/facts.h"

#include <sys/statvfs.h>
#include <sys/utsname.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <utility>

#include "engine/base/lower_case.h"
#include "engine/files/folders.h"
#include "engine/time/timers.h"

namespace ruxi {

namespace {

// "pt_BR" of "pt_BR.UTF-8@euro"; English where the user has set nothing.
std::string bareLocale(std::string_view locale) {
    std::string bare(locale.substr(0, locale.find_first_of(".@:")));
    std::ranges::replace(bare, '-', '_');
    return bare.empty() || bare == "C" || bare == "POSIX" ? "en" : bare;
}

std::string userLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value) return value;
    return "";
}

}  // namespace

std::string languageCodeOf(std::string_view locale) {
    const std::string code = lowerCase(bareLocale(locale));
    if (code != "zh" && !code.starts_with("zh_")) return code;
    for (const char* simplified : {"hans", "cn", "sg"})
        if (code.find(simplified) != code.npos) return "zh_hans";
    return "zh_hant";
}

std::string languageCode() {
    // A list of languages goes before the locale, unless there is none at all.
    const std::string locale = userLocale();
    const char* languages = std::getenv("LANGUAGE");
    const bool hasList = languages && *languages && bareLocale(locale) != "en";
    return languageCodeOf(hasList ? languages : locale);
}

std::string countryCode() {
    const std::string locale = bareLocale(userLocale());
    const std::size_t region = locale.rfind('_');
    return region == locale.npos ? "US" : locale.substr(region + 1);
}

std::string deviceModel() {
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    std::string model;
    std::getline(file, model);
    return model.empty() ? "computer" : model;
}

std::string deviceArchitecture() {
    utsname system{};
    return uname(&system) == 0 ? system.machine : "unknown";
}

void askFreeStorage(std::function<void(std::optional<double> megabytes)> answer) {
    const std::optional<std::string> folder = fullPath("");
    struct statvfs disk {};
    std::optional<double> free;
    if (folder && statvfs(folder->c_str(), &disk) == 0)
        free = static_cast<double>(disk.f_bavail) * static_cast<double>(disk.f_frsize) / (1 << 20);
    timers().start(0, [answer = std::move(answer), free] { answer(free); });
}

}  // namespace ruxi
