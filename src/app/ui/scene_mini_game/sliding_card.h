#pragma once

#include <vector>

#include "engine/display/shape.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"

namespace ruxi::mini_game {

struct SlidingCardOptions {
    Vec2 size;
    std::vector<Ref<DisplayObject>> picture;  // printed on it, back to front, about its middle
    double fold = 0;                          // the share of its height by which its lower edge is raised
    Callback<> onPress;
};

// A printed card that a machine hands out, bent as if it leaned back. It takes no touch
// until it has slid out; then it breathes, and can be pressed once.
class SlidingCard : public Rect {
  public:
    using Options = SlidingCardOptions;
    SlidingCard(Options options, TransitionManager& transMgr);

    // The `onComplete` of the motion is called once the card can be pressed.
    void slide(TransitionOptions motion);
    // Further `values` for that motion, which bring the lower edge down to its place.
    std::vector<Drive> unfolding();

    // Of the bent card, not of the flat one.
    std::optional<Bounds> localBounds() const override;

  protected:
    void build() override;

  private:
    void offer();

    Options options_;
    TransitionManager& transMgr_;
};

}  // namespace ruxi::mini_game
