#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/display/text.h"
#include "lib/system/timer_manager.h"
#include "spare/touch/gesture_shape.h"
#include "spare/touch/midpoint_path.h"

namespace ruxi::spare {

// The fading trail behind a finger. Its owner fills it with shapes, which are used in turn; without
// any it draws nothing. Places are in its own frame.
class GestureTail : public Group {
  public:
    // Begins a trail in a random colour.
    void begin(Vec2 finger);
    void drawBezierTail(Vec2 finger);  // along a smoothed path
    void drawTail(Vec2 finger);        // along a straight one

  private:
    void drop(Vec2 place);

    MidpointPath path_;
    int next_ = 0;
};

struct GestureOptions {
    bool timerFlag = false;        // a result every half second, not at each release
    std::string openGestureAudio;  // a sound that plays while the finger moves
    bool openGestureTail = false;
    bool isText = false;  // shows the last result
};

// Names the strokes of the touches that no object took, and lets them go on. It listens from its
// creation until it is removed.
class Gesture : public Group {
  public:
    using Options = GestureOptions;
    explicit Gesture(Options options = {}) : options_(std::move(options)) {}

    std::vector<GestureTag> resultList;  // oldest first; the owner empties it

    GestureTail& tail() const { return *tail_; }
    // Shows the results there, by default in the centre.
    void setText(std::optional<Vec2> place = {});
    void pause() { isPaused_ = true; }
    void resume() { isPaused_ = false; }
    // Forgets the points gathered so far.
    void reset() { points_.clear(); }
    // Makes a result of them, if there are at least two.
    void checkGesture();

  protected:
    void build() override;
    void onRemove() override;

  private:
    void touch(const TouchEvent& event);

    Options options_;
    std::vector<Vec2> points_;
    bool isPaused_ = false;
    Ref<GestureTail> tail_;
    Ref<Text> text_;
    Subscription touches_;
    TimerManager timerMgr;
};

}  // namespace ruxi::spare
