#pragma once

#include "levels/runtime/level_context.h"

namespace ruxi::car {

// A backdrop for the whole screen: the beginning of the road, where a saved car waits. It has no physics and
// runs no orders. A car or road that cannot be loaded is left out.
class StartLine : public Group {
  public:
    explicit StartLine(std::string dataPath) : dataPath_(std::move(dataPath)) {}

  private:
    void build() override;
    void onRemove() override;
    void parkCar();

    std::string dataPath_;
    Ref<levels::LevelContext> carContext_ = new levels::LevelContext;
    Ref<levels::LoaderManager> road_;
};

}  // namespace ruxi::car
