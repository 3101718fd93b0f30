#pragma once

#include "app/ui/scene_morphing/combination_scene.h"

namespace ruxi::recorder {

// The morphing scene with a smaller character, which stands on the tray. Its parts are pale until a variant
// of their type was dropped on it, and it is complete when none is.
class CombinationScene : public morphing::CombinationScene {
  public:
    using morphing::CombinationScene::CombinationScene;

    Signal<> onAllDropped;

  protected:
    void fitRole(SpinePartialRender& role) const override;
    void placeRole(SpinePartialRender& role) const override;
    void dressRole(SpinePartialRender& role) const override;
    void onEveryTypeDropped() override { onAllDropped.emit(); }
};

}  // namespace ruxi::recorder
