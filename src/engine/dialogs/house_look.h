#pragma once

#include "engine/base/colour.h"

namespace ruxi {

// The colours of dialogs, the same as those of the program's own pictures.
namespace house {
inline const Colour ink = Colour::fromHex("4A2F3A"), shadow = Colour::fromHex("4A2F3A2E"),
                    shade = Colour::fromHex("4A2F3A80"),  // dims what lies behind a dialog
    cloud = Colour::fromHex("FFFFFF"), paper = Colour::fromHex("FBF6EA"), tomato = Colour::fromHex("F2563C"),
                    sunflower = Colour::fromHex("FFD04A"), leaf = Colour::fromHex("6CC66A"),
                    sky = Colour::fromHex("49B5E8"), cocoa = Colour::fromHex("8B5A3C"),
                    skin = Colour::fromHex("FFC894"), bubblegum = Colour::fromHex("F57FB3");
}

}  // namespace ruxi
