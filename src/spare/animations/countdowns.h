#pragma once

#include <string>

#include "engine/display/container.h"
#include "engine/display/image.h"

// Two ways to show time running out. Neither has a timer: its owner feeds it the ticks that have
// passed, 60 for each of its seconds.
namespace ruxi::spare {

// A picture that vanishes from the left as time passes.
class Countdown : public Group {
  public:
    double timeLimit() const { return timeLimit_; }
    double timePast() const { return timePast_; }
    bool isStoped() const { return isStoped_; }

  protected:
    explicit Countdown(double seconds);

    // `rest` units of the picture are left at the end.
    void addPicture(const std::string& path, double rest);
    // Counts the ticks and moves the left edge on. False when time had run out before.
    bool consume(double ticks);
    double leftEdge() const { return window->x - window->width() / 2; }

    Ref<Container> window;
    bool isStoped_ = false;

  private:
    Ref<Image> picture_;
    double timeLimit_, timePast_ = 0, speed_ = 0;
};

// A fuse that burns down to a bomb. It has stopped when the explosion is over.
class TimeLine : public Countdown {
  public:
    explicit TimeLine(double seconds) : Countdown(seconds) {}

    void start();  // lights the spark; clock() does that too
    void clock(double ticks);

  protected:
    void build() override;

  private:
    Ref<Sprite> spark_, explosion_;
    Ref<Image> bomb_;
    bool isStarted_ = false;
};

// A bar that empties while a clock rides on its end.
class ClockBar : public Countdown {
  public:
    explicit ClockBar(double seconds, std::string folder = "assets/images/ui/fish/")
        : Countdown(seconds), folder_(std::move(folder)) {}

    void run(double ticks);

  protected:
    void build() override;

  private:
    std::string folder_;
    Ref<Image> dot_;
};

}  // namespace ruxi::spare
