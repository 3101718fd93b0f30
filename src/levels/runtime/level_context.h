#pragma once

#include <memory>

#include "levels/documents/loader_manager.h"
#include "levels/runtime/interfaces.h"
#include "levels/runtime/triggers.h"

namespace ruxi::levels {

class CustomClassParser;

// The groups of a game's view, back to front. `view` holds them all.
struct LevelGroups {
    Ref<Group> view, bkgGroup, playGroup, darkGroup, miniGameGroup, drawLayerGroup;
};

// What a host supplies, shared by its context and all sub-levels. All but the sounds may be missing.
struct HostServices {
    Ref<LoaderManager> levelLoader;
    Ref<Camera> camera;  // comes after the first onLoad orders have run
    Ref<GameSounds> sndMgr = new GameSounds;
    Ref<Background> bgLoader;
    LevelGroups ui;
    const LevelContext* carHolder =
        nullptr;  // took the control from the child; a sub-level returns it as it goes
    bool hasPhysics = false;
    bool admitsAllActions = false;  // also those outside the vocabulary
    std::string name = "car";       // the prefix of the sounds of roles
    // Makes the layer in any group. The caller puts it in its place.
    std::function<Ref<PaintingLayer>(LevelContext&, const std::string& figure, const Ref<DisplayObject>& tag)>
        newPaintingLayer;
    std::function<Ref<CuttingScene>(LevelContext&, const CuttingOptions&)> newCuttingScene;
};

// All that actions reach of a running level. A host makes one, fills `host`, `game` and `car`, and hands
// the level's objects to the parser. It must call removeSelf() before it removes car, road and camera,
// also when setting up has thrown.
class LevelContext : public GameContext {
  public:
    LevelContext();

    const std::shared_ptr<HostServices> host;
    Ref<Game> game;
    Ref<Vehicle> car;
    CustomClassParser& parser() const { return *parser_; }

    Values variables;  // by name, without the "$"
    TriggerHub customSignal;
    SignalHub actionSignal;  // for actions that talk to each other

    // They pause and go with the context, in this order.
    PartList physicsJoints;  // by the key of what is held: one motion for each object
    PartList spineObjects;
    PartList enterFrames;  // whatever else runs by itself, or keeps state for an object
    PartList npcs;         // by placeholder
    PartList allWater;
    PartList weather;    // by name
    PartList particles;  // emitters, by name or by their object
    PartList miniGames, insertedGames;
    PartList physicsParticles;        // what pours liquid
    PartList physicsParticleSystems;  // the liquids, by the key they are shared under
    PartList drawLayers;

    // A sub-level shares `host`, and begins with this context's game and car. It has its own variables,
    // timers, triggers and lists, and pauses and goes with this one.
    Ref<LevelContext> addSubLevel(const Ref<DisplayObject>& placeholder);
    const std::vector<Ref<LevelContext>>& subLevels() const { return subLevels_; }
    bool isSubLevel() const { return outer_ != nullptr; }
    LevelContext& root() { return outer_ ? outer_->root() : *this; }
    const Ref<DisplayObject>& placeholder() const { return placeholder_; }
    Ref<LevelPiece> currentLoader;  // of a sub-level: the piece it has loaded
    Ref<LevelContext> parent;       // of the root: the sub-level whose vehicle the car has entered

    // Ends all that the level started. Afterwards no action of this context runs. It leaves pieces, car and
    // camera alone; a sub-level takes itself off its parent's list.
    void removeSelf();
    bool isRemoved() const { return isRemoved_; }

  protected:
    ~LevelContext() override;
    // Also the lists, the sub-levels and, in the root, the road. The host pauses the physics, and keeps
    // touches away.
    void setPaused(bool isPaused) override;

  private:
    explicit LevelContext(std::shared_ptr<HostServices> services);
    std::vector<PartList*> lists();

    std::unique_ptr<CustomClassParser> parser_;
    LevelContext* outer_ = nullptr;
    Ref<DisplayObject> placeholder_;
    std::vector<Ref<LevelContext>> subLevels_;
    bool isRemoved_ = false;
};

}  // namespace ruxi::levels
