#pragma once

#include <array>
#include <vector>

#include "engine/display/group.h"
#include "engine/physics/joint.h"

namespace ruxi::mini_game {

// Each half of the screen works one flipper. A finger keeps the flipper it raised, wherever it
// slides, and a flipper drops with its last finger. At first the control is off.
class Flippers : public Group {
  public:
    Flippers(Ref<physics::Joint> leftPivot, Ref<physics::Joint> rightPivot);

    void enableControl() { setControl(true); }
    // Touches pass through to the table again. The flippers stay as they are.
    void disableControl() { setControl(false); }
    void release();

  private:
    struct Side {
        Ref<physics::Joint> pivot;
        double raisingSpeed;
        Ref<DisplayObject> region{};
        std::vector<TouchId> fingers{};
    };

    void build() override;
    void addRegion(Side& side, const char* name, double x);
    void setControl(bool isOn);
    static bool touch(Side& side, const TouchEvent& event);

    std::array<Side, 2> sides_;
};

}  // namespace ruxi::mini_game
