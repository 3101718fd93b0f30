#pragma once

#include "strokes/canvas/multitouch_canvas.h"
#include "strokes/records/remote_touch.h"

namespace ruxi::monitor {

// A canvas that is drawn on in the coordinates of another device, wherever and however large
// it is shown here. It takes no touches and writes no stream.
class MirrorCanvas : public MultitouchCanvas {
  public:
    // `origin`: the place on the sender's screen that the middle of this canvas shows. `scale`: how large the
    // sender shows its own.
    MirrorCanvas(Vec2 size, Vec2 origin, double scale, int layer);

    // With the record's own brush, or else with the pen of the games.
    void mirror(const RemoteTouch& touch);

  protected:
    void build() override;
    Vec2 toCanvas(Vec2 place) const override { return (place - origin_) * (1 / scale_); }

  private:
    Vec2 origin_;
    double scale_;
};

}  // namespace ruxi::monitor
