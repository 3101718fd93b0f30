/*
 * Moves the paw by its anchor and the coin inside the paw. show slides the anchor in, starts the
 * sway and enables the drag, whose callbacks take, move and drop the coin. A drop on the slot
 * calls onPaid_, and playCoinAnimation then sinks the coin and sends the paw away. That leaves the
 * coin shrunk and transparent, and show does not restore it, so resetCoin has to come before the
 * next show.
 */
#include "app/ui/scene_mini_game/cat_hand.h"

#include <algorithm>

#include "engine/display/helpers.h"
#include "lib/motion/animation.h"
#include "lib/system/screen.h"

namespace ruxi::mini_game {

namespace {

constexpr double anchorBeyondMachine = 100, hiddenRotation = -30;
constexpr double coinRim = 10;  // does not count for meeting the slot

TransitionOptions swayTo(double rotation, double scale) {
    return {
        .time = 800, .transition = Easing::inOutSine, .rotation = rotation, .xScale = scale, .yScale = scale};
}

}  // namespace

CatHand::CatHand(LayoutNode& layout, TransitionManager& transMgr, Callback<> onPaid)
    : transMgr_(transMgr),
      onPaid_(std::move(onPaid)),
      anchor_(layout.getChild("hand_anchor").as<Group>()),
      coinHole_(layout.getChild("coin_hole")),
      slide_(anchor_, transMgr),
      hiddenX_(anchor_->x + screen().R) {
    const Ref<LayoutNode> hand = layout.getChild("hand").as<LayoutNode>();
    initCoin(*hand);
    changeParent(hand, *anchor_);
    anchor_->x = hiddenX_;
    anchor_->rotation = hiddenRotation;
}

void CatHand::initCoin(LayoutNode& hand) {
    coin_ = hand.getChild("coin").as<LayoutNode>();
    coin_->centering();
    // Read after centering, since this is the place that returnCoin and resetCoin bring the coin
    // back to.
    coinHome_ = {coin_->x, coin_->y};
    price_ =
        createIn<Text>(*coin_->getChild("coin_text").as<Group>(), {.text = "00",
                                                                   .size = coin_->info("coin_text").height,
                                                                   .font = Font::rounded,
                                                                   .colour = Colour::fromHex("#fff6e5")});
    price_->rotation = -30;
    drag_ = component::add<component::Draggable>(
        *coin_, {.autoMove = false,
                 .onBegan = [this] { takeCoin(); },
                 .onMoved = [this](component::DragEvent& drag) { moveCoin(drag); },
                 .onEnded = [this] { dropCoin(); },
                 .onCancelled = [this] { returnCoin(); }});
    drag_->disable();
}

void CatHand::show(int price, Callback<> onRest) {
    price_->setText(std::to_string(price));
    drag_->enable();
    slide_.in({.time = 500, .x = std::min(screen().R, screen().W) + anchorBeyondMachine});
    const auto sway = [this, onRest = std::move(onRest)] {
        cycle(anchor_, transMgr_, swayTo(-1, 1.02), swayTo(1, 0.98));
        // A transition, not a timer, so that hiding the paw cancels it.
        transMgr_.add(anchor_, {.time = 200, .onComplete = [onRest] { onRest(); }});
    };
    // The turn overlaps the slide and ends just after it: 350 + 200 = 550 ms against 500. Only
    // then does the sway start, and onRest follows 200 ms later, about 750 ms after the call.
    transMgr_.add(anchor_, {.time = 200, .delay = 350, .rotation = 0, .onComplete = sway});
}

void CatHand::hide() {
    drag_->cancel();
    drag_->disable();
    // The sway can be broken off at a scale between 0.98 and 1.02, so the way out also restores 1.
    slide_.out({.time = 300, .x = hiddenX_, .rotation = hiddenRotation, .xScale = 1, .yScale = 1});
}

void CatHand::takeCoin() {
    // The coin may still be gliding home from an earlier drop, and that transition would pull
    // against the finger. The paw stands still during the drag because its sway would carry the
    // coin along.
    transMgr_.cancel(coin_);
    dragged_ = {coin_->x, coin_->y};
    transitions().pause(anchor_.get());
}

void CatHand::moveCoin(const component::DragEvent& drag) {
    // The sum is kept without the limit. If the finger goes 30 below the coin's home and 10 back
    // up, the coin stays at home until the finger has risen the other 20.
    dragged_ = dragged_ + Vec2{drag.dx, drag.dy};
    putAt(*coin_, {dragged_.x, std::min(dragged_.y, coinHome_.y)});
}

void CatHand::dropCoin() {
    const Bounds box = coin_->contentBounds();
    const Bounds core{box.xMin + coinRim, box.yMin + coinRim, box.xMax - coinRim, box.yMax - coinRim};
    if (!core.meets(coinHole_->contentBounds())) return returnCoin();
    drag_->disable();
    onPaid_();
}

void CatHand::returnCoin() {
    transMgr_.add(coin_, {.time = 200, .x = coinHome_.x, .y = coinHome_.y});
    transitions().resume(anchor_.get());
}

void CatHand::playCoinAnimation(Callback<> onCoinIn) {
    // The coin's x and y count within its parent, so the slot's place is converted into those
    // coordinates first.
    const Vec2 slot = coin_->parent()->contentToLocal(coinHole_->worldPlace());
    transMgr_.add(coin_, {.time = 150,
                          .x = slot.x,
                          .y = slot.y,
                          .xScale = 0.8,
                          .yScale = 0.8,
                          .alpha = 0,
                          .onComplete = [this, onCoinIn = std::move(onCoinIn)] {
                              hide();
                              onCoinIn();
                          }});
}

void CatHand::resetCoin() {
    putAt(*coin_, coinHome_);
    coin_->alpha = coin_->xScale = coin_->yScale = 1;
}

}  // namespace ruxi::mini_game
