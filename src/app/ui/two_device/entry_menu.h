#pragma once

#include "app/courses/character.h"
#include "engine/display/group.h"
#include "lib/scenes/context.h"
#include "lib/system/callback.h"

// The menus of the games for two. They pop up on top of `parent`, and stay under the dialogs of
// an invitation until they are closed.

namespace ruxi::two_device {

// Each is optional. Without one of its own, the contest or the cooperation says that it is not ready.
struct EntryHandlers {
    Callback<> onClose, onTutorial, onPingpong, onCooperation, onVS;
};

// Offers the games that the layout, below "connect/", has buttons for.
void showEntryMenu(Group& parent, Context& scene, const std::string& layout, EntryHandlers handlers);

// All four games, with random characters. In the simulator each also begins on this device; `button`, which
// opened the menu, bounces first.
void showRemoteGameEntrySelect(Group& parent, Context& scene, const Ref<DisplayObject>& button);

// The three games that draw a character, which must be one that canDrawTogether().
void showRemoteCouresGameEntrySelect(Group& parent, Context& scene, const Character& character);
bool canDrawTogether(const Character& character);

}  // namespace ruxi::two_device
