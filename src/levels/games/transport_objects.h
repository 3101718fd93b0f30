#pragma once

#include "levels/games/mini_game_base.h"

namespace ruxi::levels {

// The child drags cargo ("object") onto a lorry ("truck_tail"). The level switches dragging on and off, and
// sends the game's signal when the lorry is full; then that leaves.
class TransportObjects : public MiniGameBase {
  public:
    using MiniGameBase::MiniGameBase;
    void init(const GameObjects& objects, const Values& extension) override;
};

}  // namespace ruxi::levels
