#pragma once

#include "levels/documents/load_level.h"
#include "levels/documents/loader_manager.h"

namespace ruxi::devtools {

// Level documents in a world of their own, which ends with the view.
class RoadView : public Group {
  public:
    // The names are paths below the levels folder. One alone gets the full build; several are a road.
    explicit RoadView(std::vector<std::string> levelNames) : levelNames_(std::move(levelNames)) {}

    void scrollBy(Vec2 way);
    // Falls from the middle of the screen, and rolls to the right.
    void dropBall();
    void togglePause();

  private:
    void build() override;
    void onRemove() override;

    std::vector<std::string> levelNames_;
    Ref<levels::LoaderManager> road_;
    Ref<levels::VandemapLoader> fullBuild_;
    Bounds extent_;
    bool isPaused_ = false;
};

}  // namespace ruxi::devtools
