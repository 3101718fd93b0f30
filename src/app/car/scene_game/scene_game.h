#pragma once

#include "app/car/document/screen_params.h"
#include "lib/scenes/my_scene.h"
#include "lib/system/callback.h"

namespace ruxi::car {

class DriveControls;
class RaceGame;
struct GameChoices;

// Where a child drives the car that it has painted. Without a car it opens the car page; a car or road that
// cannot be loaded gives a hint, and leads back.
class SceneGame : public MyScene {
  public:
    SceneGame();
    ~SceneGame() override;

    // Empty for a moment during a restart.
    const Ref<RaceGame>& game() const { return game_; }

    void pauseGame();
    // These three work behind the loading overlay.
    void restart(LevelInfo levelInfo);
    void edit();  // reopens the car on the car page
    void back();

  private:
    void onCreate() override;
    void onHide(ScenePhase phase) override;
    void startGame();
    bool createGame();
    void prepareFinish();
    GameChoices choices();
    void clearBehindLoading(Callback<> then);
    void clear();
    void leave();

    GameParams params_;
    Ref<Group> gameGroup_;  // another one for each visit
    Ref<RaceGame> game_;
    std::vector<Ref<Texture>> finishPictures_;
    Ref<DriveControls> controls_;
};

}  // namespace ruxi::car
