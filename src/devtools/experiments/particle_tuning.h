#pragma once

#include "devtools/experiments/tuned_emitter.h"
#include "devtools/test_base.h"

namespace ruxi::devtools {

// The smoke that `particle_editor` begins with.
Ref<TunedEmitter> addSmoke(Group& parent);

// Sliders for the numbers of a smoke emitter.
class TestParticleEditor : public TestBase {
  public:
    TestParticleEditor() : TestBase("TestParticleEditor") {}

  private:
    void init(const std::any&) override;
};

// Sliders for the car's exhaust "stack2".
class TestParticleStack : public TestBase {
  public:
    TestParticleStack() : TestBase("TestParticleStack") {}

  private:
    void init(const std::any&) override;
};

}  // namespace ruxi::devtools
