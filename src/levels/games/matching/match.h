#pragma once

#include "levels/games/matching/toy_brick.h"

namespace ruxi::levels {

struct MatchGoal;

// Each game object shows the silhouette of one of five shapes. A right drop ends a turn: the picker goes,
// and that object's trigger fires, whose orders decide what follows.
class Match : public ToyBrick {
  public:
    using ToyBrick::ToyBrick;
    void init(const GameObjects& objects, const Values& extension) override;

  private:
    void land(const Ref<DisplayObject>& piece, const MatchGoal& goal);
    void checkPassed(const MatchGoal& goal);
};

}  // namespace ruxi::levels
