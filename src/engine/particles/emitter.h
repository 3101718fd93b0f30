#pragma once

#include <deque>
#include <limits>
#include <span>

#include "engine/display/group.h"
#include "engine/particles/particle.h"

namespace ruxi {

// A type at an emitter, and when it is born. All of it may change at any time.
struct Emission {
    ParticleType type;
    double rate = 0;                                       // particles a second, or of one burst
    double duration = std::numeric_limits<double>::max();  // ms
    double delay = 0;                                      // ms from the start
};

struct EmitterOptions {
    double x = 0, y = 0;
    double rotation = 0;       // 0 points up, 90 right, 180 down
    bool isLooping = false;    // begins anew when all durations are over; otherwise it stops then
    bool showsMarker = false;  // an arrow, for placing it
    Ref<Group> drawnIn;        // where its particles lie; by default right above it, in its own group
};

// Gives birth to decorative particles: splats, smoke, dust. They stay where they are
// when it moves on, and touch nothing. Its `xScale` multiplies size, speed and emission
// radius of what is born. Removing it ends its particles too; without particles a
// stopped one costs nothing.
class Emitter : public Group {
  public:
    using Options = EmitterOptions;
    explicit Emitter(const EmitterOptions& options);
    ~Emitter() override;

    // The result stays valid as long as the emitter.
    Emission& attach(Emission emission);

    // Nothing happens while it is running.
    void start();
    // At the next update exactly `rate` particles of each type, then it stops.
    void startOnce();
    // Living particles finish.
    void stop() { state_ = State::stopped; }
    bool isActive() const { return state_ != State::stopped; }

    // The oldest first, in the frame of the group that they are drawn in.
    std::span<const Particle> particles() const;
    void clearParticles();

    const char* kind() const override { return "emitter"; }

  protected:
    void build() override;
    void onRemove() override;

  private:
    class Cloud;
    enum class State { stopped, running, once };
    struct Source {
        Emission emission;
        double owed = 0;  // the share of a particle that the last update left over
    };

    void wake(State state);
    void update();
    void emitDue(double milliseconds);
    void emit(const ParticleType& type, int count);
    ParticleOrigin originIn(const Group& home) const;

    EmitterOptions options_;
    std::deque<Source> sources_;
    Ref<Cloud> cloud_;
    State state_ = State::stopped;
    double runTime_ = 0;  // ms since the start of this round
    Subscription everyTick_;
};

// How fast time passes for all emitters and particles: 1 at first, 0 holds them still.
void setParticleTimeScale(double scale);

}  // namespace ruxi
