#pragma once

#include <string>

namespace ruxi {

// Shows a heading, and below it why the program cannot start, until a click, a key or the close button. To be
// called while there is no engine; needs no resources. Without a display nothing happens.
void showMessageBox(const std::string& heading, const std::string& reason = "");

}  // namespace ruxi
