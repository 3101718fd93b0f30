#pragma once

#include "levels/exports/godot_node.h"
#include "levels/runtime/game_role.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi::levels {

// An animated figure in a level. It may take the place of a level object, and is then addressed,
// moved along its path and paused like that object.
//
// Events of its animations act by themselves: "audio_a|b" plays one of the sounds, "action_show" and
// "action_hide" switch it, "action_fade_in" and "action_fade_out" take the event's whole number as ms.
class Role : public Group, public GodotObject {
  public:
    struct Setting {
        std::string soundPrefix;  // "car" makes the event "audio_jump" play "car_jump"
        GameContext& ctx;         // must outlive the role's time on display
    };
    // The fixtures up to `numElements` were traced from this part or from those before it.
    struct TracedPart {
        Ref<DisplayObject> target;
        int numElements = 0;
    };

    Role(Ref<SpineAnimation> skeleton, Setting setting);  // see newRole() and newRoleExt()

    const Ref<SpineAnimation> spine;
    GameRole gameRole;  // its actions and states; they end when it is removed
    std::vector<TracedPart> fixturesMap;

    Ref<TrackEntry> playAnim(const std::string& animation, PlayOptions options = {}, int track = 0);
    void resetAnim(int track = 0);              // clears the track, and shows the setup pose
    void setSkin(const std::string& skinName);  // nothing happens without a name

    // On the screen.
    struct Placement {
        Vec2 position, scale;
        double rotation = 0;
    };
    Placement getTransform() const;

    // Takes name, tag, orders, piece and path from a level object.
    void takeOver(const Ref<DisplayObject>& object);
    const Ref<DisplayObject>& replacedObject() const { return replaced_; }
    // From now on the skeleton moves only while it is on screen; with `autoPath` the same holds for the path.
    void watchScreen(bool autoPath);

    // These three end the watching.
    void pause();
    void resume();
    void stopUpdate();  // of skeleton and path
    void onGamePause();
    void onGameResume();
    void clear() { removeSelf(); }

    void preparePathMovement() override;
    void startPathMovement() override;
    void pausePathMovement() override;
    void stopPathMovement() override;
    void setPausedByLoader(bool isPaused) override;

  protected:
    void build() override;
    void onRemove() override;

  private:
    bool obey(const Event& event);
    void playSound(const std::string& choices) const;
    void followScreen(bool autoPath);
    void takePath();
    LevelObject* pathOwner() const;

    Setting setting_;
    Ref<DisplayObject> replaced_;
    Subscription everyTick_;
    bool isGamePaused_ = false;
};

// A hidden role on top of a group, centred on its origin. All its animations fade into one another, but
// for the excepted pairs. A name that leaves the folder of roles is a ProgramError.
Ref<Role> newRole(Role::Setting setting, Group& parent, const std::string& skeletonName, double scale = 1,
                  const SpineAnimation::Exceptions& mixExceptions = {});
// A visible role on top of the stage, around a skeleton that exists. That loses its place, turn and scale.
Ref<Role> newRoleExt(Role::Setting setting, const Ref<SpineAnimation>& skeleton);

// Puts a role at the place of a level object, directly beneath it. Throws when there is none of that name.
void addToLevel(std::string_view uniqueName, const Ref<DisplayObject>& role, const LevelPiece& piece);

// The object itself when it is a role, else the role that has taken its place, else nothing.
Ref<Role> roleOf(const Ref<DisplayObject>& object);

}  // namespace ruxi::levels
