#pragma once

#include <memory>
#include <string>

#include "app/ui/two_device/game_result.h"

namespace ruxi::connect {
class Service;
}

namespace ruxi::two_device {

class GamePage;

// The rules of one game. Its constructor adds canvases and controls to the page, and begins it.
// Once the page has stopped, only result() and restart() are called.
class Game {
  public:
    Game(const Game&) = delete;
    virtual ~Game() = default;

    virtual void tick() = 0;

    // What this child does.
    virtual void onTouch(TouchPhase phase) = 0;
    virtual void onFingerRelease() = 0;
    virtual void onUndo() = 0;
    virtual void onFinish() = 0;

    // What the partner does. Signals are unchecked.
    virtual bool mayPartnerDraw() const = 0;
    virtual void onPartnerTouch() {}
    virtual void onSignal(const std::string& event, const std::string& bytes) = 0;

    // Otherwise the loss of the partner does not break the game off: it is about to end by itself.
    virtual bool needsPartner() const { return true; }

    // The game has ended, or the partner is lost: its controls go.
    virtual void onStop() = 0;
    virtual GameResult result() = 0;
    // Invites the partner to another round.
    virtual void restart(connect::Service& service, const std::string& deviceId) = 0;

  protected:
    explicit Game(GamePage& page) : page_(page) {}

    GamePage& page_;
};

std::unique_ptr<Game> makeLesson(GamePage& page);
std::unique_ptr<Game> makePingpong(GamePage& page);
std::unique_ptr<Game> makeCooperation(GamePage& page);
std::unique_ptr<Game> makeContest(GamePage& page);

}  // namespace ruxi::two_device
