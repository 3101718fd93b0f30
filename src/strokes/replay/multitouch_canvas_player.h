#pragma once

#include "strokes/replay/stroke_player.h"

namespace ruxi {

// Replays the stream of a drawing the way the child drew it, with all fingers,
// undone strokes and pauses.
class MultitouchCanvasPlayer : public StrokePlayer {
  public:
    MultitouchCanvasPlayer(ReplayOptions options, std::string stream)
        : StrokePlayer(std::move(options)), reader_(std::move(stream)) {}

  protected:
    DrawRecord next() override { return reader_.read(); }

  private:
    DrawDataReader reader_;
};

}  // namespace ruxi
