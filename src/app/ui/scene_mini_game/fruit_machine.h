#pragma once

#include <array>
#include <vector>

#include "app/animations/screen_effect.h"
#include "app/ui/scene_mini_game/light_run.h"
#include "app/ui/scene_mini_game/machine.h"

namespace ruxi::mini_game {

// A light runs round a ring of whole characters and items, and a display in the middle shows
// the lit one. A character ends the game; an item plays a prank, and most send the light on.
class FruitMachine : public Machine {
  public:
    explicit FruitMachine(const MachineSetup& setup) : Machine(setup) {}

    // Numbered as in the layout: "item1" is the snail.
    enum class Item { none, snail, rocket, paintPot, reverse, octopus, popper };

  private:
    struct Field {
        Item item = Item::none;
        Ref<DisplayObject> light;
        Ref<DisplayObject> picture;  // what the display shows of it
        // Of a field without an item:
        Ref<Group> cell;
        int character = 0;
    };

    void init() override;
    void again() override;
    void resetState() override;

    void addCell(Field& field, const LayoutNode& slots, int number);
    void addItem(Field& field, LayoutNode& layout);
    Ref<DisplayObject> addToDisplay(const Ref<DisplayObject>& picture);
    void initTestModeTrigger();
    void randomItems();
    void showThumbnail(const Field& field);
    void updateShow(int place);

    void startRun();
    void runOn(int direction, double interval);
    void step();
    void complete();
    void playAnimation(const Ref<animations::ScreenEffect>& effect, int blinks);

    std::vector<Character> characters_;
    std::vector<Ref<DisplayObject>> portraits_;  // of each of them, in the display
    std::array<Field, ringSize> fields_;
    Ref<Group> show_;
    Vec2 showSize_;
    Ref<animations::ScreenEffect> effect_;  // of the last item

    RunLengths lengths_;
    LightRun run_{{}, 0};       // under way, or waiting for the lever
    int place_ = restingPlace;  // of the field that the display shows
    Subscription everyTick_;
};

}  // namespace ruxi::mini_game
