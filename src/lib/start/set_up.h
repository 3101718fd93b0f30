#pragma once

namespace ruxi {

struct Options;

// Makes app() anew from the command line and the settings file, and opens resources,
// saved data and sounds. Returns false, with the reason in startFailure() and before
// any saved file is touched, when the settings or the packed resources cannot be read.
bool setUpApp(const Options& options);

}  // namespace ruxi
