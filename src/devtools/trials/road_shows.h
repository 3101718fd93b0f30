#pragma once

#include "app/car/shows/auto_show.h"
#include "app/car/shows/home_scene.h"
#include "devtools/test_base.h"

namespace ruxi::devtools {

// The road show, with a switch to clouds only.
class RoadShowTrial : public TestBase {
  public:
    RoadShowTrial() : TestBase("RoadShow") {}

  private:
    void init(const std::any&) override;
    void onRemove() override;
    void show(bool hasCars);

    std::optional<car::AutoShow> show_;
};

// The village with its block cars, which can be broken and mended.
class HomeRoadTrial : public TestBase {
  public:
    HomeRoadTrial() : TestBase("HomeRoad") {}

  private:
    void init(const std::any&) override;
    void onRemove() override;

    std::optional<car::HomeScene> game_;
};

}  // namespace ruxi::devtools
