#include "app/animations/splats.h"

#include <algorithm>
#include <cmath>

#include "engine/base/random.h"
#include "engine/time/clock.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::animations {

namespace {

constexpr double blotSize = 128;
constexpr double lifeTime = 6000;
constexpr Colour black{0, 0, 0, 1};
constexpr const char* paints[] = {"#e00031", "#ff7034", "#faae1e", "#ffd80b", "#037c47",
                                  "#6bbe61", "#0066cc", "#2ba3ec", "#6f2a83", "#feb2d9"};

Picture picture(const std::string& name) {
    return "assets/images/particle/" + name + ".png";
}

ParticleType inkBlot(double sizeFactor) {
    return {.imagePath = {picture("splat_blood1"), picture("splat_blood2")},
            .imageWidth = blotSize * sizeFactor,
            .imageHeight = blotSize * sizeFactor,
            .colorStart = black,
            .emissionShape = EmissionShape::circle,
            .emissionRadius = 5,
            .faceEmitter = true,
            .useEmitterRotation = false,
            .rotationVariation = 360,
            .scaleStart = 0.01,
            .scaleVariation = 0.4,
            .scaleInSpeed = 5,
            .scaleMax = 1,
            .fadeInSpeed = 4,
            .fadeOutSpeed = -0.5,
            .fadeOutDelay = 4000,
            .lifeTime = lifeTime,
            .killOutsideScreen = false};
}

// The pictures stand on their root; the emitter points down, and so turns them over.
ParticleType inkDrip(double sizeFactor) {
    return {.imagePath = {picture("blood_drip1"), picture("blood_drip2"), picture("blood_drip3")},
            .imageWidth = 16 * sizeFactor,
            .imageHeight = 159 * sizeFactor,
            .yReference = 1,
            .colorStart = black,
            .scaleStart = 0.01,
            .scaleVariation = 0.5,
            .scaleInSpeed = 0.3,
            .scaleMax = 2,
            .alphaStart = 0,
            .alphaVariation = 0.25,
            .fadeInSpeed = 2,
            .fadeOutSpeed = -0.5,
            .fadeOutDelay = 3500,
            .lifeTime = lifeTime};
}

ParticleType bigPaintBlot(double sizeFactor) {
    return {.imagePath = {picture("splat_grey1")},
            .imageWidth = blotSize * sizeFactor,
            .imageHeight = blotSize * sizeFactor,
            .weight = 0.001,
            .rotationVariation = 360,
            .scaleStart = 0.1,
            .scaleInSpeed = 10,
            .scaleMax = 2.5,
            .alphaStart = 0.85,
            .fadeOutSpeed = -0.2,
            .fadeOutDelay = 1000,
            .lifeTime = lifeTime,
            .killOutsideScreen = false};
}

// It is flung away from the big one, and soon sticks. Its picture is cut close, since
// hundreds of them overlap, and drawing in software pays for transparent pixels too.
ParticleType smallPaintBlot(double sizeFactor) {
    constexpr double shareOfBigPicture = 208.0 / 328;
    ParticleType type = bigPaintBlot(sizeFactor);
    type.imagePath = {picture("splat_grey2")};
    type.imageWidth = type.imageHeight = type.imageWidth * shareOfBigPicture;
    type.yReference = 0.21;  // it lies beyond its place, seen from the big one
    type.emissionShape = EmissionShape::circle;
    type.emissionRadius = 50;
    type.faceEmitter = true;
    type.velocityStart = -300;
    type.velocityChange = -7;
    type.directionVariation = 1;
    type.weight = 0.01;
    type.scaleVariation = 2;
    type.scaleMax = 1.5;
    return type;
}

}  // namespace

void Splats::onStart() {
    const auto move = [this](const TimerEvent& event) {
        if ((event.count - 1) % numbers_.movesPerSound == 0) SoundLoader.play(sound_);
        moveEmitter();
    };
    timer_ = addTimer(numbers_.interval, move, endless);
}

void Splats::onStop() {
    timer_->cancel();
    emitter_->stop();
}

// --- Ink

void InkSplats::build() {
    name = "ink_splats";
    emitter_ =
        createIn<Emitter>(*this, {.x = screen().CX, .y = screen().CY, .rotation = 180, .isLooping = true});
    emitter_->attach({.type = inkBlot(numbers_.sizeFactor), .rate = 20});
    emitter_->attach({.type = inkDrip(numbers_.sizeFactor), .rate = 3});
    runsInCircle_ = random().whole(0, 1) == 1;
}

void InkSplats::moveEmitter() {
    constexpr double radius = 614.4, swing = 256;
    constexpr double msPerRadian = 500, msPerRadianOfSwing = 750;
    const Screen area = screen();
    const double now = engineTime();
    emitter_->x = (runsInCircle_ ? area.CX : area.L + 0.5 * area.RW) + radius * std::sin(now / msPerRadian);
    emitter_->y = runsInCircle_ ? area.CY + radius * std::cos(now / msPerRadian)
                                : area.T + 0.4 * area.RH + swing * std::cos(now / msPerRadianOfSwing);
    emitter_->start();
}

// --- Paint

void OilSplats::build() {
    name = "oil_splats";
    emitter_ = createIn<Emitter>(*this, {.x = screen().CX, .y = screen().CY});
    big_ = &emitter_->attach({.type = bigPaintBlot(numbers_.sizeFactor), .rate = 1}).type;
    small_ = &emitter_->attach({.type = smallPaintBlot(numbers_.sizeFactor), .rate = 5}).type;
}

void OilSplats::moveEmitter() {
    constexpr double step = 2.56;
    constexpr int stepsToSide = 300, stepsToTop = 500;
    big_->colorStart = small_->colorStart = Colour::fromHex(random().pick(paints));
    const double stretch = numbers_.fillsScreen ? std::max(1.0, screen().RW / screen().W) : 1;
    emitter_->x = screen().CX + stretch * step * random().whole(1 - stepsToSide, stepsToSide);
    emitter_->y = screen().CY + step * random().whole(1 - stepsToTop, stepsToTop);
    emitter_->xScale = emitter_->yScale = random().between(0.75, 1);
    emitter_->startOnce();
}

}  // namespace ruxi::animations
