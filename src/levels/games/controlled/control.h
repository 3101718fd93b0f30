#pragma once

#include "levels/games/controllers/controller_base.h"

namespace ruxi::levels {

// A game that is played with a control panel. The controls drive what the `onPlayerTrigger` orders of the
// game objects have set up; this plain one is ended by the level's orders. Options: `ext_typename` names the
// controller, `ext_ui` its panel, `stickRadius` gears a crank.
class Control : public MiniGameBase {
  public:
    using MiniGameBase::MiniGameBase;

    Ref<ControllerBase> controller;
    // For a crank: its radius, and the one way (1 or -1) in which it acts.
    std::optional<double> stickRadius, direction;

    void init(const GameObjects& objects, const Values& extension) override;
    void show() override { controller->show(); }
    void hide() override { controller->hide(); }
    void start() override;
    // The controls stay dead afterwards.
    void stop() override;
    void setPaused(bool isPaused) override;

    // Hands the update to each action of the object's player trigger.
    virtual void onControlUpdate(const Ref<DisplayObject>& object, const ControlUpdate& update);

  protected:
    static constexpr double tickerInterval = 20;

    // init(), for a game whose options have other defaults.
    void initWith(Values defaults, const GameObjects& objects, const Values& extension);
    virtual std::vector<Ref<Action>> drivenActions(const Ref<DisplayObject>& object) const;
    // An update that runs joint motors at full strength.
    static ControlUpdate motorAt(double speed);

    void run(std::string_view orders, const Ref<DisplayObject>& object, const Values& extra = {}) const;
    // Stops this game, and turns the camera back to the car.
    void returnToCar(const Ref<DisplayObject>& object) const;
    // Whether the variable holds this text. The flag true is not the text "true".
    bool variableIs(const std::string& variable, std::string_view text) const;
};

}  // namespace ruxi::levels
