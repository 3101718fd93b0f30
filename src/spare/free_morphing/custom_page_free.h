#pragma once

#include <functional>
#include <optional>

#include "app/ui/scene_morphing/scene_morphing.h"
#include "lib/ui/step_controller.h"
#include "lib/ui/tab_controller.h"
#include "spare/free_morphing/cut_scene.h"
#include "spare/free_morphing/free_document.h"

namespace ruxi::spare {

// The morphing screen's factory for the free mode. Nothing for a role that can't be cut out, or a damaged
// document.
Ref<morphing::Page> newFreePage(morphing::SceneMorphing& scene, const MorphingParams& params);

// Three steps: cut a role's parts out of paper, fill them, draw on them. Finishing saves and goes back.
class CustomPageFree : public morphing::Page {
  public:
    // A figure that has parts already starts in the second step.
    CustomPageFree(morphing::SceneMorphing& scene, SavedDrawing entry, FreeMorph morph)
        : scene_(scene), entry_(std::move(entry)), morph_(std::move(morph)) {}

    // It is no mixture.
    CombinationKey getCurrentCombinationKey() const override { return {}; }
    CutoffManager& cutoffMgr() const { return cutScene_->cutoffMgr(); }
    // Always into the same folder; nothing changes on the screen. `done` tells whether it is safe.
    void saveToFile(std::function<void(bool)> done);

    // The buttons and tools slide out of the screen, and back.
    void hide();
    void show(double delay = 0);

  protected:
    void build() override;

  private:
    void addTabs();
    void addSteps();
    void prepareToCut();
    void prepareToColor();
    void prepareToDraw();
    void finish();

    morphing::SceneMorphing& scene_;
    SavedDrawing entry_;
    FreeMorph morph_;  // as it was opened
    Ref<CutScene> cutScene_;
    Ref<Group> pickersGroup_;
    std::optional<ObjectTrans> pickersSlide_;
    Ref<TabController> tabController_;
    Ref<StepController> stepController_;
};

}  // namespace ruxi::spare
