#pragma once

#include <vector>

#include "app/drawings/drawing_saver.h"
#include "engine/files/json.h"

namespace ruxi {

// What a child has drawn and kept, the newest drawing first.
class SavedDrawings {
  public:
    SavedDrawings();

    const std::vector<SavedDrawing>& all() const { return all_; }

    // Throws a drawing away; its files go at the next start. False when that can't be
    // kept: the drawing stays then.
    bool remove(const SavedDrawing& drawing);

  private:
    Json entries_;  // as they are stored, oldest first
    std::vector<SavedDrawing> all_;
};

}  // namespace ruxi
