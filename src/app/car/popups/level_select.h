#pragma once

#include "app/car/document/level_info.h"
#include "lib/popups/popup_motion.h"
#include "lib/scenes/context.h"

namespace ruxi::car {

class LevelGrid;

struct LevelChoice {
    int pageNo = 1;
    int levelIndex = 1;  // the button's number
    LevelInfo levelInfo;
};

// The popup in which a child chooses a road. It slides in from above, on the page of the last choice. After a
// choice it stays, deaf to touches, until its owner removes it; closing removes it.
class LevelSelect : public Group {
  public:
    explicit LevelSelect(Context& owner, Callback<> onClose = {})
        : owner_(owner), onClose_(std::move(onClose)) {}

    Signal<const LevelChoice&> levelSelect;

  private:
    void build() override;
    void choose(int number);
    void close();
    Vec2 placeAbove() const;

    Context& owner_;
    Callback<> onClose_;
    Ref<Group> paper_;
    LevelGrid* grid_ = nullptr;  // lies on the paper
    std::optional<PopupMotion> popupMotion_;
};

// Asks for a road. `onLevel` gets the popup's page and the road behind the loading overlay, when the popup
// has gone; it is not called when the popup is closed, or `parent` is removed first.
void gotoGame(Context& scene, Group& parent, Callback<int, const LevelInfo&> onLevel);

}  // namespace ruxi::car
