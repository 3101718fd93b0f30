// Two children take turns on one drawing. The one who invited begins.

#include "app/connect/connect_service.h"
#include "app/ui/corner_buttons.h"
#include "app/ui/two_device/button_hint.h"
#include "app/ui/two_device/game_page.h"
#include "app/ui/two_device/time_bar.h"
#include "lib/system/screen.h"

namespace ruxi::two_device {

namespace {

constexpr double secondsOfTurn = 20, turnHintLimit = 2000;

// A state machine with one instance on each device: playing, confirming while the finish question
// is open, and waiting. The inviter starts in playing; the invited child keeps the initial waiting
// until "remote_next" arrives. endTurn() and beginTurn() are the two halves of a handover: one
// sends that signal, and the other runs when it reaches the partner's device.
class Pingpong : public Game {
  public:
    explicit Pingpong(GamePage& page)
        : Game(page),
          canvas_(page.addOwnCanvas(1)),
          timeBar_(createIn<TimeBar>(page.underMask(), secondsOfTurn)),
          // Where the time bar is during a turn, so that it hides little of what the other child draws.
          hourglass_(page.addHourglass(screen().T + 20)),
          nextStep_(page.addButton("next", rightCorner(), [this] { endTurn(); })),
          hint_(nextStep_, turnHintLimit, page.scene().transMgr) {
        timeBar_->timeIsUp.add([this] { endTurn(); });
        hourglass_->isVisible = page.params().isRemote;
        if (page.params().isRemote) return;
        state_ = State::playing;
        page.setMask(false);
        page.scene().timerMgr.setTimeout(1000, [this] {
            if (state_ == State::playing) page_.announce("speech_hint_its_your_turn");
        });
    }

  private:
    enum class State { playing, confirming, waiting };

    void tick() override {
        hint_.tick();
        // Confirming stops the clock, and so does a bar that no touch has shown yet.
        if (state_ == State::playing && timeBar_->isVisible) timeBar_->update(tickTime / 1000);
    }

    // The turn's clock starts with its first touch.
    void onTouch(TouchPhase) override {
        hint_.reset();
        timeBar_->isVisible = true;
        page_.showFinish(false);
    }

    void onFingerRelease() override {
        nextStep_->isVisible = true;
        page_.showUndo(true);
    }

    void onUndo() override {
        if (state_ != State::playing) return;
        if (page_.undoOwn()) page_.base().sendSignal("remote_undo");
        hint_.reset();
        // With the turn's last step undone, the buttons go back to the start of the turn, but the
        // clock runs on.
        if (!canvas_->hasUnrecordedSteps()) showStartOfTurn();
    }

    void showStartOfTurn() {
        nextStep_->isVisible = false;
        page_.showUndo(false);
        page_.showFinish(!canvas_->isEmpty());
    }

    void onFinish() override {
        if (state_ != State::playing) return;
        // Outside playing, endTurn(), onUndo() and a second onFinish() return at once, so none of
        // them can act beneath the open question.
        state_ = State::confirming;
        const auto finish = [this] {
            page_.base().sendSignal("remote_end");
            page_.end();
        };
        page_.askToFinish(finish, [this] { state_ = State::playing; });
    }

    void beginTurn() {
        state_ = State::playing;
        hourglass_->isVisible = false;
        // Records what the partner drew, so that hasUnrecordedSteps() speaks of this turn's steps
        // alone.
        closeStep();
        timeBar_->reset();
        page_.setMask(false);
        showStartOfTurn();
        page_.announce("speech_hint_its_your_turn");
    }

    void endTurn() {
        // The button and the clock both lead here; whichever comes second finds the state waiting
        // and sends no second signal.
        if (state_ != State::playing) return;
        closeStep();
        onStop();
        page_.showUndo(false);
        page_.showFinish(false);
        page_.setMask(true);
        // Must follow onStop(), which hides the hourglass with the rest.
        hourglass_->isVisible = true;
        page_.base().sendSignal("remote_next");
    }

    void closeStep() {
        page_.endStrokes();
        canvas_->record();
    }

    bool mayPartnerDraw() const override { return state_ == State::waiting; }

    void onSignal(const std::string& event, const std::string&) override {
        // Signals count in waiting alone, so one that comes during the own turn is dropped.
        if (state_ != State::waiting) return;
        if (event == "remote_next") beginTurn();
        if (event == "remote_undo") page_.undoPartners();
        if (event == "remote_end" && !canvas_->isEmpty()) page_.end();
    }

    void onStop() override {
        state_ = State::waiting;
        hint_.stop();
        nextStep_->isVisible = timeBar_->isVisible = hourglass_->isVisible = false;
    }

    GameResult result() override {
        return {
            .layout = "pingpong_complete", .drawings = {GameDrawing({canvas_})}, .celebratesUnsaved = true};
    }

    void restart(connect::Service& service, const std::string& deviceId) override {
        service.onPinpongDraw(deviceId);
    }

    State state_ = State::waiting;
    Ref<GameCanvas> canvas_;
    Ref<TimeBar> timeBar_;
    Ref<Image> hourglass_;  // while the other child draws
    Ref<ui::Button> nextStep_;
    // Declared after nextStep_, since members are initialised in this order and the hint takes the
    // button.
    ButtonHint hint_;
};

}  // namespace

std::unique_ptr<Game> makePingpong(GamePage& page) {
    return std::make_unique<Pingpong>(page);
}

}  // namespace ruxi::two_device
