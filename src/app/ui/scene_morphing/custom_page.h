#pragma once

#include <functional>
#include <optional>
#include <string>

#include "app/ui/scene_morphing/combination_manager.h"
#include "app/ui/scene_morphing/stepped_page.h"

namespace ruxi::morphing {

// The character with its tray, and the buttons that lead on and back. Of its two steps, start and fit,
// it opens in the second, and no button leads to the first.
class CustomPage : public SteppedPage {
  public:
    // A new character of a known role …
    CustomPage(SceneMorphing& scene, const std::string& roleName);
    // … or a saved one, which has no tray.
    CustomPage(SceneMorphing& scene, SavedDrawing entry, MorphDocument document);

    // Empty for a saved one.
    CombinationKey getCurrentCombinationKey() const override;
    bool isChanged() const override { return getCurrentCombinationKey() != firstCombination_; }
    // As a morph document, always into the same folder. `done` tells whether it is safe.
    void saveToFile(std::function<void(bool)> done);

  protected:
    void build() override;

  private:
    void addSavedRole();
    void addTabs();
    void addSteps();

    std::string roleName_;
    SavedDrawing entry_;
    std::optional<MorphDocument> reopened_;
    CombinationManager combinationMgr_;
    CombinationKey firstCombination_;
};

}  // namespace ruxi::morphing
