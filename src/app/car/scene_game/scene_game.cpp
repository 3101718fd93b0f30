#include "app/car/scene_game/scene_game.h"

#include "app/car/popups/game_finish.h"
#include "app/car/race/helper.h"
#include "app/car/scene_game/drive_controls.h"
#include "engine/device/viewport.h"
#include "engine/display/helpers.h"
#include "lib/scenes/loading.h"
#include "lib/scenes/scene_helper.h"
#include "lib/storage/storage_status.h"
#include "lib/system/logger.h"

namespace ruxi::car {

namespace {

constexpr double restartDelay = 200, revealDelay = 500;

const Translations damagedRaceHint = {{"default", "This car or its road could not be opened."},
                                      {"de", "Dieses Auto oder seine Straße ließ sich nicht öffnen."},
                                      {"es", "No se ha podido abrir este coche o su carretera."},
                                      {"fr", "Impossible d'ouvrir cette voiture ou sa route."},
                                      {"zh_hans", "无法打开这辆车或它的道路。"}};

}  // namespace

SceneGame::SceneGame() = default;
SceneGame::~SceneGame() = default;

void SceneGame::onCreate() {
    params_ = info<GameParams>();
    sndMgr.stopCommonBg();
    gameGroup_ = createIn<Group>(view());
    // The program may end in the middle of a race, and then no screen is hidden.
    gameGroup_->addRemovalHook([this, group = gameGroup_.get()] {
        if (gameGroup_.get() == group && game_) std::exchange(game_, nullptr)->exit();
    });
    if (params_.dataPath.empty()) params_.dataPath = newestCar().value_or(SavedDrawing()).dataDir;
    if (params_.dataPath.empty())
        timerMgr.setTimeout(1, [this] { gotoScene(scene_info::draw({params_.pageNo})); });
    else
        startGame();
}

void SceneGame::startGame() {
    if (!createGame()) {
        clear();
        timerMgr.setTimeout(revealDelay, [this] {
            leave();
            showHint(damagedRaceHint);
        });
        return;
    }
    controls_ = createIn<DriveControls>(view(), *this, game_, [this] { pauseGame(); });
    view().insert(view().indexOf(gameGroup_.get()) + 1, controls_);
    game_->start();
    prepareFinish();
    timerMgr.setTimeout(revealDelay, [game = game_] { loading::destroy([game] { game->startTracking(); }); });
}

// One after the other during the drive: all at once they would stop the card as it flies in.
void SceneGame::prepareFinish() {
    if (!finishPictures_.empty()) return;
    finishPictures_ = GameFinish::pictures();
    const auto prepareNext = [this](const TimerEvent& event) {
        const std::size_t next = event.count - 1;
        if (next > 0) finishPictures_[next - 1]->prepareSmall(1);
        if (next < finishPictures_.size()) finishPictures_[next]->beginSmall();
    };
    timerMgr.setInterval(500, prepareNext, static_cast<int>(finishPictures_.size()) + 1);
}

bool SceneGame::createGame() {
    const std::optional<OpenedCar> car = openCar({params_.dataPath});
    if (!car) return false;
    // The race drops its listeners when it exits, which is before the screen goes.
    game_ = new RaceGame(gameGroup_, *car, params_.levelInfo,
                         {.onControl =
                              [this](bool isControllable) {
                                  if (controls_) controls_->setControllable(isControllable);
                              },
                          .onSuspend = [this] { createIn<GamePause>(view(), choices()); },
                          .onFinish = [this, car] { createIn<GameFinish>(view(), choices(), *car); },
                          .onFail = [this] { createIn<GameFail>(view(), choices()); }});
    try {
        game_->create();
        return true;
    } catch (const ProgramError& error) {
        Log.error(error.what());
        return false;
    }
}

GameChoices SceneGame::choices() {
    return {.onClose = [game = game_] { game->resume(); },
            .onBack = [this] { back(); },
            .onReplay = [this] { restart(params_.levelInfo); },
            .onEdit = [this] { edit(); },
            .onLevel = [this](const LevelInfo& levelInfo) { restart(levelInfo); }};
}

void SceneGame::pauseGame() {
    if (!game_ || game_->isPaused()) return;
    game_->interrupt();
    createIn<GamePause>(view(), choices());
}

void SceneGame::restart(LevelInfo levelInfo) {
    params_.levelInfo = std::move(levelInfo);
    // The callbacks hold the textures until the new race has taken those that it needs.
    clearBehindLoading([this, textures = texturesIn(view())] {
        if (windowHasNewShape())
            gotoScene(scene_info::empty(scene_info::game(params_)));
        else
            timerMgr.setTimeout(restartDelay, [this, textures] { startGame(); });
    });
}

void SceneGame::edit() {
    clearBehindLoading(
        [this] { gotoScene(scene_info::draw({.pageNo = params_.pageNo, .dataDir = params_.dataPath})); });
}

void SceneGame::back() {
    clearBehindLoading([this] { leave(); });
}

void SceneGame::leave() {
    gotoScene((isPrevGallery() ? scene_info::gallery : scene_info::home)({params_.pageNo}),
              transition::back());
}

// Of two wishes for one race the first wins.
void SceneGame::clearBehindLoading(Callback<> then) {
    loading::start([self = Ref(this), game = game_, then] {
        if (!game || self->game_ != game) return;
        cancelAllTouchEvent(self->view());
        self->clear();
        then();
    });
}

void SceneGame::clear() {
    // Controls and popups first: the finish has a car in the race's world.
    for (const Ref<DisplayObject>& child : view().children())
        if (child != gameGroup_) child->removeSelf();
    controls_ = nullptr;
    if (game_) std::exchange(game_, nullptr)->exit();
}

void SceneGame::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    clear();
    gameGroup_ = nullptr;
    finishPictures_.clear();  // the screen is kept for the next race, its large pictures are not
}

}  // namespace ruxi::car
