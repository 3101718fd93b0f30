#pragma once

#include <functional>
#include <string>

#include "lib/system/callback.h"

namespace ruxi {

struct Options;

struct ErrorReport {
    std::string content;  // what went wrong, and what was running
    std::string detail;   // on which screen, and the last operation on saved data
};

// The screen that a report names: "main" before the first one.
std::string reportedScene();

// What start-up asks of services that it does not know. With these defaults
// nobody is asked, nothing is sent, no game is continued.
struct StartServices {
    // Asks for agreement before the first run, where the store wants that, and calls `then` when
    // it is given.
    std::function<void(std::function<void()> then)> askAgreement = [](const std::function<void()>& then) {
        then();
    };
    Callback<> openInstallId;                  // names this installation, and begins to tell of its use
    Callback<const ErrorReport&> reportError;  // to the maker's server
    // Returns whether another device handed over a game, and that goes on from here.
    std::function<bool()> onContinue = [] { return false; };
    Callback<> openCaptureTool;  // takes pictures of the screen, for developers
};

// Takes the program from its start to its first screen: the configuration, the gate, the logo,
// then `firstScreen`, which ends the logo. A screen named on the command line is opened in its
// place, at once and without the logo. To be called once the engine stands and the screens are
// entered, before it runs. Returns false, with the reason in startFailure(), when the program
// cannot start.
bool startProgram(const Options& options, const std::string& firstScreen, StartServices services = {});

}  // namespace ruxi
