#pragma once

#include "devtools/test_base.h"

namespace ruxi::devtools {

// The spare touch behaviours, from the top: two pads to draw on, a gliding list, twins to pair, a
// ball to drag, and two pieces with their slots.
class DragsTrial : public TestBase {
  public:
    DragsTrial() : TestBase("drags") {}

  protected:
    void init(const std::any& params) override;

  private:
    template <class Listener>
    void addPad(const std::string& name, double x, const Colour& colour);
    void addList();
    void addTwins();
    void addBall();
    void addPuzzle();
};

}  // namespace ruxi::devtools
