#pragma once

#include "levels/games/mini_game_base.h"

namespace ruxi::levels {

// The child loads a ball ("bomb") by dragging it. The game's signal then takes the ball away and fires the
// player trigger of "bomb_bounds", whose orders make the shot. Each start() listens once more.
class Cannon : public MiniGameBase {
  public:
    using MiniGameBase::MiniGameBase;

    void init(const GameObjects& objects, const Values& extension) override;
    void start() override;

  private:
    Ref<DisplayObject> bomb_, bombBounds_;
};

}  // namespace ruxi::levels
