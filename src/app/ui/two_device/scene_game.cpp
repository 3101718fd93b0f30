/*
 * Holds the screen together while the game page, the result card and the writing of the drawings
 * each run at their own pace. The page reports the end to go(), which starts the saving, opens the
 * card and celebrates when the card stands and the writing is over. Both ways out, back() and
 * onConnect(), pass through whenSaved() while there is a page, so they wait for a running save.
 * onHide() drops the card and the page, and callbacks that may come later check for them first.
 */
#include "app/ui/two_device/scene_game.h"

#include "app/connect/connect_service.h"
#include "app/ui/two_device/game_page.h"
#include "app/ui/two_device/result_popup.h"
#include "app/ui/way_back.h"
#include "engine/time/clock.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/link/bridge.h"
#include "lib/media/sound_list.h"
#include "lib/motion/floating.h"
#include "lib/scenes/loading.h"
#include "lib/start/logo.h"
#include "lib/storage/storage_status.h"

namespace ruxi::two_device {

namespace {

using connect::Mode;

constexpr int ribbonCount = 200;

// The return type is deduced, so the four factories must share one signature. A mode without a
// game throws.
auto gameOf(Mode mode) {
    switch (mode) {
        case Mode::tutorial:
            return makeLesson;
        case Mode::pingpong:
            return makePingpong;
        case Mode::cooperation:
            return makeCooperation;
        case Mode::vs:
            return makeContest;
        default:
            throw ProgramError(prefixOf(mode) + " is no game");
    }
}

}  // namespace

SceneGame::SceneGame(Mode mode) : mode_(mode) {}
SceneGame::~SceneGame() = default;

void SceneGame::onCreate() {
    repeatFill(*addFullScreenColorBackground(view(), Colour{}), "assets/images/scene/game/grid.png");
    sound_.init();
    sound_.fadeCommonBg();
    // A new object for each visit: a writer left over from the last one goes on setting the old
    // object, not this one.
    saving_ = std::make_shared<Saving>(Saving::notBegun);
    isLeaving_ = false;
    const auto showEmoji = [this](const std::string& payload) {
        if (popup_) popup_->onRemoteCreateEmoji(payload);
    };
    page_ = std::make_unique<GamePage>(*this, GamePageOptions{.mode = mode_,
                                                              .params = info<RemoteDrawParams>(),
                                                              .makeGame = gameOf(mode_),
                                                              .onEnded = [this] { go(); },
                                                              .onLeave = [this] { back(); },
                                                              .onEmoji = showEmoji,
                                                              .onAgain = [this] { restart(); }});
    timerMgr.setTimeout(100, [] { loading::destroy(); });
}

void SceneGame::onShow(ScenePhase phase) {
    if (phase == ScenePhase::did) destroyLogo([] {});
}

void SceneGame::onHide(ScenePhase phase) {
    if (phase != ScenePhase::will) return;
    loading_sprite::hide();
    sound_.destroy();
    // popup_ is emptied before the card is removed, so an emoji that comes meanwhile finds no
    // card.
    if (popup_) std::exchange(popup_, nullptr)->removeSelf();
    page_.reset();
}

// --- The end of the game

void SceneGame::go() {
    const GameResult result = page_->game().result();
    save(result);
    page_->setMask(false);  // the card has its own veil
    const auto send = [this](const std::string& payload) { page_->base().sendSignal("emoji", payload); };
    popup_ = createIn<ResultPopup>(
        view(),
        {.result = result, .onBack = [this] { back(); }, .onAgain = [this] { restart(); }, .onEmoji = send},
        *this);
    popup_->popup([this, evenUnsaved = result.celebratesUnsaved] {
        // The card may stand before the files are written; the sprite fills that gap until
        // celebrate() hides it.
        if (*saving_ == Saving::underWay) loading_sprite::show();
        whenSaved([this, evenUnsaved] { celebrate(evenUnsaved); });
    });
}

void SceneGame::save(const GameResult& result) {
    *saving_ = Saving::underWay;
    // Captures the shared state and not this, since the answer may come after the visit. A failure
    // leaves the state at underWay until the callback given to showSaveFailure() runs, so
    // whenSaved() keeps waiting till then.
    saveToFile(result.drawings, "remote_" + prefixOf(mode_), [saving = saving_](SaveOutcome outcome) {
        if (outcome == SaveOutcome::failed) return showSaveFailure([saving] { *saving = Saving::partly; });
        *saving = outcome == SaveOutcome::saved ? Saving::whole : Saving::partly;
    });
}

void SceneGame::whenSaved(const std::function<void()>& done) {
    // A save that has not begun counts as nothing to wait for, and done then runs before this
    // returns.
    if (*saving_ != Saving::underWay) return done();
    timerMgr.peroidCheck(
        tickTime, [this] { return *saving_ != Saving::underWay; }, done);
}

void SceneGame::celebrate(bool evenUnsaved) {
    loading_sprite::hide();
    if (*saving_ != Saving::whole && !evenUnsaved) return;
    const Ref<Floating> ribbons =
        createIn<Floating>(view(), "assets/images/scene/game/win/ribbon", ribbonCount);
    ribbons->name = "ribbons";
    ribbons->start();
    SoundLoader.play("win_ribbon");
}

// --- Leaving

void SceneGame::restart() {
    if (connect::service() && bridge().link())
        page_->game().restart(*connect::service(), page_->base().restartDeviceId());
}

void SceneGame::back() {
    // Further presses do nothing until onCreate() clears the flag.
    if (std::exchange(isLeaving_, true)) return;
    page_->base().disconnectRemoteDevice();
    loading::start([this] {
        // onHide() may have dropped the page while the loading screen came up.
        if (!page_) return;
        whenSaved([this] {
            sound_.restoreCommonBg();
            gotoPrevScene(info<RemoteDrawParams>().pageNo);
        });
    });
}

bool SceneGame::holdsUnsavedWork() const {
    // Once the saving has begun the work no longer counts as unsaved, whatever its outcome.
    const bool isPlaying = page_ && *saving_ == Saving::notBegun;
    return isPlaying && (page_->hasOwnStrokes() || !page_->base().otherDeviceId().empty());
}

void SceneGame::onConnect(const std::function<void(bool)>& done, const std::string& deviceId) {
    const auto leave = [done] { done(true); };
    if (!page_) return leave();
    if (!page_->base().onConnect(deviceId)) return whenSaved(leave);
    // The save is looked at after the 500 ms, so one that begins in that time is waited for too.
    timerMgr.setTimeout(500, [this, leave] { whenSaved(leave); });
}

}  // namespace ruxi::two_device
