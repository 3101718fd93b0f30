#pragma once

#include "app/courses/character.h"
#include "engine/display/group.h"
#include "lib/scenes/context.h"

// The menus of the games for two. They pop up on top of `parent`, and stay under the dialogs of
// an invitation until they are closed.

namespace ruxi::two_device {

// All four games, with random characters.
void showRemoteGameEntrySelect(Group& parent, Context& scene);

// The three games that draw a character, which must be one that canDrawTogether().
void showRemoteCouresGameEntrySelect(Group& parent, Context& scene, const Character& character);
bool canDrawTogether(const Character& character);

}  // namespace ruxi::two_device
