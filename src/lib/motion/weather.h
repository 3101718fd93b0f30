#pragma once

#include <optional>
#include <vector>

#include "engine/display/image.h"
#include "engine/particles/emitter.h"

namespace ruxi {

// Something that falls over the whole screen, a fixed step in each tick. It runs from when it is made
// until it is removed. Its drops are made once and used again and again.
class Weather : public Group {
  public:
    // Hides it, and shows it again where it was.
    void pause() { setState(false, isFrozen_); }
    void resume() { setState(true, isFrozen_); }
    // While the game rests: it stays in view but does not move.
    void setFrozen(bool isFrozen) { setState(isVisible, isFrozen); }

  protected:
    virtual void createDrops() = 0;
    virtual void step() = 0;
    virtual void onRunning(bool /*isRunning*/) {}

  private:
    void build() override;
    void onRemove() override { everyTick_.reset(); }
    void setState(bool isShown, bool isFrozen);

    bool isFrozen_ = false;
    Subscription everyTick_;
};

struct RainOptions {
    int count = 200;
    double width = 24, length = 150, alpha = 0.2;  // of a streak
    double angle = 70;                             // leans the streaks a little; their way stays the same
    double floor = 20;                             // they end this far above the lower edge
};

// Slanted streaks, with a bolt of lightning and a flash now and then. Its parent must be at rest in content
// coordinates.
class Rain : public Weather {
  public:
    using Options = RainOptions;
    explicit Rain(RainOptions options = {}) : options_(options) {}

  private:
    struct Streak {
        Ref<Image> image;
        Vec2 start;
    };
    void createDrops() override;
    void createLightning();
    void step() override;
    void stepLightning();
    void onRunning(bool isRunning) override;

    RainOptions options_;
    std::vector<Streak> streaks_;
    Ref<Image> flash_;
    Ref<Emitter> bolts_;
    ParticleType* bolt_ = nullptr;  // belongs to bolts_
};

struct SnowOptions {
    int count = 200;
    double alpha = 0.8;
    std::optional<Bounds> field;  // on the screen; by default 100 beyond its edges
};

// Flakes that fall straight down the screen. Their parent may scroll, turn and zoom: a flake that leaves the
// field comes back in on the other side.
class Snow : public Weather {
  public:
    using Options = SnowOptions;
    explicit Snow(SnowOptions options = {});

  private:
    struct Flake {
        Ref<Image> image;
        double speed;
    };
    void createDrops() override;
    void step() override;

    SnowOptions options_;
    Bounds field_;
    std::vector<Flake> flakes_;
};

}  // namespace ruxi
