/*
 * Picks the machine class for a game name from a single table of factory functions. hasMachine()
 * and createMachine() read the same table, so a name that passes the first is known to the second.
 */
#include "app/ui/scene_mini_game/machines.h"

#include <map>

#include "app/ui/scene_mini_game/egg_machine.h"
#include "app/ui/scene_mini_game/fruit_machine.h"
#include "app/ui/scene_mini_game/pinball/exported_pinball.h"
#include "app/ui/scene_mini_game/pinball/older_pinball.h"
#include "app/ui/scene_mini_game/slot_machine.h"
#include "app/ui/scene_mini_game/vending_machine.h"

namespace ruxi::mini_game {

namespace {

// Returns the base type, so that the instances for different machines share one signature and fit
// the table's plain function pointers. M needs a constructor that takes just the setup.
template <class M>
Ref<Machine> make(Group& parent, const MachineSetup& setup) {
    return createIn<M>(parent, setup);
}

const std::map<std::string, Ref<Machine> (*)(Group&, const MachineSetup&)> machines{
    {"vending_machine", make<VendingMachine>}, {"fruit_machine", make<FruitMachine>},
    {"slot_machine", make<SlotMachine>},       {"egg_machine", make<EggMachine>},
    {"pinball", make<ExportedPinball>},        {"pinball2", make<OlderPinball>},
};

}  // namespace

bool hasMachine(const std::string& gameName) {
    return machines.contains(gameName);
}

Ref<Machine> createMachine(Group& parent, const MachineSetup& setup) {
    return machines.at(setup.gameName)(parent, setup);
}

}  // namespace ruxi::mini_game
