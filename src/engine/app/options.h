#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/link/reach.h"

namespace ruxi {

// What the program was started with.
struct Options {
    bool headless = false;      // no window; pictures are drawn only when somebody looks
    int width = 0, height = 0;  // of the window in pixels; 0: as the work area allows
    std::string home;           // folder for all that the program writes; empty: the usual places
    std::optional<std::uint64_t> seed;
    std::string scene;       // the screen to open first
    std::string settings;    // a settings file in place of the user's own
    bool simulator = false;  // show the layouts of other devices, by the shape of the window
    bool monitor = false;    // wait to serve as the big screen of another device
    std::string play;        // a file of actions, "-" for standard input
    bool help = false;

    std::optional<Reach> link;
    std::string linkGroup = "all";  // copies find only those of their own group
    std::string deviceId;           // empty: a random one
    // Of a new window: the copy that started it, and the port where that takes calls.
    std::string openerId;
    std::uint16_t openerPort = 0;
};

// Reads the command line. Nothing, and a line on the error stream, when it is invalid.
std::optional<Options> readOptions(const std::vector<std::string>& arguments);

extern const char* const optionsHelp;

}  // namespace ruxi
