#include "engine/files/preferences.h"

#include <map>

namespace ruxi {

namespace {
std::map<std::string, std::string> preferences;
}

void setPreference(const std::string& name, const std::string& value) {
    preferences[name] = value;
}

bool isPreferenceOn(const std::string& name) {
    return preferenceText(name) == "true";
}

std::string preferenceText(const std::string& name) {
    const auto found = preferences.find(name);
    return found == preferences.end() ? "" : found->second;
}

}  // namespace ruxi
