/*
 * Shows time running out as a picture whose visible part shrinks, seen through a window that
 * slides across it. Both displays pass their ticks to the same step, which moves the window and
 * tells whether time was left; addPicture() has to come first, as it makes the window and sets the
 * speed. At the end one swaps its fuse for an explosion, while the other just stops.
 */
#include "spare/animations/countdowns.h"

namespace ruxi::spare {

namespace {

constexpr double ticksPerSecond = 60;
constexpr double unburnt = 15;
const std::string fuseFolder = "assets/images/ui/fuse/";

// From a row of square frames.
Ref<Sprite> addSprite(Group& parent, const std::string& name, double side, const Sequence& sequence,
                      Vec2 place) {
    const Ref<Sheet> sheet = Sheet::grid(loadTexture(fuseFolder + name + ".png"), side, side, sequence.count,
                                         side * sequence.count, side);
    return createIn<Sprite>(parent, sheet, std::vector{sequence}, place.x, place.y);
}

}  // namespace

Countdown::Countdown(double seconds) : timeLimit_(ticksPerSecond * seconds) {
    // Written as a negation so that NaN is refused too; a time of 0 would make addPicture() divide
    // by zero.
    if (!(seconds > 0)) throw ProgramError("a countdown needs a time above 0");
}

void Countdown::addPicture(const std::string& path, double rest) {
    picture_ = create<Image>(path);
    window = createIn<Container>(*this, 0, 0, picture_->width(), picture_->height());
    window->insert(picture_);
    // Spreads the width without the rest over all ticks: 615 wide with a rest of 15 and a limit of
    // 600 ticks moves 1 per tick.
    speed_ = (picture_->width() - rest) / timeLimit_;
}

bool Countdown::consume(double ticks) {
    // Judged before the ticks are added, so the call that crosses the limit still returns true and
    // the next one returns false.
    const bool hadTime = timePast_ < timeLimit_;
    timePast_ += ticks;
    // The picture stays where it is on the screen, and its window slides off it.
    window->x = speed_ * std::min(timePast_, timeLimit_);
    picture_->x = -window->x;
    return hadTime;
}

void TimeLine::build() {
    addPicture(fuseFolder + "fireLine.png", unburnt);
    const Vec2 end{window->width() / 2 + 28, -5};
    spark_ = addSprite(*this, "spark", 96, {.count = 4, .time = 300}, {leftEdge(), 14});
    bomb_ = createIn<Image>(*this, fuseFolder + "bomb.png", end.x, end.y);
    explosion_ = addSprite(*this, "explosion", 256, {.count = 6, .time = 500, .loopCount = 1}, end);
    explosion_->name = "bomb";
    explosion_->isVisible = false;
    explosion_->ended.add([this] {
        explosion_->isVisible = false;
        isStoped_ = true;
    });
}

void TimeLine::start() {
    // The exchange lets the spark start only once, though clock() calls this each time.
    if (!std::exchange(isStarted_, true)) spark_->play();
}

void TimeLine::clock(double ticks) {
    start();
    if (isStoped_) return;
    if (consume(ticks)) {
        spark_->x = leftEdge();
        return;
    }
    spark_->pause();
    bomb_->isVisible = spark_->isVisible = window->isVisible = false;
    explosion_->isVisible = true;
    explosion_->play();
}

void ClockBar::build() {
    createIn<Image>(*this, folder_ + "time_bar_frame.png");
    addPicture(folder_ + "time_bar.png", 0);
    dot_ = createIn<Image>(*this, folder_ + "clock.png", leftEdge(), -8);
    dot_->name = "clock";
}

void ClockBar::run(double ticks) {
    if (isStoped_) return;
    isStoped_ = !consume(ticks);
    // The dot goes no further left than minus half the window's width.
    dot_->x = std::max(leftEdge(), -window->width() / 2);
}

}  // namespace ruxi::spare
