#pragma once

#include <optional>
#include <string>

#include "app/ui/scene_morphing/combination_manager.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// The walker in every look that parts can have, and the materials. Below them a character to fill
// and draw on; "reopen" shows what was saved of it on the morphing screen.
class PaintedPartsTrial : public MyScene {
  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;
    void onDestroy() override { combinationMgr_.reset(); }

  private:
    void addWalkers();
    void addMaterials();
    void addCharacter();
    void addControls();
    void addCaption(const std::string& text, Vec2 place);
    void nextFill();
    void crossOver();

    std::optional<morphing::CombinationManager> combinationMgr_;
    SavedDrawing entry_;
    std::size_t fill_ = 0;
    Ref<Group> crossing_;
};

}  // namespace ruxi::devtools
