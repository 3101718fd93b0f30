#pragma once

#include <string>

namespace ruxi {

// What differs by the store that the build is made for.

bool isKnownStore(const std::string& store);

// The one of the settings. Without one it is the build's, or, once a server is set, one that
// asks for agreement. Throws when the program does not know it.
std::string getTargetStore();
bool checkIfNeedsAgreementAndPrivacyPopup();  // before the first screen of the first run
bool checkIfNeedsComplaintEntry();            // on the home screen

}  // namespace ruxi
