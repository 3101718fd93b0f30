#pragma once

#include <cstddef>

#include "engine/base/random.h"

namespace ruxi::mini_game {

// The fields of the ring count from 0, clockwise from the upper left one.
inline constexpr int ringSize = 20, restingPlace = ringSize - 1;

// One run of the light round the ring: it speeds up, slows down for the last few fields, and
// ends when it has lit `length` of them. Its first tick lights the field it starts on.
class LightRun {
  public:
    // From one field to the next, in ms. They are counted in whole ticks.
    static constexpr double slowest = 800, fastest = 50, rocket = 25;

    struct Start {
        int place = restingPlace;
        int direction = 1;  // -1: backwards
        double interval = slowest, leastInterval = fastest;
    };
    LightRun(const Start& start, int length) : length(length), start_(start), interval_(start.interval) {}

    int length;  // may be changed while it runs

    // Returns whether a field was lit.
    bool tick(Random& random);
    int place() const;  // of the field that was lit last
    bool isOver() const { return state_ == State::over; }

  private:
    enum class State { speedingUp, slowingDown, over };
    void changeSpeed(Random& random);

    Start start_;
    State state_ = State::speedingUp;
    double interval_;
    int steps_ = 0, ticksToWait_ = 0;
};

// How long the next run is. From rest, each item is twice as likely as each character.
class RunLengths {
  public:
    static constexpr int stepPastMin = 40;  // every run is longer than two rounds

    static int draw(Random& random);
    // For a run from rest: the next of the test list while one is under way, else a random one.
    int next(Random& random);
    // Starts the test list, which leads to each item in turn, one entry further than the last time.
    void startTest();

  private:
    std::size_t testStarts_ = 0, testsLeft_ = 0;
};

}  // namespace ruxi::mini_game
