#pragma once

#include "app/ui/scene_morphing/combination_scene.h"

namespace ruxi::recorder {

// The morphing scene with a smaller character, which stands on the tray. A variant has to be dropped on the
// parts of its type. Parts are pale until that was done, and the character is complete when none is.
class CombinationScene : public morphing::CombinationScene {
  public:
    using morphing::CombinationScene::CombinationScene;

    Signal<> onAllDropped;

  protected:
    void fitRole(SpinePartialRender& role) const override;
    void placeRole(SpinePartialRender& role) const override;
    void dressRole(SpinePartialRender& role) const override;
    Bounds landingPlace(const SpinePartialRender& role, const std::vector<Partial>& parts) const override;
    void onEveryTypeDropped() override { onAllDropped.emit(); }
};

}  // namespace ruxi::recorder
