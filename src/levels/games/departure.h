#pragma once

#include "levels/games/mini_game_base.h"

namespace ruxi::levels {

struct DepartureOptions {
    Ref<DisplayObject> tail;  // the last part of the lorry or train
    Ref<DisplayObject> endObject;
    std::vector<Ref<DisplayObject>> cargo;
};

// The end of a game in which a lorry or train drives off to the right, on the joints of its piece that are
// named "wheel_joint". One that stops on the screen never ends the game.
class Departure {
  public:
    Departure(MiniGameBase& game, DepartureOptions options) : game_(game), options_(std::move(options)) {}

    // Starts the motors; nothing happens without a tail. Once that has left the screen the camera turns back,
    // the motors stop, the end object's trigger fires, the cargo vanishes, and `onGone` is called. The wait
    // is a timer of the game, so this object need not be kept.
    void start(Callback<> onGone = {}) const;

  private:
    void finish() const;

    MiniGameBase& game_;
    DepartureOptions options_;
};

}  // namespace ruxi::levels
