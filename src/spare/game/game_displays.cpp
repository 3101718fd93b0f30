/*
 * Places a clock and a score relative to the visible edges of the screen and keeps them current.
 * The clock lives by its frame subscription, which start takes and pause, removal or the end of
 * time drops; the score changes only through add.
 */
#include "spare/game/game_displays.h"

#include "engine/dialogs/house_look.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi::spare {

namespace {

constexpr double belowTop = 100, scoreWidth = 300;
constexpr double pulseTime = 200, pulseScale = 1.5;

}  // namespace

void Clock::build() {
    ClockBar::build();
    translate(screen().CX, screen().T + belowTop);
}

void Clock::start() {
    if (isStoped() || isRemoved()) return;
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
        run(1);
        if (!isStoped()) return;
        // Unsubscribes before telling the listeners. As start refuses a stopped clock, timesUp is
        // not sent again.
        pause();
        timesUp.emit();
    });
}

void Score::build() {
    translate(screen().R - scoreWidth, screen().T + belowTop);
    insert(tag_);
    text_ = createIn<Text>(*this, {" X 0", 0.55 * tag_->contentWidth(), 0, 72, Font::rounded, house::ink});
    text_->anchorX = 0;
}

void Score::add() {
    if (over) return;
    total_ += singleScore_;
    text_->setText(" X " + std::to_string(total_));
    // Points may come faster than a whole pulse, 200 to grow and 200 to shrink, so the old one
    // ends before the new one pulls at the same scale.
    transMgr_.cancelAll();
    const auto shrink = [this] { transMgr_.add(text_, {.time = pulseTime, .xScale = 1, .yScale = 1}); };
    transMgr_.add(text_,
                  {.time = pulseTime, .xScale = pulseScale, .yScale = pulseScale, .onComplete = shrink});
}

}  // namespace ruxi::spare
