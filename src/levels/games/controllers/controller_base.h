#pragma once

#include "levels/games/mini_game_base.h"
#include "lib/system/object_trans.h"
#include "lib/ui/component/component.h"

namespace ruxi::levels {

class Control;

// The control panel of a mini game: a small level document of the folder "ui", centred on this group. Each
// of its objects is linked to the game objects that have the same mark. This one relays buttons: a press or
// release fires the same trigger of the game object, and a press its player trigger too. A cancelled
// touch counts as a release.
class ControllerBase : public Group {
  public:
    // Making it throws for a panel that is missing or faulty.
    ControllerBase(Control& game, std::vector<Ref<DisplayObject>> controlledTargets, std::string uiName);

    // Moves it at once, and makes that the place where it is shown.
    void setPosition(Vec2 place);
    // These slide it in, and out below the screen.
    void show();
    void hide();
    void hideAtOnce();

    // For cranks, sticks and wheels. Buttons and the console's slider always work.
    void disableAll();
    void enableAll();
    void setPaused(bool isPaused);

  protected:
    void build() override;
    void onRemove() override;

    virtual void initControl(const Ref<DisplayObject>& control, const Ref<DisplayObject>& target);
    virtual Vec2 shownPosition() const;

    // The panel's object whose name a control has under that key.
    Ref<DisplayObject> partOf(const Ref<DisplayObject>& control, const std::string& key) const;
    // Hands an update to the game. Before the first update from a control it fires the target's player
    // trigger, whose orders set up the motors.
    void drive(const DisplayObject& control, const Ref<DisplayObject>& target, const ControlUpdate& update);
    // The same for speeds, which last only while further ones follow.
    void nudge(const DisplayObject& control, const Ref<DisplayObject>& target, const ControlUpdate& update);
    void forgetFirstMoves();

    Control& game_;  // outlives this
    std::string uiName_;
    std::vector<Ref<component::Behaviour>> components_;

  private:
    struct Use {
        bool hasTriggered = false;
        Ref<Timer> reset;
    };
    void loadPanel();
    double hiddenY() const;

    std::vector<Ref<DisplayObject>> controlledTargets_;
    Ref<LevelContext> context_;
    Ref<LevelPiece> loader_;
    std::vector<Subscription> cancellations_;
    std::optional<ObjectTrans> slide_;
    Vec2 initPos_;
    std::map<const DisplayObject*, Use> uses_;  // by control
};

}  // namespace ruxi::levels
