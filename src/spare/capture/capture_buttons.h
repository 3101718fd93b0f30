#pragma once

#include "lib/ui/widget.h"

namespace ruxi::spare {

std::string captureImage(const std::string& name);

// A button of the capture pages, named after its picture.
Ref<ui::Button> addCaptureButton(Group& parent, Context& owner, const std::string& name,
                                 Callback<> onRelease);

// Puts a button into a corner of the usable area, given as -1 or 1 on each axis. Its centre lies `inset`
// of its size from the edges.
void putInCorner(ui::Button& button, Vec2 corner, double inset);

}  // namespace ruxi::spare
