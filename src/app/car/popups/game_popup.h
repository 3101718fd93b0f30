#pragma once

#include "app/car/document/level_info.h"
#include "lib/layout/psd_ui_manager.h"
#include "lib/popups/popup_motion.h"

namespace ruxi::car {

// Where the popups of a drive lead. Each is called after the popup has removed itself.
struct GameChoices {
    Callback<> onClose, onBack, onReplay, onEdit;
    Callback<const LevelInfo&> onLevel;
};

// What those popups share. Each dims the screen, comes in by itself, and has sounds, timers and transitions
// of its own, which run while the race is paused.
class GamePopup : public Group {
  public:
    explicit GamePopup(GameChoices choices) : choices_(std::move(choices)) {}

  protected:
    // Lays a layout in the middle of the screen, by its layer `cardKey`. Of its buttons "home" and "back" it
    // shows the one that fits; `levelKey` opens the choice of a road.
    LayoutNode& addLayout(const std::string& cardKey, const std::string& replayKey,
                          const std::string& levelKey);
    // The button bounces before `action` is called.
    void addButton(const std::string& key, Callback<> action);
    void leave(const Callback<>& then);
    void popUp();

    GameChoices choices_;
    Context ctx_;
    std::optional<PsdUiManager> uiMgr_;
    std::optional<PopupMotion> popupMotion_;

  private:
    void chooseLevel();
};

// Play on, again, another road, or back.
class GamePause : public GamePopup {
  public:
    using GamePopup::GamePopup;

  private:
    void build() override;
};

// The run is lost: again.
class GameFail : public GamePopup {
  public:
    using GamePopup::GamePopup;

  private:
    void build() override;
};

}  // namespace ruxi::car
