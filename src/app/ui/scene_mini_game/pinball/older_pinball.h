#pragma once

#include "app/ui/scene_mini_game/pinball/pinball.h"
#include "engine/physics/fixture.h"
#include "lib/physics/physic_mtouch_dragger.h"

namespace ruxi::mini_game {

// The earlier pinball machine, which no entry opens: its table is a layout, whose bodies and joints
// are made here. A lost ball is replaced at once, and the game goes on until the score is full.
class OlderPinball : public Pinball {
  public:
    static constexpr int maxScore = 6000;

    explicit OlderPinball(const MachineSetup& setup) : Pinball(setup) {}

  private:
    Table buildTable() override;
    Ref<DisplayObject> createBall(const std::string& picture) override;
    void onDrained() override;
    void update() override;

    void initTargets();
    Ref<DisplayObject> initSpringStick();
    MotorArm initCover();
    Ref<physics::Joint> addFlipper(const std::string& side, double lowerLimit, double upperLimit);

    // Each gives the layer at that path a fixed body, and returns the layer.
    Ref<DisplayObject> addBox(const std::string& path, const physics::Fixture& material);
    Ref<DisplayObject> addDisc(const std::string& path, physics::Fixture material);
    Ref<DisplayObject> addTraced(const std::string& path, const physics::Fixture& material,
                                 const std::string& picture = {});

    Ref<LayoutNode> root_;
    Ref<PhysicMtouchDragger> dragger_;
};

}  // namespace ruxi::mini_game
