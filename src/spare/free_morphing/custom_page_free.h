#pragma once

#include <functional>

#include "app/ui/scene_morphing/stepped_page.h"
#include "spare/free_morphing/cut_scene.h"
#include "spare/free_morphing/free_document.h"

namespace ruxi::spare {

// The morphing screen's factory for the free mode. Nothing for a role that can't be cut out, or a damaged
// document.
Ref<morphing::Page> newFreePage(morphing::SceneMorphing& scene, const MorphingParams& params);

// Three steps: cut a role's parts out of paper, fill them, draw on them. Finishing saves and goes back.
class CustomPageFree : public morphing::SteppedPage {
  public:
    // A figure that has parts already starts in the second step.
    CustomPageFree(morphing::SceneMorphing& scene, SavedDrawing entry, FreeMorph morph)
        : SteppedPage(scene), entry_(std::move(entry)), morph_(std::move(morph)) {}

    // It is no mixture.
    CombinationKey getCurrentCombinationKey() const override { return {}; }
    CutoffManager& cutoffMgr() const { return cutScene_->cutoffMgr(); }
    SpineRole& role() const { return cutScene_->role(); }
    // The room between the role at rest and a line just above the drawing tools; negative when they overlap.
    double deltaY() const;
    // A role that overlaps the tools slides clear of them, with its sheet and parts, and back.
    void moveUp();
    void moveDown();
    // Always into the same folder; nothing changes on the screen. `done` tells whether it is safe.
    void saveToFile(std::function<void(bool)> done);

  protected:
    void build() override;

  private:
    void addTabs();
    void addSteps();
    void prepareToCut();
    void prepareToColor();
    void prepareToDraw();
    void finish();
    void slideTo(double y);

    SavedDrawing entry_;
    FreeMorph morph_;  // as it was opened
    Ref<CutScene> cutScene_;
    double toolsTop_ = 0;
};

}  // namespace ruxi::spare
