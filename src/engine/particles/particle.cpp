/*
 * Computes the flight of one particle from birth to end. The constructor rolls the random values
 * and copies the rest from the type, so later changes to the type don't reach living particles.
 * advance() then moves age, place, size and opacity on, isOver() judges the result, and paint()
 * draws it without changing it. Size and opacity switch to their late speeds at the same moment,
 * given by isFadingOut().
 */
#include "engine/particles/particle.h"

#include <algorithm>
#include <cmath>

#include "engine/base/random.h"
#include "engine/draw/painter.h"

namespace ruxi {

namespace {

constexpr double gravityOfWeightOne = 980;
constexpr double faintestAlpha = 0.01;
// Ticks add up to a whole number of ms only nearly.
constexpr double timeTolerance = 1e-6;

// Headings count from straight up.
Vec2 directionOf(double heading) {
    // y grows downwards, hence the minus: a heading of 0 gives (0, -1), one of 90 gives (1, 0).
    return {std::sin(radians(heading)), -std::cos(radians(heading))};
}

double headingOf(Vec2 direction) {
    return degrees(std::atan2(direction.x, -direction.y));
}

double varied(double start, double variation) {
    return start + variation * random().share();
}

// The lower bound is applied last, so a negative limit gives 0; std::clamp would be undefined
// there.
double heldBelow(double most, double value) {
    return std::max(0.0, std::min(value, most));
}

Bounds boxOf(const ParticleType& type, double scale) {
    const double width = type.imageWidth * scale, height = type.imageHeight * scale;
    // With a height of 40 and a yReference of 0.25 the box runs from -10 to 30. The particle's own
    // changing scale comes in later, through the transform.
    const double top = -std::clamp(type.yReference, 0.0, 1.0) * height;
    return {-width / 2, top, width / 2, top + height};
}

}  // namespace

Particle::Particle(const ParticleType& type, const ParticleOrigin& origin)
    : place(origin.place),
      scale(heldBelow(type.scaleMax, varied(type.scaleStart, type.scaleVariation))),
      alpha(heldBelow(type.alphaMax, varied(type.alphaStart, type.alphaVariation))),
      tint(type.colorStart),
      picture_(random().pick(type.imagePath)),
      blendMode_(type.blendMode),
      box_(boxOf(type, origin.scale)),
      velocityChange_(type.velocityChange),
      gravity_(type.weight * gravityOfWeightOne),
      rotationStart_(type.rotationStart),
      rotationChange_(type.rotationChange),
      scaleInSpeed_(type.scaleInSpeed),
      scaleOutSpeed_(type.scaleOutSpeed.value_or(type.scaleInSpeed)),
      scaleMax_(type.scaleMax),
      fadeInSpeed_(type.fadeInSpeed),
      fadeOutSpeed_(type.fadeOutSpeed),
      alphaMax_(type.alphaMax),
      fadeOutDelay_(type.fadeOutDelay),
      lifeTime_(type.lifeTime),
      autoOrientation_(type.autoOrientation),
      killOutsideScreen_(type.killOutsideScreen) {
    double heading = origin.rotation;
    rotation = type.rotationStart + random().whole(0, std::max(0, type.rotationVariation)) +
               (type.useEmitterRotation ? origin.rotation : 0);
    if (type.emissionShape == EmissionShape::circle) {
        const double outwards = random().between(0, 360);
        place = place + directionOf(outwards) * (type.emissionRadius * origin.scale);
        // Points back at the centre: a particle born to the right, at 90, gets -90, left. This
        // also replaces the picture's start rotation set above.
        if (type.faceEmitter) rotation = heading = outwards - 180;
    }
    // Centred on the heading, unlike the other variations, which are added to one side.
    heading += type.directionVariation * (random().share() - 0.5);
    velocity_ = directionOf(heading) * (varied(type.velocityStart, type.velocityVariation) * origin.scale);
    move(0);  // turns it into its flight
}

void Particle::advance(double milliseconds) {
    const double seconds = milliseconds / 1000;
    age_ += milliseconds;
    rotation += rotationChange_ * seconds;
    move(seconds);
    const bool isLate = isFadingOut();
    scale = heldBelow(scaleMax_, scale + (isLate ? scaleOutSpeed_ : scaleInSpeed_) * seconds);
    alpha = heldBelow(alphaMax_, alpha + (isLate ? fadeOutSpeed_ : fadeInSpeed_) * seconds);
}

// Exact for any length of step, so that a time scale doesn't change the path.
void Particle::move(double seconds) {
    // The speed follows v · e^(kt), so the distance is v · (e^(kt) - 1) / k, which has no value at
    // k = 0. With v = 100 and k = -1, one second covers 63.2 units and leaves a speed of 36.8.
    const double growth = velocityChange_ == 0 ? 0 : std::expm1(velocityChange_ * seconds);
    place = place + velocity_ * (velocityChange_ == 0 ? seconds : growth / velocityChange_);
    velocity_ = velocity_ * (1 + growth);
    // The fall is kept apart from velocity_, so velocityChange_ doesn't act on it. A weight of 1
    // falls 490 units in the first second, whether in one step or in many.
    place.y += (fallSpeed_ + gravity_ * seconds / 2) * seconds;
    fallSpeed_ += gravity_ * seconds;
    const Vec2 flight{velocity_.x, velocity_.y + fallSpeed_};
    // Overwrites the turn that advance() has just added. Without any speed there is no direction,
    // and the rotation stays.
    if (autoOrientation_ && flight != Vec2{}) rotation = rotationStart_ + headingOf(flight);
}

bool Particle::isFadingOut() const {
    return age_ > fadeOutDelay_ + timeTolerance;
}

bool Particle::isOver(const Bounds& screen) const {
    // Faintness counts only once fading out has begun; otherwise a particle that fades in from 0
    // would end at birth.
    if (age_ >= lifeTime_ - timeTolerance || (isFadingOut() && alpha < faintestAlpha)) return true;
    if (!killOutsideScreen_ || screen.contains(place)) return false;
    // The place may be outside while part of the picture still shows, so the turned and scaled box
    // decides.
    return !Transform::place(place.x, place.y, rotation, scale, scale).apply(box_).meets(screen);
}

void Particle::paint(Painter& painter, Fill& fill) const {
    // A scale of 0 doesn't end a particle, since it may grow again, so such a one can arrive here.
    if (scale == 0 || box_.width() == 0 || box_.height() == 0) return;
    fill.picture = picture_;
    fill.blendMode = blendMode_;
    painter.push(Transform::place(place.x, place.y, rotation, scale, scale), alpha);
    painter.box(fill, tint, box_);
    painter.pop();
}

}  // namespace ruxi
