#pragma once

#include <string>

namespace ruxi {

// Values by name that the program is given at its start. They are not kept in files; unset ones are false or
// empty.
void setPreference(const std::string& name, const std::string& value = "true");
bool isPreferenceOn(const std::string& name);
std::string preferenceText(const std::string& name);

}  // namespace ruxi
