#pragma once

#include "engine/display/text.h"
#include "lib/layout/layout_node.h"
#include "lib/system/callback.h"
#include "lib/system/object_trans.h"
#include "lib/ui/component/draggable.h"

namespace ruxi::mini_game {

// The cat's paw of the vending machine. It reaches in from the right edge, as far as the machine, and
// holds out a coin, which a finger takes to the slot. Dropped anywhere else, the coin returns to the paw.
class CatHand {
  public:
    // Takes over the layout's `hand_anchor`, `hand` and `coin_hole`. `onPaid` is called when the
    // coin is let go on the slot.
    CatHand(LayoutNode& layout, TransitionManager& transMgr, Callback<> onPaid);

    // `onRest` is called once it has arrived, unless it was sent away before.
    void show(int price, Callback<> onRest);
    // A finger that holds the coin loses it.
    void hide();
    // The coin vanishes in the slot, and the paw withdraws.
    void playCoinAnimation(Callback<> onCoinIn);
    void resetCoin();

  private:
    void initCoin(LayoutNode& hand);
    void takeCoin();
    void moveCoin(const component::DragEvent& drag);
    void dropCoin();
    void returnCoin();

    TransitionManager& transMgr_;
    Callback<> onPaid_;
    Ref<Group> anchor_;  // what the paw turns about
    Ref<DisplayObject> coinHole_;
    ObjectTrans slide_;
    double hiddenX_;
    Ref<LayoutNode> coin_;
    Vec2 coinHome_;
    Vec2 dragged_;  // where the finger would have the coin, also below the paw, where it cannot follow
    Ref<Text> price_;
    Ref<component::Draggable> drag_;
};

}  // namespace ruxi::mini_game
