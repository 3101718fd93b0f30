#pragma once

#include <string>

namespace ruxi {

// What differs by the store that the build is made for.

// Throws when the build names a store that the program does not know.
const std::string& getTargetStore();
bool checkIfNeedsAgreementAndPrivacyPopup();  // before the first screen of the first run
bool checkIfNeedsComplaintEntry();            // on the home screen

}  // namespace ruxi
