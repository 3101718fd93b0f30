/*
 * Slides a picker in from the bottom edge and out again. init() hands the shuffled bricks to one,
 * and setPicker() stores the slide and both heights, so it must run before show() or hide().
 */
#include "levels/games/matching/toy_brick.h"

#include "engine/base/random.h"
#include "levels/games/matching/brick_picker.h"

namespace ruxi::levels {

void ToyBrick::init(const GameObjects& objects, const Values&) {
    std::vector<Ref<DisplayObject>> bricks = objects.objects;
    random().shuffle(bricks);
    setPicker(createIn<BrickPicker>(*view, *this, std::move(bricks),
                                    [this, endObject = objects.endObject] { playerTrigger(endObject); }));
}

// Without a slide, which the child would see at the start of the road.
void ToyBrick::setPicker(const Ref<DisplayObject>& picker) {
    pickerView_ = picker;
    slide_.emplace(picker, transMgr);
    shownY_ = picker->y;
    // The height shown is read first: y 700 and a picker 100 high give shownY_ 700 and hiddenY_
    // 800.
    hiddenY_ = picker->y += picker->contentHeight();
    picker->isVisible = false;
}

void ToyBrick::show() {
    pickerView_->isVisible = true;
    slide_->in({.y = shownY_});
}

void ToyBrick::hide() {
    slide_->out({.y = hiddenY_, .onComplete = [](DisplayObject& picker) { picker.isVisible = false; }});
}

}  // namespace ruxi::levels
