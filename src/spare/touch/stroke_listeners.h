#pragma once

#include <optional>
#include <vector>

#include "lib/system/callback.h"
#include "lib/ui/component/component.h"
#include "spare/touch/midpoint_path.h"

// Two ways to turn the finger on an object into stamps. What a stamp is, is up to the caller.
namespace ruxi::spare {

// Tells a canvas to leave touches alone while a stroke runs on another.
struct CanvasGate : RefCounted {
    bool stopReceiveTouchEvent = false;
};

struct StrokeListenerOptions {
    Callback<Vec2> onDrawEvent;  // one stamp, in content coordinates
    Callback<> invalidate;       // after stamping
    std::function<double()> getBrushSize = [] { return 20.0; };
    std::vector<Ref<CanvasGate>> canvasList;  // closed while a stroke runs …
    Ref<CanvasGate> tiedCanvas;               // … except for this one
    Callback<> onMove, onEnd;
};

// What the two share. One finger draws at a time; one that slides in from outside draws too.
// However a stroke ends, the gates open and `onEnd` is called.
class StrokeListener : public component::Behaviour {
  public:
    using Options = StrokeListenerOptions;
    StrokeListener(DisplayObject& target, Options options) : Behaviour(target), options(std::move(options)) {}

    bool canDraw = true;

    void disable() override;

  protected:
    // Returns whether the touch was one of the stroke's.
    bool touch(TouchEvent& event) override;
    virtual void startAt(Vec2 point) = 0;
    virtual void moveTo(Vec2 point, bool isFirstMove) = 0;

    void stamp(const std::vector<Vec2>& points) const;
    double brushSpacing() const;

    const Options options;

  private:
    bool hasFinger() const;
    void hold(const TouchId& finger);
    void finish();
    void closeGates(bool isClosed) const;

    std::optional<TouchId> finger_;
    Subscription fingerWatch_;
    bool hasMoved_ = false;
};

// Stamps along curves through the midpoints of the finger's places, so the stroke ends a little
// before the finger does. Its touches go on to what lies below.
class SmoothStroke : public StrokeListener {
  public:
    using StrokeListener::StrokeListener;

    // These go on from where the last curve ended: in a number of steps, or as finely as it bends.
    void quadraticBezier(Vec2 control, Vec2 end, int steps);
    void quadraticBezier1(Vec2 control, Vec2 end);
    // Stamps one unit apart over the first two fifths of the way, and returns the last place.
    Vec2 interpolation(Vec2 from, Vec2 to) const;

  private:
    bool touch(TouchEvent& event) override;
    void startAt(Vec2 point) override { path_ = MidpointPath(point); }
    void moveTo(Vec2 point, bool isFirstMove) override;

    MidpointPath path_;
};

// Stamps straight towards the finger. A fine brush goes only two fifths of the way at each move, and
// so trails behind. It keeps its touches.
class ChasingStroke : public StrokeListener {
  public:
    using StrokeListener::StrokeListener;

    void interpolation(Vec2 from, Vec2 to);

  private:
    void startAt(Vec2 point) override { lastP_ = point; }
    void moveTo(Vec2 point, bool isFirstMove) override;

    Vec2 lastP_;
};

}  // namespace ruxi::spare
