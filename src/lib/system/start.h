#pragma once

#include <string>

namespace ruxi {

struct Options;

// Takes the program from its start to its first screen: the configuration, the
// gate, the logo, then `firstScreen`, which ends the logo. A screen named on the
// command line is opened in its place, at once and without the logo. To be called
// once the engine stands and the screens are entered, before it runs. Answers
// false, with a log line, when the options cannot be followed.
bool startProgram(const Options& options, const std::string& firstScreen);

}  // namespace ruxi
