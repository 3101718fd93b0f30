#pragma once

#include "engine/display/text.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"
#include "spare/animations/countdowns.h"

// What a game shows along the top of the screen.
namespace ruxi::spare {

// A clock bar that runs by itself. Time spent paused does not count.
class Clock : public ClockBar {
  public:
    explicit Clock(double seconds) : ClockBar(seconds, "assets/images/scene/common/") {}

    Signal<> timesUp;  // once

    void start();  // also after a pause
    void pause() { everyTick_.reset(); }

  private:
    void build() override;
    void onRemove() override { pause(); }

    Subscription everyTick_;
};

// A tag, and beside it the points so far.
class Score : public Group {
  public:
    Score(Ref<DisplayObject> tag, int singleScore) : tag_(std::move(tag)), singleScore_(singleScore) {}

    bool over = false;  // nothing counts any more

    void add();
    int total() const { return total_; }

  private:
    void build() override;

    Ref<DisplayObject> tag_;
    int singleScore_, total_ = 0;
    Ref<Text> text_;
    TransitionManager transMgr_;
};

}  // namespace ruxi::spare
