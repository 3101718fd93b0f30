#pragma once

#include <string>

#include "engine/base/ref.h"

namespace ruxi {
class Group;
}

namespace ruxi::mini_game {

class Machine;
struct MachineSetup;

// The table of all machines, by the `gameName` of the screen's parameters.
bool hasMachine(const std::string& gameName);
// Throws for a name that the table lacks.
Ref<Machine> createMachine(Group& parent, const MachineSetup& setup);

}  // namespace ruxi::mini_game
