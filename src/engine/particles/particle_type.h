#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "engine/draw/fill.h"

namespace ruxi {

enum class EmissionShape {
    point,   // born at the emitter's place
    circle,  // born on a circle of `emissionRadius` about it, at a random angle
};

// What one kind of particle looks like and does. A particle takes its values at
// birth. Speeds are per second, delays in ms, angles in degrees; each variation adds
// a random share of itself.
struct ParticleType {
    std::vector<Picture> imagePath;  // each particle takes one at random
    double imageWidth = 0, imageHeight = 0;
    double yReference = 0.5;  // vertical anchor, held to 0..1: 0 grows down from its upper edge
    Colour colorStart;        // tint
    BlendMode blendMode = BlendMode::normal;

    EmissionShape emissionShape = EmissionShape::point;
    double emissionRadius = 0;
    // On a circle, picture and heading face the emitter: a negative speed leads away from it.
    bool faceEmitter = false;

    double velocityStart = 0, velocityVariation = 0;  // along the heading
    double velocityChange = 0;                        // speed × e^(velocityChange · seconds)
    double directionVariation = 0;                    // the full spread, half to each side
    double weight = 0;                                // falls with weight × 980 units/s²; negative rises

    bool useEmitterRotation = true;  // for the picture; the heading is the emitter's in any case
    double rotationStart = 0;
    int rotationVariation = 0;
    double rotationChange = 0;
    bool autoOrientation = false;  // the top of the picture points where it flies

    double scaleStart = 1, scaleVariation = 0;
    double scaleInSpeed = 0, scaleMax = std::numeric_limits<double>::max();
    std::optional<double> scaleOutSpeed;  // replaces scaleInSpeed after fadeOutDelay

    double alphaStart = 1, alphaVariation = 0, alphaMax = 1;
    double fadeInSpeed = 0;
    double fadeOutSpeed = 0;  // replaces fadeInSpeed after the delay; negative fades out
    double fadeOutDelay = 0;

    double lifeTime = 1000;
    bool killOutsideScreen = true;
};

}  // namespace ruxi
