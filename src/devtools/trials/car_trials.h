#pragma once

#include "app/car/scene_draw/scene_draw.h"

namespace ruxi::devtools {

// The car page on a random course.
class CarCourseTrial : public car::SceneDraw {
  protected:
    Ref<car::CustomPage> createPage(car::CustomPageOptions options) override;
};

// The free car page with three steps: paint, wheels, stickers. In test mode its control
// "reopen" opens the newest saved car.
class CarToolsTrial : public car::SceneDraw {
  protected:
    Ref<car::CustomPage> createPage(car::CustomPageOptions options) override;
};

}  // namespace ruxi::devtools
