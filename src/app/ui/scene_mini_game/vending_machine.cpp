/*
 * Runs a purchase as a chain of states, moved on by the child's touches and by the ends of
 * animations. A choice brings out the pig, the pig calls the hand with the coin, and the hand
 * reports the payment, after which a card slides into the exit and stands up. Pressing the card
 * shows the result. state_ decides which presses count, and resetState goes back to waiting for
 * the next game.
 */
#include "app/ui/scene_mini_game/vending_machine.h"

#include "app/ui/scene_mini_game/vending_shelves.h"
#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "lib/graphics/display.h"
#include "lib/motion/animation.h"
#include "lib/system/screen.h"
#include "lib/system/touch_blockers.h"
#include "lib/ui/component/button.h"

namespace ruxi::mini_game {

namespace {

constexpr double cardFrame = 24;
constexpr Vec2 exitSize{555, 138};

std::string twoDigits(int number) {
    // Pads without cutting: 7 becomes "07" and 12 stays "12".
    return (number < 10 ? "0" : "") + std::to_string(number);
}

}  // namespace

// --- Building

void VendingMachine::init() {
    // This list has to be filled before initSliderView, which builds the shelves from it. start
    // comes last because it scrolls those shelves.
    characters_ = wholeCharacters(typeName_);
    const Ref<LayoutNode> layout = addLayout();
    initPig(layout->getChild("pig"));
    hand_.emplace(*layout, scene_.transMgr, [this] { pay(); });
    const Ref<DisplayObject> opening = layout->getChild("exit");
    exit_ = createIn<Container>(*layout, opening->x, opening->y, exitSize.x, exitSize.y);
    initPrice(*layout);
    initSliderView(*layout);
    start();
}

void VendingMachine::onRemove() {
    hand_.reset();
    Machine::onRemove();
}

void VendingMachine::initPig(const Ref<DisplayObject>& pig) {
    pig_ = pig;
    // This is worked out from the layout's x before the next line overwrites it. A pig 200 wide,
    // anchored at its middle, waits 110 beyond the right edge of the screen, so its near side is
    // 10 clear of it.
    pigShownX_ = pig->x + 0.4 * pig->width();
    pig->x = pigHiddenX_ = screen().R + 0.55 * pig->width();
    pigSlide_.emplace(pig, scene_.transMgr);
    component::add<component::Button>(*pig, {.overScale = 1, .onPress = [this] { pressPig(); }});
}

void VendingMachine::initPrice(const LayoutNode& layout) {
    price_ = addDigitDisplay(*layout.require<Group>("price/text"), layout.info("price/text").height, "00",
                             "#0aa824");
}

void VendingMachine::initSliderView(const LayoutNode& layout) {
    shelves_ = addShelves(layout, characters_, [this](int index, Group& box) { choose(index, box); });
    // The shelves jump to the last page unseen by any animation, so that start can scroll from
    // there to the first.
    shelves_->swithToPageImmediatly(shelves_->getTotalPageNum());

    indicator_ = createIn<Image>(*this, imagePath("indicator"));
    indicator_->name = "indicator";
    indicator_->isVisible = false;
    putAt(*indicator_, windowPlace());
}

// The shelves scroll up from their last page, to show that there is more than one.
void VendingMachine::start() {
    const Ref<Rect> cover = addFullScreenColorBackground(*this, {});
    cover->isVisible = false;
    // The cover can't be seen but still takes touches, so nothing can be chosen while the shelves
    // scroll. It is removed when the scroll reports its end. The scroll time grows with the number
    // of pages: four pages take 600 ms.
    cover->isHitTestable = true;
    blockTouches(*cover);
    scene_.timerMgr.setTimeout(800, [this, cover] {
        shelves_->swithToPage(1, 150 * shelves_->getTotalPageNum(), [cover] { cover->removeSelf(); });
    });
}

// --- Buying

void VendingMachine::choose(int index, Group& box) {
    // While the hand offers the coin another choice is still accepted: the state falls back to
    // chosen, and the hand is hidden again below. Once the coin is paid, chosen_ stays fixed until
    // the reset.
    if (state_ == State::reaching || state_ == State::paid) return;
    state_ = State::chosen;
    chosen_ = index;
    // One indicator serves all boxes and moves into the one chosen. It keeps its position, since
    // the window lies at the same place in each box.
    box.insert(indicator_);
    indicator_->isVisible = true;
    playSound("select");
    // The price is the index counted from one, so index 4 shows "05". pressPig hands the same
    // number to the hand.
    price_->setText(twoDigits(index + 1));
    pigSlide_->in({.time = 300, .x = pigShownX_, .xScale = 1, .yScale = 1, .onComplete = [this] {
                       breath(pig_, 800, 0.05, scene_.transMgr);
                   }});
    hand_->hide();
}

void VendingMachine::pressPig() {
    if (state_ != State::chosen) return;
    state_ = State::reaching;
    scene_.sndMgr.tap();
    pigSlide_->out({.time = 200, .x = pigHiddenX_});
    hand_->show(chosen_ + 1, [this] {
        // If the coin has gone in before this callback comes, the state is already paid and must
        // not fall back to offering, which would open the shelves to another choice.
        if (state_ == State::reaching) state_ = State::offering;
    });
}

void VendingMachine::pay() {
    state_ = State::paid;
    playSound("switch");
    hand_->playCoinAnimation([this] { scene_.timerMgr.setTimeout(500, [this] { makeCard(); }); });
}

void VendingMachine::makeCard() {
    const Character& character = characters_[chosen_];
    const auto take = [this, character] {
        playSound("select");
        showResult(character);
    };
    const Ref<Image> thumbnail = create<Image>(thumbnailOf(character));
    // The frame is taken off on both sides, which leaves 243 by 257 for the thumbnail.
    zoomObject(*thumbnail, cardSize - Vec2{cardFrame, cardFrame} * 2);
    card_ = createIn<SlidingCard>(*exit_,
                                  {.size = cardSize,
                                   .picture = {create<Image>(imagePath("card")), thumbnail},
                                   .fold = 0.5,
                                   .onPress = take},
                                  scene_.transMgr);
    card_->anchorY = 0.2;
    card_->y = -cardSize.y;
    playSound("processing");
    card_->slide({.time = 500, .delay = 2000, .transition = Easing::outExpo, .y = 0, .onComplete = [this] {
                      raiseCard();
                  }});
}

// The opening is less than half as high as the card, so the card stands up in front of it.
void VendingMachine::raiseCard() {
    // The card's target is computed from exit_->y, which counts in the coordinates of the exit's
    // parent, so the card has to move to that parent first.
    changeParent(card_, *exit_->parent());
    const double floor = exit_->y + exitSize.y / 2;
    scene_.transMgr.add(card_, {.time = 300,
                                .transition = Easing::outBack,
                                .y = floor - (1 - card_->anchorY) * cardSize.y,
                                .values = card_->unfolding()});
}

void VendingMachine::resetState() {
    state_ = State::waiting;
    // Needs the card that makeCard has built, so a reset belongs after a purchase.
    card_->removeSelf();
    indicator_->isVisible = false;
    hand_->resetCoin();
}

}  // namespace ruxi::mini_game
