#pragma once

#include "app/animations/screen_effect.h"
#include "engine/particles/emitter.h"

namespace ruxi::animations {

// How large and how busy a splash is.
struct SplatNumbers {
    double sizeFactor;
    double interval;  // ms between two moves of the emitter
    int movesPerSound;
    bool fillsScreen = false;  // a wide one too; else only its middle
};

// An emitter that is moved about the screen at short intervals, with a sound.
class Splats : public ScreenEffect {
  public:
    const Emitter& emitter() const { return *emitter_; }

  protected:
    Splats(Context& owner, const SplatNumbers& numbers, const char* sound)
        : ScreenEffect(owner), numbers_(numbers), sound_(sound) {}

    virtual void moveEmitter() = 0;

    const SplatNumbers numbers_;
    Ref<Emitter> emitter_;  // made by the subclass

  private:
    void onStart() override;
    void onStop() override;

    const char* sound_;
    Ref<Timer> timer_;
};

// Black blots along a swinging path or a circle, with drips that run down from them.
class InkSplats : public Splats {
  public:
    static constexpr SplatNumbers plain{.sizeFactor = 4, .interval = 20, .movesPerSound = 6};
    // For the two-device games, where a child has to draw on beneath it.
    static constexpr SplatNumbers connect{.sizeFactor = 2, .interval = 120, .movesPerSound = 1};

    explicit InkSplats(Context& owner, const SplatNumbers& numbers = plain)
        : Splats(owner, numbers, "fruit_machine_ink") {}

  private:
    void build() override;
    void moveEmitter() override;

    bool runsInCircle_ = false;
};

// Bursts of paint anywhere on the screen: one big blot and five small ones, in one of ten colours.
class OilSplats : public Splats {
  public:
    static constexpr SplatNumbers plain{
        .sizeFactor = 2.56, .interval = 60, .movesPerSound = 2, .fillsScreen = true};
    static constexpr SplatNumbers connect{.sizeFactor = 1.28, .interval = 120, .movesPerSound = 1};

    explicit OilSplats(Context& owner, const SplatNumbers& numbers = plain)
        : Splats(owner, numbers, "fruit_machine_oil") {}

  private:
    void build() override;
    void moveEmitter() override;

    ParticleType *big_ = nullptr, *small_ = nullptr;  // the emitter's
};

}  // namespace ruxi::animations
