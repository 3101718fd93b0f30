#pragma once

#include "engine/time/frames.h"
#include "measure.h"

namespace ruxi {

// What the physics takes of the ticks, on the main thread: all between the last frame listener and the first
// late one. So make it before the first late listener, and start it after the last frame listener.
class PhysicsWatch {
  public:
    void start() {
        time_ = 0;
        before_ = enterFrame().subscribe([this](const FrameEvent&) { begin_ = now(); });
    }
    double time() const { return time_; }

  private:
    static double now() { return processorTime(CLOCK_THREAD_CPUTIME_ID); }

    double begin_ = 0, time_ = 0;
    Subscription before_,
        after_ = lateFrame().subscribe([this](const FrameEvent&) { time_ += now() - begin_; });
};

}  // namespace ruxi
