/*
 * Puts a white, a ball and two lids under one mask and moves them with transitions. With touch on,
 * each event goes through follow(), which tells a lifted finger, one on the eye and one elsewhere
 * apart and picks the movement. close() and squint() raise a flag before the lids narrow, and
 * those two flags fall only when an open() has run to its end. The lids' open positions are worked
 * out from the options at each use, so changed ratios count from the next movement on.
 */
#include "spare/animations/eye.h"

#include "engine/display/image.h"
#include "engine/display/touches.h"
#include "engine/display/transitions.h"
#include "lib/math/geometry.h"

namespace ruxi::spare {

namespace {

constexpr double openTime = 100, narrowTime = 150, returnTime = 30;
constexpr double quickOpenDelay = 50;

// Goes to the blink position and from there back to `open`, 100 ms each way. With `open` at -80 a
// ratio of 1 brings the lid to 0, and a ratio of 0 leaves it at -80.
void blinkLid(const Ref<DisplayObject>& lid, double open, double blinkRatio) {
    const auto reopen = [open](DisplayObject& lid) {
        transitions().add(&lid, {.time = openTime, .y = open});
    };
    transitions().add(lid, {.time = openTime, .y = open * (1 - blinkRatio), .onComplete = reopen});
}

}  // namespace

void Eye::build() {
    const std::optional<PictureSize> maskSize = recordedSize(options_.mask);
    if (!maskSize) throw ProgramError("cannot find the eye's mask " + options_.mask);
    setMask(Mask{loadTexture(options_.mask), maskSize->width, maskSize->height});
    white_ = createIn<Image>(*this, options_.eyeBase);
    ball_ = createIn<Image>(*this, options_.eye);
    top_ = addLid(options_.tEyelid);
    bottom_ = addLid(options_.bEyelid);
    // For a lid 200 high and a ratio of 0.25 topOpen() is -150. The lid's lower edge is then at
    // -50, which covers the upper quarter of an eye of the same height.
    top_->y += topOpen();
    bottom_->y += bottomOpen();
    start();
}

Ref<DisplayObject> Eye::addLid(const Ref<DisplayObject>& given) {
    if (!given) return createIn<Image>(*this, options_.eyelid);
    insert(given);
    return given;
}

void Eye::onRemove() {
    touches_.reset();
    // Eyes tied to each other hold a Ref each way, and clearing the list breaks that ring.
    linkedEyes_.clear();
    isDisturbed_ = false;  // eyes tied to it would wait for its finger for ever
}

// The ball's place is relative to the eye, so the eye's own rotation is taken off the angle. Only
// the direction counts, not how far the point is. With a white 100 wide, a ball 40 wide and a
// ratio of 1, x runs from -30 to 30, where the ball touches the rim.
Vec2 Eye::gazeTowards(Vec2 point) const {
    const double angle = radians(angleOf(localToContent({}), point) - worldRotation());
    return {(white_->width() - ball_->width()) / 2 * options_.wRatio * std::cos(angle),
            (white_->height() - ball_->height()) / 2 * options_.hRatio * std::sin(angle)};
}

void Eye::stare(Vec2 point) {
    const Vec2 gaze = gazeTowards(point);
    // A return that resume() has queued would otherwise still pull the ball back to the centre.
    transitions().cancel(ball_.get());
    transitions().add(ball_, {.time = alertness, .x = gaze.x, .y = gaze.y});
}

void Eye::enterFrameStare(Vec2 point) {
    const Vec2 gaze = gazeTowards(point);
    transitions().cancel(ball_.get());
    ball_->x = gaze.x;
    ball_->y = gaze.y;
}

// The delay is the ball's alone, as open() uses its own. By default the ball is back after 280 ms
// and the lids start at 500.
void Eye::resume(double delay) {
    transitions().add(ball_, {.time = returnTime, .delay = delay, .x = 0, .y = 0});
    open();
}

void Eye::open(double delay) {
    if (!isClosed_ && !isSquinting_) return;
    // Both lids take the same delay and time, so one callback on the bottom lid speaks for both.
    const auto opened = [this] { isClosed_ = isSquinting_ = isDisturbed_ = false; };
    transitions().add(top_, {.time = openTime, .delay = delay, .y = topOpen()});
    transitions().add(bottom_, {.time = openTime, .delay = delay, .y = bottomOpen(), .onComplete = opened});
}

void Eye::close() {
    // A lid whose centre is half its height from the middle has its edge on the middle, so the two
    // lids meet there.
    if (!std::exchange(isClosed_, true)) narrowTo(0.5, 0.5);
}

void Eye::squint() {
    // For lids 200 high the edges stop at -50 and 70, which leaves a slit.
    if (!std::exchange(isSquinting_, true)) narrowTo(0.75, 0.85);
}

void Eye::narrowTo(double topShare, double bottomShare) {
    // An opening may still be waiting out its delay, and it would undo the narrowing.
    transitions().cancel(top_.get());
    transitions().cancel(bottom_.get());
    transitions().add(top_, {.time = narrowTime, .y = -top_->height() * topShare});
    transitions().add(bottom_, {.time = narrowTime, .y = bottom_->height() * bottomShare});
}

void Eye::blink() {
    blinkLid(top_, topOpen(), options_.tBlinkRatio);
    blinkLid(bottom_, bottomOpen(), options_.bBlinkRatio);
}

void Eye::setEyelidRatio(double top, double bottom) {
    options_.tRatio = top;
    options_.bRatio = bottom;
    top_->y = topOpen();
    bottom_->y = bottomOpen();
}

void Eye::setBlinkRatio(double top, double bottom) {
    options_.tBlinkRatio = top;
    options_.bBlinkRatio = bottom;
}

void Eye::setMoveRangeRatio(double across, double down) {
    options_.wRatio = across;
    options_.hRatio = down;
}

void Eye::addTouchHandle(TouchListener listener) {
    touches_.reset();
    // A removed eye must not subscribe again, because onRemove() has already run.
    if (listener && !isRemoved()) touches_ = touches().unhandled().subscribe(std::move(listener));
}

void Eye::start() {
    if (!options_.touchable) return;
    addTouchHandle([this](TouchEvent& event) {
        follow(event);
        return false;
    });
}

void Eye::follow(const TouchEvent& event) {
    if (event.phase == TouchPhase::cancelled) return;
    const Vec2 finger{event.x, event.y};
    const bool isLifted = event.phase == TouchPhase::ended;
    // The eye counts as a circle: at 120 wide, a finger 50 from the centre closes it and one 70
    // away is stared at.
    isDisturbed_ = !isLifted && distance(localToContent({}), finger) <= contentWidth() / 2;
    if (isLifted) {
        resume();
    } else if (isDisturbed_) {
        close();
        for (const Ref<Eye>& other : linkedEyes_) other->squint();
    } else {
        stare(finger);
        // Ties run one way. An eye goes on squinting for a touched one only if it is itself tied
        // to that one.
        if (!anyTiedEyesDisturbed()) open(quickOpenDelay);
    }
}

void Eye::tiedEyes(const Ref<Eye>& other) {
    if (other != this && !isRemoved()) linkedEyes_.push_back(other);
}

bool Eye::anyTiedEyesClosed() const {
    return std::ranges::any_of(linkedEyes_, &Eye::isClosed);
}

bool Eye::anyTiedEyesSquinting() const {
    return std::ranges::any_of(linkedEyes_, &Eye::isSquinting);
}

bool Eye::anyTiedEyesDisturbed() const {
    return std::ranges::any_of(linkedEyes_, &Eye::isDisturbed);
}

}  // namespace ruxi::spare
