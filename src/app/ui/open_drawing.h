#pragma once

#include "app/drawings/saved_drawings.h"

namespace ruxi {

// Goes on with a saved drawing, behind the loading overlay. All that was drawn is in sight, also in a window
// of another shape. `pageNo`: of the list that the child comes from.
void openDrawing(const SavedDrawing& drawing, int pageNo = 1);

}  // namespace ruxi
