#pragma once

#include <iosfwd>
#include <memory>

#include "engine/app/options.h"
#include "engine/base/colour.h"
#include "engine/base/signal.h"
#include "engine/display/capture.h"

namespace ruxi {

// The running program: its window, its folders, and the loop that runs ticks and draws frames. One
// exists at a time. Destroying it resets all global state, so that tests can begin anew.
class Engine {
  public:
    explicit Engine(const Options& options);
    ~Engine();
    Engine(const Engine&) = delete;

    // Runs until the program ends, in real time, with a window. Returns the exit
    // status.
    int run();
    // Runs without a window and does what the lines say (see play.h).
    int play(std::istream& lines);

    // One step of logic, without a picture. Tests and played files advance the clock with it, as
    // fast as the machine allows.
    void tick();
    void advance(double milliseconds);  // rounded up to whole ticks

    // What a person would see now, in the pixels of the window.
    Pixels picture();

    // Brings the window to the front, for a question that must be seen. Does nothing without one.
    void raiseWindow();
    // Before a game with a second window, which may lie under this one: both are side by side again.
    void shareDisplay();
    // Before another copy opens a window: leaves one half of the display to that, until it has ended. The
    // next screen is laid out for the other half. Does nothing without a window.
    void makeRoom();
    // The file is a PNG among the resources. Without a window it is not read.
    void setWindowIcon(const std::string& file);

    // Ends the program after this tick.
    void exit() { isEnding_ = true; }
    bool isEnding() const { return isEnding_; }

  private:
    void catchUp();
    void drawIfChanged();
    bool isAtRest();

    struct Parts;
    std::unique_ptr<Parts> parts_;
    bool isEnding_ = false;
};

Engine& engine();

// The colour behind everything, black at the start.
void setBackground(const Colour& colour);

}  // namespace ruxi
