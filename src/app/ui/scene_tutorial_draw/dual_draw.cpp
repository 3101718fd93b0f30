#include "app/ui/scene_tutorial_draw/dual_draw.h"

#include "app/ui/corner_buttons.h"
#include "engine/dialogs/toast.h"
#include "engine/display/helpers.h"
#include "lib/config/texts.h"
#include "lib/ui/widget.h"

namespace ruxi::tutorial_draw {

namespace {

double hiddenY(const DisplayObject& button) {
    return screen().T - 0.55 * button.contentHeight();
}

}  // namespace

DualDraw::DualDraw(Context& owner, CanvasManager& canvasLayer, Ref<DrawDataPacker> packer,
                   const std::string& partnerId)
    : owner_(owner),
      canvasLayer_(canvasLayer),
      packer_(std::move(packer)),
      base_(owner, baseOptions(partnerId)) {
    touches_ = canvasLayer_.signals().onTouch.subscribe([this](const TouchEvent& event, int layer) {
        base_.sendTouch(event,
                        {.place = {event.x, event.y}, .brush = canvasLayer_.brush().look(), .layer = layer});
    });
}

connect::BaseCustomPageOptions DualDraw::baseOptions(const std::string& partnerId) {
    // A stream of one byte holds only its version.
    const auto drawBytes = [this] {
        const std::string ended = endedStrokes(packer_->stream());
        return ended.size() > 1 ? ended : "";
    };
    const auto strokeUnder = [this](const TouchId& finger, int layer) {
        const CanvasManager& canvases = canvasLayer_;
        return (layer == 1 ? canvases.outlineCanvas() : canvases.colorCanvas()).strokeUnder(finger);
    };
    return {.partnerId = partnerId,
            .tvPicture = {[this] { return tvLayout(); }, drawBytes, strokeUnder},
            .onPartnerTouch = [this](const RemoteTouch& touch) { canvasLayer_.drawRemoteTouch(touch); },
            .onPartnerChanged = [this] { slideConnectButton(); },
            .onPartnerLost = [] { showToast(connectText("common", "toast_disconnected")); }};
}

MonitorParams DualDraw::tvLayout() const {
    const Bounds& area = canvasLayer_.getBounds();
    return {.screenWH = {screen().RW, area.yMax - screen().T},
            .centre = {screen().CX, screen().CY},
            .canvasPos = area.centre(),
            .canvasScale = canvasLayer_.xScale};
}

void DualDraw::addConnectButton(Group& parent) {
    const auto invite = [this] {
        if (base_.otherDeviceId().empty()) base_.invitePartner();
    };
    connectBttn_ = widget::newEasyButton(
        parent, owner_,
        {.faces = {{.image = "assets/images/buttons/link-on.png", .scale = 0.8}}, .onRelease = invite});
    connectBttn_->name = "link-on";
    putAt(*connectBttn_, leftCorner(2));
    if (base_.otherDeviceId().empty()) return;
    connectBttn_->y = hiddenY(*connectBttn_);
    connectBttn_->isVisible = false;
}

// It is there while the child is alone.
void DualDraw::slideConnectButton() {
    const bool isAlone = base_.otherDeviceId().empty();
    connectBttn_->isVisible = true;
    transMgr_.cancelAll();
    transMgr_.add(connectBttn_, {.time = 300,
                                 .delay = 500,
                                 .y = isAlone ? leftCorner().y : hiddenY(*connectBttn_),
                                 .onComplete = [this, isAlone] { connectBttn_->isVisible = isAlone; }});
}

}  // namespace ruxi::tutorial_draw
