#pragma once

#include "app/connect/base_custom_page.h"
#include "strokes/drawing/canvas_manager.h"

namespace ruxi::tutorial_draw {

// Drawing together, for a page that offers it: the button that invites, and the strokes that
// travel between the canvases, the partner and the TV.
class DualDraw {
  public:
    // The packer holds all strokes of the page. `partnerId` is the device that invited this one.
    DualDraw(Context& owner, CanvasManager& canvasLayer, Ref<DrawDataPacker> packer,
             const std::string& partnerId);
    DualDraw(const DualDraw&) = delete;

    connect::BaseCustomPage& base() { return base_; }
    bool hasPartner() const { return !base_.otherDeviceId().empty(); }
    void addConnectButton(Group& parent);

  private:
    connect::BaseCustomPageOptions baseOptions(const std::string& partnerId);
    MonitorParams tvLayout() const;
    void slideConnectButton();

    Context& owner_;
    CanvasManager& canvasLayer_;
    Ref<DrawDataPacker> packer_;
    Ref<ui::Button> connectBttn_;
    TransitionManager transMgr_;
    connect::BaseCustomPage base_;
    Subscription touches_;
};

}  // namespace ruxi::tutorial_draw
