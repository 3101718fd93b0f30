#pragma once

#include "app/ui/scene_mini_game/machine.h"
#include "app/ui/scene_mini_game/reel.h"
#include "app/ui/scene_mini_game/reel_plan.h"

namespace ruxi::mini_game {

// Mixes a character: each reel carries the variants of one body part, and the lever spins
// them until they stop, one after the other.
class SlotMachine : public Machine {
  public:
    explicit SlotMachine(const MachineSetup& setup)
        : Machine(setup), plan_(planReels(role_.data().bones, typeName_)) {}

  private:
    void init() override;
    void resetState() override { indicator_->isVisible = false; }

    void initPickerWheel(LayoutNode& layout);
    void createPart(Group& cell, const std::string& variant, Vec2 room) const;
    void startScroll();
    void stopScroll(Reel& reel);
    void repeatSpinSound();
    void complete();
    CombinationKey getCurrentCombinationKey() const;

    const ReelPlan plan_;
    std::vector<Ref<Reel>> reels_;
    Ref<DisplayObject> indicator_;
    double spinTime_ = 0;  // ms from one spin sound to the next
    Ref<Timer> spinSound_;
};

}  // namespace ruxi::mini_game
