#pragma once

#include <functional>

#include "lib/config/config.h"
#include "lib/config/platform.h"
#include "lib/config/settings.h"

namespace ruxi {

struct Options;

// The program's configuration and what it knows of the device.
struct App {
    Config config;
    Platform pf;
    Settings settings;

    // Called after the window was minimised and is back. A screen that must
    // restore something sets it while it is shown, and empties it when it goes.
    std::function<void()> onResumeCustom;
};

App& app();

// For the start of the program: makes it anew from the command line and the
// settings file. Answers false when a file that was asked for cannot be used.
bool setUpApp(const Options& options);

}  // namespace ruxi
