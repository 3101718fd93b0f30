/*
 * Grows a framed drawing out of its gallery cell to the middle of the screen, offers one action
 * and a close button, and shrinks it away again. build() stacks a veil, the card and a second
 * veil, then starts the card at the cell's place and size; only its arrival arms the buttons, and
 * the first press disarms both. Closing flies back to the remembered start. The action hands the
 * card to its callback, which has to call flyTo() or flyBack() later, because the end of that
 * flight is what removes the card.
 */
#include "app/ui/scene_webview/zoom_card.h"

#include <algorithm>

#include "engine/display/helpers.h"
#include "lib/graphics/display.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/widget.h"

namespace ruxi::webview {

namespace {

constexpr Colour grey{0.2, 0.2, 0.2, 0.5};
constexpr double openTime = 250, flyTime = 420, border = 180;

}  // namespace

void ZoomCard::build() {
    name = "card";
    veil_ = addVeil(*this, grey);
    blockTouches(*veil_);
    card_ = createIn<Group>(*this);
    const Ref<Image> frame = createIn<Image>(*card_, images + "ui5-kuang.png");
    cell_->hanger()(createIn<Group>(*card_), {frame->width() - border, frame->height() - border});
    addButtons(*frame);
    upperVeil_ = addVeil(*this, grey);
    upperVeil_->alpha = 0;

    startPlace_ = cell_->localToContent({});
    // The smaller ratio lets the whole frame fit the cell: 200 by 150 against 800 by 500 gives
    // min(0.25, 0.3) = 0.25.
    startScale_ = std::min(cell_->frameSize().x / frame->width(), cell_->frameSize().y / frame->height());
    putAt(*card_, startPlace_);
    card_->scale(startScale_, startScale_);
    veil_->alpha = 0.01;  // at 0 it would let touches through
    owner_.transMgr.add(veil_, {.time = openTime, .alpha = 1});
    owner_.transMgr.add(card_, {.time = openTime,
                                .x = screen().CX,
                                .y = screen().CY,
                                .xScale = 1,
                                .yScale = 1,
                                .onComplete = [this] { isReady_ = true; }});
}

void ZoomCard::addButtons(const Image& frame) {
    buttons_ = createIn<Group>(*card_);
    const auto add = [this](const std::string& image, Callback<> action) {
        const auto release = [this, action] {
            // Tests and clears in one step, so a press during the opening flight or after another
            // press does nothing.
            if (!std::exchange(isReady_, false)) return;
            buttons_->isVisible = false;
            action();
        };
        return widget::newEasyButton(*buttons_, owner_, {.image = image, .onRelease = release});
    };
    const Ref<ui::Button> action = add(options_.actionImage, [this] { act(); });
    action->name = options_.actionName;
    action->scale(1.4, 1.4);
    action->y = frame.height() / 2 - action->height() / 10;
    const Ref<ui::Button> close = add("assets/images/scene/common/ui7-icon-x.png", [this] { flyBack(); });
    putAt(*close, {frame.width() / 2 - 0.15 * close->width(), 0.15 * close->height() - frame.height() / 2});
}

void ZoomCard::act() {
    owner_.transMgr.add(upperVeil_, {.time = 100, .alpha = 1});
    options_.onAction(*this);
}

void ZoomCard::flyTo(Vec2 place, double scale) {
    TransitionManager& transMgr = owner_.transMgr;
    // The callback holds its own reference, which keeps the card alive until removeSelf() has
    // returned.
    transMgr.add(card_, {.time = flyTime,
                         .x = place.x,
                         .y = place.y,
                         .xScale = scale,
                         .yScale = scale,
                         .onComplete = [self = Ref(this)] { self->removeSelf(); }});
    // The fade ends at 400 ms, just before the flight removes the card at 420.
    transMgr.add(card_, {.time = 200, .delay = 200, .transition = Easing::inCirc, .alpha = 0});
    for (const Ref<Rect>& veil : {veil_, upperVeil_}) transMgr.add(veil, {.time = 400, .alpha = 0});
}

}  // namespace ruxi::webview
