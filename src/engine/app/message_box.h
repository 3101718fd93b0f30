#pragma once

#include <string>

namespace ruxi {

// Shows a message of the system and waits for its button. Needs neither the engine
// nor resources. Without a display nothing happens.
void showMessageBox(const std::string& message);

}  // namespace ruxi
