#include "app/ui/scene_mini_game/pinball/scoring.h"

namespace ruxi::mini_game {

namespace {
constexpr double leastPause = 80;  // ms
}

bool HitCounter::began(BodyId body, double time) {
    Contacts& contacts = contacts_[body];
    if (contacts.count++ > 0 || body == lastLeft_) return false;
    if (contacts.lastHitTime && time - *contacts.lastHitTime <= leastPause) return false;
    contacts.lastHitTime = time;
    return true;
}

void HitCounter::ended(BodyId body) {
    if (const auto known = contacts_.find(body); known != contacts_.end()) --known->second.count;
    lastLeft_ = body;
}

std::string scoreText(int score) {
    std::string text = std::to_string(score / 1000);
    for (const int place : {100, 10, 1}) text += " " + std::to_string(score / place % 10);
    return text;
}

}  // namespace ruxi::mini_game
