#pragma once

#include "levels/runtime/interfaces.h"
#include "lib/layout/layout_node.h"

namespace ruxi::car {

// The scenery behind a road, built from a layout whose groups are endless strips. Their settings: "speed" is
// the share of the camera's way that a strip follows, "auto_speed" its own drift in a tick, and "combine=1"
// repeats it side by side as often as the screen's width needs. Throws when the layout is missing, or its
// name is no plain one.
class Background : public levels::Background {
  public:
    Background(Group& parent, const std::string& layoutName);

    void addToCamera(Camera& camera) override;
    Ref<DisplayObject> layerNamed(std::string_view name) const override { return bkgLayout_->child(name); }
    void setPaused(bool isPaused);  // stops the drift
    void removeSelf() override { bkgLayout_->removeSelf(); }

  private:
    struct Strip {
        Ref<Group> group;
        CameraLayerOptions options;
    };
    Ref<Group> combine(const std::string& key);
    void addStrip(const Ref<Group>& group, const LayoutSetting& setting);

    Ref<LayoutNode> bkgLayout_;
    std::vector<Strip> strips_;
};

}  // namespace ruxi::car
