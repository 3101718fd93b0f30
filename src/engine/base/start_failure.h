#pragma once

#include <string>

namespace ruxi {

// Logs why the program cannot start, naming the path and the cause, and keeps the
// line for a message box. Returns false, for the caller to pass on.
bool refuseStart(const std::string& reason);

// All such lines so far; empty when there was none.
const std::string& startFailure();

}  // namespace ruxi
