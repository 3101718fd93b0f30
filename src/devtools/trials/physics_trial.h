#pragma once

#include "engine/physics/outlines.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// Shows things that fall and bounce, one at a time, with a row of controls to
// choose one and to draw the outlines of its bodies.
class PhysicsTrial : public MyScene {
  public:
    // Builds an exhibit in a group. Removing the group must end all of it.
    using Open = void (*)(Group& parent, Context& context);

  protected:
    void onCreate() override;
    void onShow(ScenePhase phase) override;
    void onHide(ScenePhase phase) override;

  private:
    void addControl(const std::string& name, int place, std::function<void()> action);
    void open(Open exhibit);
    void close();

    Context exhibitContext_;  // its timers and transitions end with each exhibit
    Ref<Group> exhibit_;
    Ref<physics::Outlines> outlines_;
};

}  // namespace ruxi::devtools
