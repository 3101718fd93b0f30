#pragma once

#include <string>

namespace ruxi {

// Where the exception that is being handled was thrown; outside of a handler, where this is
// called. The calls that led there, innermost first: "\nat 0x1a2b 0x3c4d". They are addresses in
// the program, without names or paths, and the same on every computer. The unstripped program of
// the same build tells the lines; tools/package keeps it beside the package:
//     addr2line -Cfipe build/release/ruxi-pintamo 0x1a2b 0x3c4d
std::string errorPlace();

}  // namespace ruxi
