#pragma once

#include "app/games/car/entities/car_sounds.h"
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

// A sheet with the figure's name and the button "confirm".
class PaintingSheet : public levels::PaintingLayer {
  public:
    PaintingSheet(levels::LevelContext& ctx, std::string figure, Ref<DisplayObject> tag)
        : ctx_(&ctx), figure_(std::move(figure)), tag_(std::move(tag)) {}

    void show(double time) override;
    void hide() override;
    void start() override {}

  private:
    void build() override;
    void onRemove() override { ctx_ = nullptr; }
    void confirm();

    Ref<levels::LevelContext> ctx_;
    std::string figure_;
    Ref<DisplayObject> tag_;
};

}  // namespace ruxi::devtools
