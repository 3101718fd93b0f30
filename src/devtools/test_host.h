#pragma once

#include "devtools/test_base.h"
#include "lib/scenes/my_scene.h"

namespace ruxi::devtools {

// The screen of one test, which gets the screen's parameters. Leaving removes the test and stops the physics.
class TestHost : public MyScene {
  public:
    using Factory = Ref<TestBase> (*)(Group& parent);
    explicit TestHost(Factory factory) : factory_(factory) {}

  protected:
    void onCreate() override;
    void onHide(ScenePhase phase) override;

  private:
    Factory factory_;
    Ref<TestBase> test_;
    Subscription screenLog_;
};

// For a row of the table.
template <class Test>
Ref<Scene> hosted() {
    return new TestHost([](Group& parent) -> Ref<TestBase> { return createIn<Test>(parent); });
}

}  // namespace ruxi::devtools
