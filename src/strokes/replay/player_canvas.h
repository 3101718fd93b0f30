#pragma once

#include "strokes/canvas/multitouch_canvas.h"

namespace ruxi {

// Draws recordings as they were drawn: the centre of the content lies on the
// canvas's own centre, wherever, however large and however turned it is shown.
class PlayerCanvas : public MultitouchCanvas {
  public:
    PlayerCanvas(double width, double height) : MultitouchCanvas({width, height}) {}

    // Forgets the strokes as well.
    void clear() override;
    // From now on fingers paint on it too, wherever it is shown.
    void takeFingers(const BaseBrush& fingerBrush);
    // Where a recorded place is seen now.
    Vec2 shownAt(Vec2 place) const { return view()->localToContent(toCanvas(place)); }

  protected:
    Vec2 toCanvas(Vec2 place) const override;
};

}  // namespace ruxi
