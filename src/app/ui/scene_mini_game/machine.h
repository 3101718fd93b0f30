#pragma once

#include <optional>
#include <string>

#include "app/courses/character.h"
#include "engine/display/text.h"
#include "engine/sound/sounds.h"
#include "lib/layout/layout_node.h"
#include "lib/scenes/context.h"
#include "lib/system/callback.h"

namespace ruxi::mini_game {

struct MachineSetup {
    Context& scene;        // runs all timers and transitions, so their callbacks may capture the machine
    std::string gameName;  // also names the machine's sound group and the folder of its layout
    std::string typeName;  // of a role that exists
};

// A toy that comes up with a character of one role. The base has the paper behind it, the
// sounds, the lever, the result popup and the way to the course. A machine builds itself in
// init(), reports what came out with showResult(), and gets ready again in resetState().
// removeSelf() ends everything.
class Machine : public Group {
  public:
    // The last result. It stays until the next one.
    const std::optional<Character>& currentRoleInfo() const { return currentRoleInfo_; }

  protected:
    explicit Machine(const MachineSetup& setup, std::string paper = "assets/images/scene/game/grid.png");

    virtual void init() = 0;
    virtual void resetState() = 0;
    // Another game: the lever, if there is one, goes back first, and then comes resetState().
    virtual void again();
    // An override calls this one too.
    void onRemove() override;

    // Builds the machine's layout on top of what it has so far, and returns its top node.
    Ref<LayoutNode> addLayout(const std::string& topKey = "group");
    // The path of a picture that lies beside that layout, by its name, such as "cell_base".
    std::string imagePath(const std::string& name) const;
    // A press turns the lever by `angle`, and then calls `onPulled`. It is dead until again().
    void initTrigger(const Ref<DisplayObject>& lever, double angle, Callback<> onPulled);
    // Opens the result popup, which leads to the course or to again().
    void showResult(const Character& character);

    // A mixture of the role's variants.
    Character randomCharacter() const;
    // One of the machine's own group: "select" is "egg_machine_select".
    void playSound(const std::string& name, const SoundOptions& options = {}) const;
    // One tick of a run. The faster they follow each other, the softer they are: a quick run is no
    // louder than a slow one.
    void playSpinSound();
    // Calls `onRepeat` after each round with its number from 1. After the last one the object
    // is left fully visible, and `done` is called.
    void blink(const Ref<DisplayObject>& object, double period, int rounds, Callback<int> onRepeat,
               Callback<> done);

    Context& scene_;
    const std::string typeName_;
    const Combination role_;

  private:
    void build() final;
    void go(const Character& character);

    const std::string gameName_, paper_;
    SoundManager sounds_;
    Ref<DisplayObject> lever_;
    bool isLeverUp_ = true;
    std::optional<Character> currentRoleInfo_;
    double lastSpin_ = 0;  // when a tick was heard
};

// The small picture of one of a role's whole characters.
std::string thumbnailOf(const Character& character);
// Lets a group show only where a mask picture is white. The picture lies on the group's middle.
void clipWithMask(LayoutNode& group, const std::string& path);
// A panel's digits for a place of that height: lit ones, which are returned, over unlit ones.
Ref<Text> addDigitDisplay(Group& place, double height, const std::string& zeros, const char* litColour);

}  // namespace ruxi::mini_game
