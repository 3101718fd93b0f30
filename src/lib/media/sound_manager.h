#pragma once

#include <string>
#include <vector>

namespace ruxi {

// The sounds of one screen, its `sndMgr`: the common ones of its widgets, groups of
// its own, and control of the background music. That plays on from screen to screen,
// unless `music_state` of the configuration is off.
class SoundManager {
  public:
    explicit SoundManager(std::vector<std::string> groups = {}) : groups_(std::move(groups)) {}

    // Loads and drops the groups: call them when the screen comes and goes.
    void init();
    void destroy();

    void tap();
    void flip();  // a page turned

    void startCommonBg();    // nothing happens while it plays
    void fadeCommonBg();     // plays softly, while a child draws
    void restoreCommonBg();  // as loud as before
    void stopCommonBg();
    void stopAll();  // of the whole program

  private:
    std::vector<std::string> groups_;
};

// Brings the background music to a volume, as far as it plays.
void fadeMusic(double volume, double time = 500);

}  // namespace ruxi
