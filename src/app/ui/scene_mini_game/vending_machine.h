#pragma once

#include <vector>

#include "app/ui/scene_mini_game/cat_hand.h"
#include "app/ui/scene_mini_game/machine.h"
#include "app/ui/scene_mini_game/sliding_card.h"
#include "lib/ui/views/pager_slide_view.h"

namespace ruxi::mini_game {

// Sells whole characters from its shelves: the child chooses one, presses the pig, and puts
// the coin that the cat brings into the slot. The price is the place on the shelves.
class VendingMachine : public Machine {
  public:
    explicit VendingMachine(const MachineSetup& setup) : Machine(setup) {}

  private:
    enum class State {
        waiting,   // for a choice
        chosen,    // the pig is out
        reaching,  // the paw is on its way; no other choice until it rests
        offering,  // the paw holds out the coin
        paid,      // until the next game
    };

    void init() override;
    void resetState() override;
    void onRemove() override;

    void initPig(const Ref<DisplayObject>& pig);
    void initPrice(const LayoutNode& layout);
    void initSliderView(const LayoutNode& layout);
    void start();

    void choose(int index, Group& box);
    void pressPig();
    void pay();
    void makeCard();
    void raiseCard();

    State state_ = State::waiting;
    std::vector<Character> characters_;
    int chosen_ = 0;  // index of one of them

    Ref<PagerSlideView> shelves_;
    Ref<DisplayObject> indicator_;
    Ref<Text> price_;
    Ref<DisplayObject> pig_;
    double pigShownX_ = 0, pigHiddenX_ = 0;
    std::optional<ObjectTrans> pigSlide_;
    std::optional<CatHand> hand_;
    Ref<Group> exit_;  // the opening that the card drops into
    Ref<SlidingCard> card_;
};

}  // namespace ruxi::mini_game
