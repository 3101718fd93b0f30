#pragma once

#include "strokes/replay/stroke_player.h"

namespace ruxi {

// Replays the stream of a drawing the way the child drew it, with all fingers,
// undone strokes and pauses.
class MultitouchCanvasPlayer : public StrokePlayer {
  public:
    MultitouchCanvasPlayer(ReplayOptions options, std::string stream);

  protected:
    DrawRecord next() override;

  private:
    std::size_t lastUndo_ = 0;  // where it ends in the stream
    DrawDataReader reader_;
};

}  // namespace ruxi
