#pragma once

#include "app/ui/scene_monitor/mirror.h"
#include "lib/link/dialogs.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::monitor {

// The big screen: mirrors the page of one other device, keeps the last picture when that
// leaves, and is free for the next that asks.
class SceneMonitor : public MyScene {
  public:
    void onConnect(const std::function<void(bool)>& done, const std::string& deviceId) override;

  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;

  private:
    void follow(const MonitorParams& params);
    void letGo();
    void addBackButton();

    Ref<Mirror> mirror_;
    std::string otherDeviceId_;
    Dialog quitDialog_;
    Subscription listening_, keys_;
};

}  // namespace ruxi::monitor
