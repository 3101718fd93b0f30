#pragma once

#include "app/ui/scene_mini_game/pinball/pinball.h"
#include "app/ui/scene_mini_game/pinball/plunger.h"
#include "levels/level_piece.h"

namespace ruxi::mini_game {

// The pinball machine of the course popup: one ball, on a table that is a scene export. The
// objects that such a table must hold are listed in content/exports/_pinball.json.
class ExportedPinball : public Pinball {
  public:
    static constexpr int tableCount = 3;

    explicit ExportedPinball(const MachineSetup& setup);  // on a random table
    // Tables count from 1, like their files.
    ExportedPinball(const MachineSetup& setup, int table) : Pinball(setup), tableNumber_(table) {}

  private:
    Table buildTable() override;
    Ref<DisplayObject> createBall(const std::string& picture) override;
    void onDrained() override { complete(); }
    void update() override;

    void loadTable();
    void initCollidedObjects();
    void initWatch();

    // These throw when the table lacks the object.
    Ref<DisplayObject> sprite(const std::string& name) const;
    Ref<physics::Joint> joint(const std::string& name) const;
    // A new group in one of the table's, where a sprite lies.
    Ref<Group> addPlace(const std::string& group, const std::string& mark) const;

    const int tableNumber_;
    Ref<levels::LevelPiece> loader_;
    std::optional<Plunger> plunger_;
    std::optional<WatchPointer> watch_;
};

}  // namespace ruxi::mini_game
