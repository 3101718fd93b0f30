/*
 * Folds several round buttons into one place and fans them out on a tap. tap() opens a closed
 * column with pop() or, when it is open, passes the button to choose(), which records it, folds
 * the column and calls onChoose. buttons_ keeps the order of the icons, while the drawing order
 * changes as chosen buttons come to the front. A touch elsewhere reaches shrink() through the
 * detector, and the choice stays as it was.
 */
#include "app/car/painting/pop_out_column.h"

#include <utility>

#include "app/car/document/car_config.h"
#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/system/path_info.h"
#include "lib/ui/component/button.h"
#include "lib/ui/widget_helper.h"

namespace ruxi::car {

void PopOutColumn::build() {
    for (int index = 0; index < std::ssize(options_.icons); ++index) buttons_.push_back(addButton(index));
    detector_ = addScreenHiddenDetect({this}, [this] { shrink(); });
}

Ref<Group> PopOutColumn::addButton(int index) {
    constexpr double margin = 40;
    const Ref<Group> button = createIn<Group>(*this);
    // Later buttons go beneath earlier ones, so the first icon starts on top. With three icons the
    // pile from the bottom is 2, 1, 0, and selectByIndex(0) takes the third.
    sendToBack(button);
    button->name = pathinfo(options_.icons[index]).basename;
    button->isVisible = index == chosen_;
    const Ref<Image> base = createIn<Image>(*button, buttonImages + "brush_base.png");
    const Ref<Image> icon = createIn<Image>(*button, buttonImages + options_.icons[index]);
    if (options_.fitsIcons)
        zoomObject(*icon, {base->width() - margin, base->height() - margin}, ZoomMode::clamp);
    component::add<component::Button>(*button, {.onRelease = [this, index] { tap(index); }});
    return button;
}

void PopOutColumn::tap(int index) {
    isOpen_ ? choose(index) : pop();
}

void PopOutColumn::choose(int index) {
    chosen_ = index;
    // An open column keeps all buttons visible here and hides them at the end of the fold. A
    // closed one gets no fold, since shrink() returns at once, so the switch has to happen here.
    for (const Ref<Group>& button : buttons_) button->isVisible = isOpen_ || button == buttons_[index];
    bringToFront(buttons_[index]);
    shrink();
    options_.onChoose(index);
}

void PopOutColumn::selectByIndex(int place) {
    // The search must stop at the match, because choose() brings the button to the front and so
    // shifts the places.
    for (int index = 0; index < std::ssize(buttons_); ++index)
        if (indexOf(buttons_[index].get()) == place) return choose(index);
}

void PopOutColumn::pop() {
    constexpr double gap = 10;
    if (std::exchange(isOpen_, true)) return;
    transMgr_.cancelAll();
    double place = 0;
    for (const Ref<Group>& button : buttons_) {
        button->isVisible = true;
        transMgr_.add(button, {.time = 700, .transition = Easing::outElastic, .y = place});
        // Negative y goes upwards: buttons 100 wide come to rest at 0, -110 and -220.
        place -= button->width() + gap;
    }
}

void PopOutColumn::shrink() {
    if (!std::exchange(isOpen_, false)) return;
    transMgr_.cancelAll();
    // Reads chosen_ when a fold ends, so the button left visible is the one chosen by then.
    const auto hideOthers = [this](DisplayObject& button) {
        button.isVisible = &button == buttons_[chosen_].get();
    };
    for (const Ref<Group>& button : buttons_)
        transMgr_.add(button, {.time = 500, .transition = Easing::outExpo, .y = 0, .onComplete = hideOthers});
}

}  // namespace ruxi::car
