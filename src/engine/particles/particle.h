#pragma once

#include "engine/base/geometry.h"
#include "engine/particles/particle_type.h"

namespace ruxi {

class Painter;

// An emitter at the moment of a birth, in the frame that the particle lives in.
struct ParticleOrigin {
    Vec2 place;
    double rotation = 0;  // 0 points up, 90 right
    double scale = 1;     // multiplies size, speed and emission radius
};

// One picture in flight: a value, not a display object.
class Particle {
  public:
    // Throws when the type has no picture.
    Particle(const ParticleType& type, const ParticleOrigin& origin);

    void advance(double milliseconds);
    // Its time is up, it has faded out, or it has left the screen and is to end there.
    bool isOver(const Bounds& screen) const;
    // `fill` is scratch space, shared by a run of particles.
    void paint(Painter& painter, Fill& fill) const;

    Vec2 place;
    double rotation = 0;
    double scale = 1;
    double alpha = 1;
    Colour tint;

  private:
    void move(double seconds);
    bool isFadingOut() const;

    Picture picture_;
    BlendMode blendMode_;
    Bounds box_;  // about the anchor, at a scale of 1
    Vec2 velocity_;
    double velocityChange_;
    double fallSpeed_ = 0, gravity_;
    double rotationStart_, rotationChange_;
    double scaleInSpeed_, scaleOutSpeed_, scaleMax_;
    double fadeInSpeed_, fadeOutSpeed_, alphaMax_;
    double age_ = 0, fadeOutDelay_, lifeTime_;
    bool autoOrientation_, killOutsideScreen_;
};

}  // namespace ruxi
