#pragma once

#include <string>

namespace ruxi {

// Guards the saved files against a mistyped or missing `savedDataKey`, under which they would
// all look damaged. The first key of the settings leaves a check file in the documents folder.
// With any other key, or none, this returns false and gives the reason to refuseStart().
// Deleting that file accepts the change; a damaged one counts as deleted.
bool checkSavedDataKey(const std::string& key);

}  // namespace ruxi
