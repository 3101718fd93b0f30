#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"
#include "engine/display/image.h"

namespace ruxi {

// Confetti: one piece a tick falls from the top of the screen, until there have
// been enough. Put it where it is to be seen and remove it when the page goes.
class Floating : public Group {
  public:
    // Pictures are `prefix` and a number from 1 to 6.
    Floating(std::string prefix, int maxPieces) : prefix_(std::move(prefix)), maxPieces_(maxPieces) {}

    void start();
    void setPause(bool isPaused) { isPaused_ = isPaused; }

  private:
    struct Piece {
        Ref<Image> image;
        double drift, turn;  // units and degrees a tick
    };
    void step();
    Piece newPiece();

    std::string prefix_;
    int maxPieces_, made_ = 0, ticks_ = 0;
    bool isPaused_ = false;
    std::vector<Piece> pieces_;
    Subscription everyTick_;
};

}  // namespace ruxi
