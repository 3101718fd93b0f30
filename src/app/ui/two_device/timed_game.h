#pragma once

#include "app/ui/two_device/game_page.h"
#include "app/ui/two_device/time_bar.h"

namespace ruxi::two_device {

// Both children draw a character at the same time, each unseen by the other, after a countdown.
// It ends when both have said that they are finished. At the latest each device ends it by its own
// clock, but waits a moment for the strokes that the partner still draws by the other one: both are
// to show the same drawings.
class TimedGame : public Game {
  protected:
    static constexpr double canvasFactor = 1.5;  // the own canvas is so much larger than the screen

    TimedGame(GamePage& page, double seconds);

    // The countdown is over.
    virtual void onCounted() { begin(); }
    void begin();
    // This child draws no more: it has finished, or the game has stopped.
    virtual void onDrawingOver() {}
    virtual GameCanvas& canvas() const = 0;
    // The role for the next round: another mixture, or the same whole character.
    Character nextCharacter() const;

    void onTouch(TouchPhase phase) override;
    void onFingerRelease() override;
    void onUndo() override;
    bool mayPartnerDraw() const override { return !remoteCompleted_; }  // its clock may be ahead
    void onSignal(const std::string& event, const std::string& bytes) override;
    void onStop() override;
    bool needsPartner() const override { return !timeUpAt_; }

    const Character character_;

  private:
    enum class State { counting, drawing, completed, over };

    void countDown(int from);
    void tick() override;
    void onFinish() override;
    void complete();
    void closeDrawing();
    void askToWait();
    void onTimeUp();
    bool hasAllStrokes() const;
    void end();

    State state_ = State::counting;
    bool remoteCompleted_ = false;
    std::optional<double> timeUpAt_;  // on the engine's clock
    Ref<TimeBar> timeBar_;
    Ref<Image> hourglass_;  // while only the other child still draws
    Ref<Text> digit_;
    Ref<Timer> countdown_;
};

}  // namespace ruxi::two_device
