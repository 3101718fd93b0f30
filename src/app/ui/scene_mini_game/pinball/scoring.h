#pragma once

#include <map>
#include <optional>
#include <string>

namespace ruxi::mini_game {

// Decides which contacts of the ball count as hits. A body counts once however many of its
// fixtures are touched, and again only after a pause, and after the ball has left another body.
class HitCounter {
  public:
    using BodyId = const void*;

    // For bodies that score. Returns whether this contact is a hit.
    bool began(BodyId body, double time);
    // For all bodies.
    void ended(BodyId body);

  private:
    struct Contacts {
        int count = 0;
        std::optional<double> lastHitTime;
    };
    std::map<BodyId, Contacts> contacts_;
    BodyId lastLeft_ = nullptr;
};

// "1 2 3 0". The thousands may take more than one digit.
std::string scoreText(int score);

}  // namespace ruxi::mini_game
