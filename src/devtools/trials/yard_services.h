#pragma once

#include "app/car/vehicles/car_sounds.h"
#include "levels/runtime/level_context.h"

// Plain stand-ins for what a game supplies to its levels.

namespace ruxi::devtools {

// Loads the sounds of the car game, and plays them.
class YardSounds : public car::CarSounds {
  public:
    YardSounds();
    void unload();
};

// A row of far clouds, the layer "cloud1".
class YardSky : public levels::Background {
  public:
    explicit YardSky(Group& parent);

    void addToCamera(Camera& camera) override;
    Ref<DisplayObject> layerNamed(std::string_view name) const override;
    void removeSelf() override { clouds_->removeSelf(); }

  private:
    const Ref<Group> clouds_;
};

}  // namespace ruxi::devtools
