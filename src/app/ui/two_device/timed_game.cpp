/*
 * Takes one child through a round: countdown, drawing, waiting for the partner, end. begin() lifts
 * the mask; the finish button or the time bar then leads to closeDrawing(), which shuts the canvas
 * and signals "remote_end". After that, tick() asks hasAllStrokes() until the partner's own signal
 * has come or the wait after time up has run out, and end() records the canvas. Most methods first
 * check state_, because touches, timers and signals may come at any moment.
 */
#include "app/ui/two_device/timed_game.h"

#include "app/ui/two_device/random_role.h"
#include "engine/dialogs/toast.h"
#include "engine/sound/speech.h"
#include "engine/time/clock.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::two_device {

namespace {

constexpr double secondsInSimulator = 8;
constexpr int firstDigit = 3;
// The partner's clock may have started later, or run more slowly.
constexpr double longestDelay = 3000, delayToTellOf = 1000;

}  // namespace

TimedGame::TimedGame(GamePage& page, double seconds)
    : Game(page),
      character_(page.params().courseInfo ? *page.params().courseInfo : randomCharacter()),
      timeBar_(createIn<TimeBar>(page.underMask(), app().pf.isSimulator ? secondsInSimulator : seconds)),
      hourglass_(page.addHourglass(screen().T + 190)) {
    timeBar_->timeIsUp.add([this] { onTimeUp(); });
    countDown(firstDigit);
}

// From 3 the timer fires four times, a second apart: the calls show 3, 2 and 1, and the last finds
// 0, removes the digit and calls onCounted(). Hence the from + 1 below.
void TimedGame::countDown(int from) {
    digit_ = createIn<Text>(page_.overMask(), {.x = page_.centre().x,
                                               .y = page_.centre().y,
                                               .size = 300,
                                               .font = Font::systemBold,
                                               .colour = {0, 0, 0, 0.5}});
    const auto step = [this, count = from]() mutable {
        if (count == 0) {
            digit_->removeSelf();
            return onCounted();
        }
        digit_->setText(std::to_string(count--));
        SoundLoader.play("connect_common_count");
    };
    countdown_ = page_.scene().timerMgr.setInterval(1000, step, from + 1);
}

void TimedGame::begin() {
    if (state_ != State::counting) return;
    state_ = State::drawing;
    page_.setMask(false);
    timeBar_->isVisible = true;
    speech(page_.text("speech_hint_its_your_turn"));
}

Character TimedGame::nextCharacter() const {
    // An empty path stands for a mixture, so just its type goes on to the next round.
    return character_.spineJsonPath.empty() ? randomCharacter(character_.typeName) : character_;
}

void TimedGame::tick() {
    if (state_ == State::completed && hasAllStrokes()) return end();
    // The bar runs on after this child has finished: its timeIsUp sets timeUpAt_, without which a
    // silent partner would hold the round open.
    if (state_ != State::counting) timeBar_->update(tickTime / 1000);
}

void TimedGame::onTouch(TouchPhase phase) {
    if (phase == TouchPhase::began) page_.showFinish(false);
}

void TimedGame::onFingerRelease() {
    page_.showUndo(true);
    page_.showFinish(true);
}

void TimedGame::onUndo() {
    if (state_ != State::drawing) return;
    // The signal depends on the result, so that an undo without effect here takes no stroke from
    // the partner's copy.
    if (page_.undoOwn()) page_.base().sendSignal("remote_undo");
    if (!canvas().isEmpty()) return;
    page_.showUndo(false);
    page_.showFinish(false);
}

void TimedGame::onFinish() {
    if (state_ == State::drawing) page_.askToFinish([this] { complete(); });
}

void TimedGame::complete() {
    closeDrawing();
    if (!remoteCompleted_) askToWait();
}

void TimedGame::closeDrawing() {
    state_ = State::completed;
    page_.endOwnStrokes();  // one may have run on under the question
    page_.hideTvButton();
    page_.showFinish(false);
    page_.setMask(true);
    onDrawingOver();
    // This goes out after the strokes are ended: once it has arrived, the partner's onSignal()
    // drops later events and its mayPartnerDraw() is false.
    page_.base().sendSignal("remote_end");
}

void TimedGame::askToWait() {
    hourglass_->isVisible = true;
    showToast(page_.text("speech_on_wait_hint"));
    speech(page_.text("speech_on_wait_hint"));
}

void TimedGame::onTimeUp() {
    timeUpAt_ = engineTime();
    // An open question is closed first, so that a late answer can't run complete() after the time
    // has closed the drawing.
    page_.closeQuestion();
    if (state_ == State::drawing) closeDrawing();
    page_.scene().timerMgr.setTimeout(delayToTellOf, [this] {
        if (state_ == State::completed) askToWait();
    });
}

bool TimedGame::hasAllStrokes() const {
    if (remoteCompleted_) return true;
    // With time up at 60000 and a silent partner this turns true at 63000; with no other device it
    // is true at once.
    return timeUpAt_ && (page_.base().otherDeviceId().empty() || engineTime() - *timeUpAt_ >= longestDelay);
}

void TimedGame::onSignal(const std::string& event, const std::string&) {
    if (remoteCompleted_) return;
    if (event == "remote_undo") page_.undoPartners();
    if (event == "remote_end") remoteCompleted_ = true;
}

void TimedGame::end() {
    page_.endStrokes();
    canvas().record();
    // The TV is let go but remembered, so that it shows the next round too.
    const std::string tv = app().config.tvConnected;
    page_.base().tv().disconnect();
    app().config.tvConnected = tv;
    stopSpeaking();
    hideToast();  // "please wait" would lie over the card's buttons
    page_.end();
}

void TimedGame::onStop() {
    state_ = State::over;
    // The game may stop during the countdown, and the timer would then still call onCounted().
    page_.scene().timerMgr.clearTimer(countdown_);
    digit_->removeSelf();
    timeBar_->isVisible = hourglass_->isVisible = false;
    onDrawingOver();
}

}  // namespace ruxi::two_device
