#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/display/object.h"
#include "engine/draw/fill.h"

namespace ruxi::devtools {

// An emitter that is described by named numbers, which may change at any time; absent ones are 0. A particle
// takes each value at birth, as its base ± a random share of its variance. `maxParticles` are born in each
// `particleLifespan` (seconds), for `duration` seconds or, when that is negative, without end. Size and
// colour run from start to finish, and a negative `gravityy` rises. All particles are drawn as one batch.
class TunedEmitter : public DisplayObject {
  public:
    using Parameters = std::map<std::string, double, std::less<>>;
    TunedEmitter(const std::string& textureFileName, Parameters parameters);

    Parameters parameters;

    struct Particle {
        Vec2 place, velocity;
        double tangentialAcceleration;  // across the line from the emitter, clockwise
        double age, lifespan;
        double startSize, finishSize;
        Colour startColour, finishColour;
    };
    const std::vector<Particle>& particles() const { return particles_; }  // the oldest first

    const char* kind() const override { return "emitter"; }
    bool covers(Vec2) const override { return false; }

  private:
    void build() override;
    void onRemove() override { everyTick_.reset(); }
    void draw(Painter& painter) override;

    double value(std::string_view key) const;
    double varied(std::string_view key, std::string_view varianceKey) const;
    Colour variedColour(const std::string& prefix) const;
    void move(double seconds);
    void emit(double seconds);
    Particle newParticle() const;

    Fill fill_;
    std::vector<Particle> particles_;
    double runTime_ = 0;
    double owed_ = 0;  // the share of a particle that the last tick left over
    Subscription everyTick_;
};

}  // namespace ruxi::devtools
