#pragma once

#include "levels/runtime/action.h"

namespace ruxi::levels {

// The level objects that a game plays with.
struct GameObjects {
    std::vector<Ref<DisplayObject>> objects;
    Ref<DisplayObject> endObject;  // its player trigger hands the car back

    // An object whose mark is "MINI_GAME_END" becomes the end object, in place of an earlier one.
    void add(const Ref<DisplayObject>& object);
    std::vector<Ref<DisplayObject>> all(std::string_view mark) const;
    Ref<DisplayObject> find(std::string_view mark) const;  // the last with that mark; empty without one
    // The same, and an error of the level when there is none.
    Ref<DisplayObject> require(std::string_view mark, const LevelPiece* piece) const;
};
// The text under "ext_id" among an object's marks; empty without one.
std::string extIdOf(const Ref<DisplayObject>& object);

// A small game at one spot of the road. This one shows nothing and reacts to nothing; a subclass builds
// itself in init(), and runs all its delays and animations through the game's own registries.
class MiniGameBase : public Game {
  public:
    MiniGameBase(Ref<LevelPiece> piece, LevelContext& context);  // see createMiniGame()

    Ref<LevelPiece> id;  // the piece it runs on
    Ref<LevelContext> ctx;
    TimerManager timerMgr;
    TransitionManager transMgr;
    const Ref<Group> view;  // fixed on the screen, above the level
    bool isStopped = false;
    std::string triggerID;  // of a game that `insert_game` has made

    virtual void init(const GameObjects& /*objects*/, const Values& /*extension*/) {}
    virtual void show() {}
    virtual void hide() {}
    void stop() override { isStopped = true; }
    void callMethod(std::string_view name) override;  // "show" and "hide" too
    SignalHub& signals() override { return signals_; }

    // Calls start(), and makes this the game that orders without an id address.
    void play();
    long playNumber() const { return playNumber_; }  // higher for a later play(); 0 before the first

    // Cancels the game's timers, and unsets level variables such as "$open".
    void clear(const std::vector<std::string>& variables = {});
    // Runs the object's `onPlayerTrigger` orders.
    void playerTrigger(const Ref<DisplayObject>& object) const;

    void setPaused(bool isPaused) override;
    void removeSelf() final;

  protected:
    virtual void onRemove() {}

  private:
    SignalHub signals_;
    long playNumber_ = 0;
};

}  // namespace ruxi::levels
