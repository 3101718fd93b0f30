/*
 * Simulates and draws particles whose settings are looked up by name whenever they are needed.
 * Each tick first moves and ages the living particles, removing the expired, and then adds new
 * ones, so a newborn is first drawn at the origin with age 0. Drawing only reads the particles and
 * blends size and colour by the share of life that has passed.
 */
#include "devtools/experiments/tuned_emitter.h"

#include "engine/base/random.h"
#include "engine/draw/painter.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"

namespace ruxi::devtools {

namespace {

constexpr double blendFactorOne = 1;

Colour between(const Colour& from, const Colour& to, double share) {
    const auto mix = [share](double a, double b) { return a + (b - a) * share; };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

}  // namespace

// Within the initialiser the name means the argument, which is moved into the field of the same
// name.
TunedEmitter::TunedEmitter(const std::string& textureFileName, Parameters parameters)
    : parameters(std::move(parameters)), fill_(Picture(textureFileName)) {}

void TunedEmitter::build() {
    // Ticks have a fixed length in milliseconds, while the parameters count in seconds.
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
        move(tickTime / 1000);
        emit(tickTime / 1000);
    });
}

double TunedEmitter::value(std::string_view key) const {
    const auto found = parameters.find(key);
    return found == parameters.end() ? 0 : found->second;
}

double TunedEmitter::varied(std::string_view key, std::string_view varianceKey) const {
    return value(key) + random().between(-1, 1) * value(varianceKey);
}

Colour TunedEmitter::variedColour(const std::string& prefix) const {
    // The keys are put together, as in "startColorRed" and "startColorVarianceRed". Clamping is
    // needed because the variance can push a channel out of range.
    const auto channel = [&](const char* channelName) {
        return std::clamp(varied(prefix + channelName, prefix + "Variance" + channelName), 0.0, 1.0);
    };
    return {channel("Red"), channel("Green"), channel("Blue"), channel("Alpha")};
}

void TunedEmitter::move(double seconds) {
    const Vec2 gravity{value("gravityx"), value("gravityy")};
    for (Particle& particle : particles_) {
        const double reach = particle.place.length();
        // At the origin there is no direction to be across, and dividing by the distance would
        // fail.
        const Vec2 tangent = reach > 0 ? Vec2{-particle.place.y, particle.place.x} * (1 / reach) : Vec2{};
        const Vec2 acceleration = gravity + tangent * particle.tangentialAcceleration;
        // The velocity changes first, and the place then uses the new one: from rest, a gravity of
        // 100 over 0.1 s gives a speed of 10 and a move of 1.
        particle.velocity = particle.velocity + acceleration * seconds;
        particle.place = particle.place + particle.velocity * seconds;
        particle.age += seconds;
    }
    // Removal keeps the order, so the oldest stay first.
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.lifespan; });
}

void TunedEmitter::emit(double seconds) {
    runTime_ += seconds;
    const double duration = value("duration"), lifespan = value("particleLifespan");
    // A lifespan of 0 must stop here, before the rate is divided by it. A duration of 0 emits
    // nothing.
    if (lifespan <= 0 || (duration >= 0 && runTime_ > duration)) return;
    const double most = value("maxParticles");
    // Fractions carry over: 30 particles per 2 s at 60 ticks a second are 0.25 a tick, so one is
    // born every fourth tick.
    for (owed_ += most / lifespan * seconds; owed_ >= 1; --owed_) {
        // A birth that finds no room is still paid off, so no burst follows when room appears.
        if (particles_.size() + 1 > most) continue;
        // Variance can bring a lifespan to 0 or below, and drawing divides by it.
        if (const Particle born = newParticle(); born.lifespan > 0) particles_.push_back(born);
    }
}

TunedEmitter::Particle TunedEmitter::newParticle() const {
    const double heading = radians(varied("angle", "angleVariance"));
    return {.place = {},
            .velocity = Vec2{std::cos(heading), std::sin(heading)} * varied("speed", "speedVariance"),
            .tangentialAcceleration = varied("tangentialAcceleration", "tangentialAccelVariance"),
            .age = 0,
            .lifespan = varied("particleLifespan", "particleLifespanVariance"),
            .startSize = std::max(0.0, varied("startParticleSize", "startParticleSizeVariance")),
            .finishSize = std::max(0.0, varied("finishParticleSize", "finishParticleSizeVariance")),
            .startColour = variedColour("startColor"),
            .finishColour = variedColour("finishColor")};
}

void TunedEmitter::draw(Painter& painter) {
    fill_.blendMode = value("blendFuncDestination") == blendFactorOne ? BlendMode::add : BlendMode::normal;
    for (const Particle& particle : particles_) {
        // Below 1, because expired particles were removed in the tick.
        const double share = particle.age / particle.lifespan;
        const double half = std::lerp(particle.startSize, particle.finishSize, share) / 2;
        const Vec2 at = particle.place;
        painter.box(fill_, between(particle.startColour, particle.finishColour, share),
                    {at.x - half, at.y - half, at.x + half, at.y + half});
    }
}

}  // namespace ruxi::devtools
