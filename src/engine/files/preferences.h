#pragma once

#include <string>

namespace ruxi {

// What the host of the program tells it at start, by name; nothing of it is kept
// in files. Unset ones are false or empty.
void setPreference(const std::string& name, const std::string& value = "true");
bool isPreferenceOn(const std::string& name);
std::string preferenceText(const std::string& name);

}  // namespace ruxi
