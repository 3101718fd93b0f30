/*
 * Builds endless or counted motions out of transitions that start one another as they end. cycle()
 * packs two of them into a Loop, and next() runs one half and hooks its completion to the start of
 * the other. Breathing, hints, blinks and swings differ only in the halves they pass. Managers are
 * held by reference, so they must outlive the motions.
 */
#include "lib/motion/animation.h"

#include <array>
#include <cmath>
#include <memory>

namespace ruxi {

namespace {

struct Loop {
    TransitionManager& transMgr;
    std::array<TransitionOptions, 2> halves;
    int left;  // halves to come, or endless
    Callback<> done;
};

// A count of 2 gives 4 halves, run as 0, 1, 0, 1, and then done is called. With a count of 0 it is
// called at once and nothing moves.
void next(const Ref<DisplayObject>& object, const std::shared_ptr<Loop>& loop, int half) {
    if (loop->left == 0) return loop->done();
    if (loop->left != endless) --loop->left;
    // A copy, because the same half is needed again in the next round.
    TransitionOptions params = loop->halves[half];
    params.onComplete = [loop, half](DisplayObject& object) { next(&object, loop, 1 - half); };
    loop->transMgr.add(object, std::move(params));
}

TransitionOptions scaledBy(const DisplayObject& object, double amount, double time) {
    return {.time = time, .xScale = object.xScale + amount, .yScale = object.yScale + amount};
}

}  // namespace

void cycle(const Ref<DisplayObject>& object, TransitionManager& transMgr, TransitionOptions first,
           TransitionOptions second, int count, Callback<> done) {
    // endless is a marker that next() compares with, so it must not be doubled.
    const int halves = count == endless ? endless : 2 * count;
    next(object,
         std::make_shared<Loop>(
             Loop{transMgr, {std::move(first), std::move(second)}, halves, std::move(done)}),
         0);
}

void breath(const Ref<DisplayObject>& object, double time, double amount, TransitionManager& transMgr) {
    // Both scales are worked out once, from the scale at the call: 1 with an amount of 0.1 gives
    // 1.1 and 0.9.
    cycle(object, transMgr, scaledBy(*object, amount, time), scaledBy(*object, -amount, time));
}

void createBreatheEffect(DisplayObject& object) {
    constexpr int degreesPerStep = 5;
    static int step = 1;
    // A pulse takes 72 calls of 5 degrees. 360 steps make five whole pulses, so the wrap to 0
    // causes no jump.
    step = (step + 1) % 360;
    object.xScale = object.yScale = 1 + 0.1 * std::sin(radians(degreesPerStep * step));
}

void hint(const Ref<DisplayObject>& object, HintOptions options, TransitionManager& transMgr) {
    TransitionOptions back = scaledBy(*object, 0, options.time);
    back.delay = options.delay;
    cycle(object, transMgr, scaledBy(*object, -options.amount, options.time), std::move(back), options.count);
}

void blink(const Ref<DisplayObject>& object, BlinkOptions options, TransitionManager& transMgr) {
    cycle(object, transMgr, {.time = options.time, .alpha = 0},
          {.time = options.time, .delay = options.delay, .alpha = 1}, options.count);
}

void animationUpAndDown(const Ref<DisplayObject>& object, SwingOptions options, TransitionManager& transMgr) {
    cycle(object, transMgr, {.time = options.time, .y = options.first},
          {.time = options.time, .y = options.second}, options.count, std::move(options.onComplete));
}

void animationLeftAndRight(const Ref<DisplayObject>& object, SwingOptions options,
                           TransitionManager& transMgr) {
    cycle(object, transMgr, {.time = options.time, .x = options.first},
          {.time = options.time, .x = options.second}, options.count, std::move(options.onComplete));
}

void animationRepeatTo(const Ref<DisplayObject>& object, double time, Vec2 to, Vec2 restart,
                       TransitionManager& transMgr) {
    // The first move begins where the object stands; restart counts from the second one on.
    const auto again = [=, &transMgr](DisplayObject& moved) {
        moved.x = restart.x;
        moved.y = restart.y;
        animationRepeatTo(&moved, time, to, restart, transMgr);
    };
    transMgr.add(object, {.time = time, .x = to.x, .y = to.y, .onComplete = again});
}

}  // namespace ruxi
