#pragma once

#include <string>

namespace ruxi {

// What differs by the store that the build is made for.

bool isKnownStore(const std::string& store);

// The store that the settings name. When they name none it is the build's; but once a server is set, it is
// one whose rules ask for agreement. Throws for a store that the program does not know.
std::string getTargetStore();
bool checkIfNeedsAgreementAndPrivacyPopup();  // before the first screen of the first run
bool checkIfNeedsComplaintEntry();            // on the home screen

}  // namespace ruxi
