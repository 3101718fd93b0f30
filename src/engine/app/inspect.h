#pragma once

#include <string>
#include <string_view>

#include "engine/display/group.h"

namespace ruxi {

// Looking into the display tree from outside, for played files, tests and
// developers.

// Every display object, one a line, children below their group: kind, name,
// place, size, and whether it is hidden or takes touches.
std::string treeText(const Group& root);

// Visible with all its ancestors.
bool isShown(const DisplayObject& object);

// The frontmost shown object of that name, "parent/child" for one below another
// (anywhere below). Nothing when there is none.
Ref<DisplayObject> findShown(std::string_view path);
// The same, but only an object that a finger on its middle would reach.
Ref<DisplayObject> findTouchable(std::string_view path);
// Whether a text that holds these words is shown.
bool isTextShown(std::string_view words);

}  // namespace ruxi
