/*
 * Settles at the start how far the link reaches, and keeps the answer for everyone who asks. The
 * command line goes before the settings, and both go before what the switch saved; the defaults
 * come last. The switch can change the answer later unless one of the first two fixed it.
 */
#include "lib/link/reach_choice.h"

#include "engine/app/options.h"
#include "lib/config/app.h"
#include "lib/link/bridge.h"
#include "lib/storage/data_manager.h"
#include "lib/system/logger.h"

namespace ruxi {

namespace {

const char* const switchFile = "link_network";

ReachChoice choice;

// A parent who mistypes wanted less, not more.
std::optional<Reach> reachOfSettings() {
    const std::string& name = app().settings.link;
    // An empty name leaves the decision to the switch and the defaults.
    if (name.empty()) return std::nullopt;
    if (!readReach(name)) Log.error("link of the settings must be off, machine or network; it counts as off");
    return readReach(name).value_or(Reach::off);
}

Reach unnamedReach(const Options& options) {
    const Json saved = Data.loadJson(switchFile).value_or(Json());
    if (saved == true) return Reach::network;  // as it was saved at first
    // Text that cannot be read counts as machine. A saved false, like nothing saved, goes on to
    // the defaults below.
    if (saved.is_string()) return readReach(saved.get<std::string>()).value_or(Reach::machine);
    if (options.headless) return Reach::off;
    return options.monitor ? Reach::network : Reach::machine;
}

}  // namespace

const ReachChoice& reachChoice() {
    return choice;
}

void chooseReach(const Options& options) {
    const std::optional<Reach> named = options.link ? options.link : reachOfSettings();
    choice = {named ? *named : unnamedReach(options), named.has_value()};
}

void switchNetwork(bool isOn) {
    // A fixed choice is not saved over either, so the switch's last position survives.
    if (choice.isFixed) return;
    choice.reach = isOn ? Reach::network : Reach::machine;
    Data.save(switchFile, nameOf(choice.reach));
    if (DeviceLink* const link = bridge().link()) link->setReach(choice.reach);
}

}  // namespace ruxi
