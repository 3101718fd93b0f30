#pragma once

#include "engine/display/container.h"
#include "engine/display/image.h"

namespace ruxi::two_device {

// A bar at the top of the screen that empties from the left, with a clock on its end. It has no
// clock of its own: its owner feeds it the time. Hidden at first.
class TimeBar : public Group {
  public:
    explicit TimeBar(double seconds) : totalTime_(seconds) {}

    Signal<> timeIsUp;  // once, until reset()

    void update(double seconds);
    void reset();
    void setTotalTime(double seconds) { totalTime_ = seconds; }

  private:
    void build() override;
    void show();

    double totalTime_, timePast_ = 0;
    bool isUp_ = false;
    Ref<Container> container_;
    Ref<Image> bar_, clock_;
};

}  // namespace ruxi::two_device
