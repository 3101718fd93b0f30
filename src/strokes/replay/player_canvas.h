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
    // What is drawn from now on is magnified about a recorded place, which lands on the canvas's centre;
    // brushes keep their size. Without a place the last one stays. Scale 1 goes back to the content's centre.
    void setRecordDrawInfo(double scale, std::optional<Vec2> centre = {});
    // Where a recorded place is seen now.
    Vec2 shownAt(Vec2 place) const { return view()->localToContent(toCanvas(place)); }

  protected:
    Vec2 toCanvas(Vec2 place) const override;

  private:
    double drawScale_ = 1;
    std::optional<Vec2> drawCentre_;
};

}  // namespace ruxi
