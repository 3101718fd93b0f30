/*
 * Lets a limited number of pictures fall, turning and drifting sideways. start() subscribes step()
 * to the frames; each step adds a piece while some are still to be made, moves them all and
 * removes those out of view. Once the last has gone, the subscription is dropped.
 */
#include "lib/motion/floating.h"

#include "engine/base/random.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr int ticksOfOneDrift = 50;

double newDrift() {
    // From -1.6 to 1.6 units a tick, in steps of 0.2.
    return 0.2 * random().whole(-8, 8);
}

bool isSeen(const Image& piece) {
    const Screen area = screen();
    return Bounds{area.L - 10, area.T - 100, area.R + 10, area.B + 50}.contains({piece.x, piece.y});
}

}  // namespace

void Floating::start() {
    if (!isRemoved()) everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); }, this);
}

Floating::Piece Floating::newPiece() {
    const Screen area = screen();
    const double x = random().whole(static_cast<int>(area.L) - 50, static_cast<int>(area.R) + 50);
    const auto image =
        createIn<Image>(*this, prefix_ + std::to_string(random().whole(1, 6)) + ".png", x, area.T - 5);
    return {image, newDrift(), 0.8 * random().whole(-10, 10)};
}

void Floating::step() {
    if (isPaused_) return;
    // made_ counts the removed pieces too, so none is replaced.
    if (made_ < maxPieces_) {
        ++made_;
        pieces_.push_back(newPiece());
    }
    // True at ticks 50, 100 and so on, when each piece draws a drift of its own. Paused ticks are
    // not counted.
    const bool hasNewWind = ++ticks_ % ticksOfOneDrift == 0;
    std::erase_if(pieces_, [&](Piece& piece) {
        if (hasNewWind) piece.drift = newDrift();
        piece.image->translate(piece.drift, random().whole(8, 20));
        piece.image->rotate(piece.turn);
        if (isSeen(*piece.image)) return false;
        piece.image->removeSelf();
        return true;
    });
    if (made_ >= maxPieces_ && pieces_.empty()) everyTick_.reset();  // lets the screen rest
}

}  // namespace ruxi
