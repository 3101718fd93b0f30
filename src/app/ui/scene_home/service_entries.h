#pragma once

#include <optional>

#include "lib/scenes/my_scene.h"
#include "services/feedback/local_rate.h"
#include "services/server/network_module.h"

namespace ruxi::home {

// The home screen's ways to the maker: the online gallery, and the complaint entry of the
// stores that want one. It lasts as long as the screen, and so does an unsent complaint.
class ServiceEntries {
  public:
    void add(MyScene& scene, Vec2 sharePlace);
    // For when the screen is left: removes all that is shown, and no callback runs any more.
    void clear();

  private:
    void share(Group& view);
    void addComplaintEntry(Group& view);

    std::optional<services::NetworkModule> network_;
    std::optional<services::LocalRate> rate_;
    Ref<DisplayObject> noServerTips_;
};

}  // namespace ruxi::home
