#include "lib/motion/animation.h"

#include <array>
#include <memory>

namespace ruxi {

namespace {

struct Loop {
    TransitionManager& transMgr;
    std::array<TransitionOptions, 2> halves;
    int left;  // halves to come, or endless
};

void next(const Ref<DisplayObject>& object, const std::shared_ptr<Loop>& loop, int half) {
    if (loop->left == 0) return;
    if (loop->left != endless) --loop->left;
    TransitionOptions params = loop->halves[half];
    params.onComplete = [loop, half](DisplayObject& object) { next(&object, loop, 1 - half); };
    loop->transMgr.add(object, std::move(params));
}

TransitionOptions scaledBy(const DisplayObject& object, double amount, double time) {
    return {.time = time, .xScale = object.xScale + amount, .yScale = object.yScale + amount};
}

}  // namespace

void cycle(const Ref<DisplayObject>& object, TransitionManager& transMgr, TransitionOptions first,
           TransitionOptions second, int count) {
    const int halves = count == endless ? endless : 2 * count;
    next(object, std::make_shared<Loop>(Loop{transMgr, {std::move(first), std::move(second)}, halves}), 0);
}

void breath(const Ref<DisplayObject>& object, double time, double amount, TransitionManager& transMgr) {
    cycle(object, transMgr, scaledBy(*object, amount, time), scaledBy(*object, -amount, time));
}

void hint(const Ref<DisplayObject>& object, HintOptions options, TransitionManager& transMgr) {
    TransitionOptions back = scaledBy(*object, 0, options.time);
    back.delay = options.delay;
    cycle(object, transMgr, scaledBy(*object, -options.amount, options.time), std::move(back), options.count);
}

}  // namespace ruxi
