#pragma once

#include "engine/link/reach.h"

namespace ruxi {

struct Options;

// How far the link reaches, and who said so.
struct ReachChoice {
    Reach reach = Reach::off;
    bool isFixed = false;  // by the command line or the settings: the switch has no say

    // Whether the catalogue's empty sheets get the button for inviting. They have no
    // stickers then, so nobody pays for it who has not asked for two devices.
    bool offersDualDraw() const { return reach == Reach::network || (reach == Reach::machine && isFixed); }
};

const ReachChoice& reachChoice();

// For the start, once the settings are read and saved data is open.
void chooseReach(const Options& options);

// The parent's switch in the device list: takes effect at once, and is remembered.
void switchNetwork(bool isOn);

}  // namespace ruxi
