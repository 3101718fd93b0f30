#pragma once

#include "levels/runtime/level_context.h"

// Plain stand-ins for what a game supplies to its levels.

namespace ruxi::devtools {

// Loads the sounds of the car game, and plays them.
class YardSounds : public levels::GameSounds {
  public:
    static constexpr const char* group = "car";
    YardSounds();
    void unload();

    void play(const std::string& name) override;
    void truckMove(const std::string& name) override;
    void setTruckMoveSpeed(const std::string& name, double value) override;
    void truckStop(const std::string& name) override;
    void fadeOutAlarm() override;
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
