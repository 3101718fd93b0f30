#pragma once

#include "engine/display/container.h"
#include "engine/physics/liquid.h"

namespace ruxi::levels {

// Shows a liquid as one body of water with foam on top, so that its alpha applies to the whole. The snapshot
// behind that covers only the drops that can be seen, and is drawn again only when they have moved. The view
// owns the liquid. Put it at the origin of the frame in which the bodies lie.
class PoolView : public Group {
  public:
    explicit PoolView(Ref<physics::Liquid> liquid) : liquid_(std::move(liquid)) {}

    // Once a tick, after the physics. Pauses the liquid while it is more than a screen's width away.
    void update();
    const Ref<physics::Liquid>& liquid() const { return liquid_; }
    const Ref<Snapshot>& snapshot() const { return snapshot_; }  // empty while no drop can be seen

  private:
    void build() override;
    void onRemove() override;
    void cover(const Bounds& area);
    void dropSnapshot();

    Ref<physics::Liquid> liquid_;
    Ref<Group> shelf_;  // holds the liquid while there is no snapshot
    Ref<Snapshot> snapshot_;
    Bounds covered_;
    long drawnVersion_ = -1;
};

}  // namespace ruxi::levels
