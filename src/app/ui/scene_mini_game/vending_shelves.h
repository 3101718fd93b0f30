#pragma once

#include <functional>
#include <vector>

#include "app/courses/character.h"
#include "lib/layout/layout_node.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi::mini_game {

inline constexpr Vec2 cardSize{291, 305};  // also of the window in a character's box
// Where that window lies in its box.
Vec2 windowPlace();

// Gets the character's index, and the group that shows its box.
using OnChoose = std::function<void(int index, Group& box)>;
// Fills the "scrollView" of the vending machine's layout with pages of shelves, a box for each character.
Ref<PagerSlideView> addShelves(const LayoutNode& layout, const std::vector<Character>& characters,
                               const OnChoose& onChoose);

}  // namespace ruxi::mini_game
