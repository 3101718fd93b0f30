#pragma once

#include <optional>

#include "engine/display/group.h"
#include "engine/link/device_link.h"
#include "lib/link/dialogs.h"
#include "lib/scenes/context.h"
#include "lib/ui/ui.h"

namespace ruxi {

// The character sticker that stands for a device, the same on every device.
std::string deviceSticker(const std::string& deviceId);

// The card behind showSelectDeviceDialog(). The link searches while it is shown. Its
// controls are named "device-<id>", "new-window", "network" and "close".
class DeviceList : public Group {
  public:
    explicit DeviceList(DeviceChoice choice) : choice_(std::move(choice)) {}

  protected:
    void build() override;
    void onRemove() override;

  private:
    void addCard();
    void addFooter();
    void addSwitch(Vec2 place);
    void askGrownUp(Callback<> onPass);
    void addLabel(const std::string& text, Vec2 place);
    void update();
    void layOut();
    void select(const std::string& deviceId);

    DeviceChoice choice_;
    Context ctx_;
    Ref<Group> screenView_;  // of the screen that asked
    Ref<Group> card_, tiles_;
    Ref<DisplayObject> searching_;
    // Each keeps its place, so that none slides under a finger. One that is gone leaves a gap.
    std::vector<std::optional<NearbyDevice>> shown_;
    Subscription everyTick_;
};

}  // namespace ruxi
