#pragma once

namespace ruxi {

struct Options;

// Makes app() anew from the command line and the settings file, and opens resources,
// saved data and sounds. Returns false when a file that was asked for cannot be used.
bool setUpApp(const Options& options);

}  // namespace ruxi
