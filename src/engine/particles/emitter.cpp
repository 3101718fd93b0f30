/*
 * Advances particles once per frame event and adds those newly due, in that order, so a newborn
 * first moves at the following update. start() and startOnce() only set a state and subscribe;
 * update() does the work and unsubscribes once the emitter is stopped and no particle is left. The
 * particles live in a cloud, a display object that enters its group at the first birth, so moving
 * the emitter leaves them alone. One time scale stretches the ticks of all emitters.
 */
#include "engine/particles/emitter.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/device/viewport.h"
#include "engine/display/shape.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"

namespace ruxi {

namespace {

// Absorbs rounding errors in sums of tick lengths, so that a rate of 1 gives a particle after 60 ticks.
constexpr double tolerance = 1e-6;

double timeScale = 1;

}  // namespace

// The particles of one emitter. It is an object of its own, so that they don't follow the emitter.
class Emitter::Cloud : public DisplayObject {
  public:
    // Births append and erasing keeps the order, so the oldest stay in front and younger ones are
    // painted over them.
    std::vector<Particle> particles;

    void advance(double milliseconds) {
        // Particle places are in the cloud's frame, so the visible area is brought into that frame
        // once, before the tests.
        const Bounds screen = contentTransform().inverse().apply(viewport().visibleArea());
        for (Particle& particle : particles) particle.advance(milliseconds);
        std::erase_if(particles, [&](const Particle& particle) { return particle.isOver(screen); });
    }

    std::optional<Bounds> localBounds() const override { return std::nullopt; }
    const char* kind() const override { return "particles"; }

  private:
    void onRemove() override { particles.clear(); }
    void draw(Painter& painter) override {
        Fill fill;
        for (const Particle& particle : particles) particle.paint(painter, fill);
    }
};

Emitter::Emitter(const EmitterOptions& options)
    : Group(options.x, options.y), options_(options), cloud_(new Cloud) {
    rotation = options.rotation;
}

Emitter::~Emitter() = default;

void Emitter::build() {
    if (!options_.showsMarker) return;
    // The points return to the tip so that a single line draws both barbs.
    const Ref<Line> arrow = createIn<Line>(*this, {{0, 0}, {0, -60}, {-20, -40}, {0, -60}, {20, -40}}, 8);
    arrow->setFillColor(1, 0, 0);
}

void Emitter::onRemove() {
    stop();
    cloud_->removeSelf();
    options_.drawnIn = nullptr;
}

Emission& Emitter::attach(Emission emission) {
    if (emission.type.imagePath.empty()) throw ProgramError("a particle type needs a picture");
    sources_.push_back({std::move(emission)});
    // A deque keeps references to its elements valid when more are appended; a vector would not.
    return sources_.back().emission;
}

void Emitter::start() {
    if (state_ == State::running) return;
    runTime_ = 0;
    wake(State::running);
}

// Also ends a running emission: the next update sends out the burst and stops.
void Emitter::startOnce() {
    wake(State::once);
}

void Emitter::wake(State state) {
    if (isRemoved()) return;
    state_ = state;
    // After a stop the subscription lasts as long as particles live, so a restart may find it
    // still active.
    if (!everyTick_.isActive())
        everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { update(); }, this);
}

std::span<const Particle> Emitter::particles() const {
    return cloud_->particles;
}

void Emitter::clearParticles() {
    cloud_->particles.clear();
}

void Emitter::update() {
    // A scale of 0 gives 0 ms: nothing ages and no new share is owed, yet a burst still comes out.
    const double milliseconds = tickTime * timeScale;
    cloud_->advance(milliseconds);
    if (state_ == State::running) emitDue(milliseconds);
    if (state_ == State::once) {
        stop();
        for (const Source& source : sources_)
            emit(source.emission.type, static_cast<int>(roundHalfUp(source.emission.rate)));
    }
    // Checked after the births, so that a burst's own particles keep the updates coming.
    if (!isActive() && particles().empty()) everyTick_.reset();
}

void Emitter::emitDue(double milliseconds) {
    const double from = std::exchange(runTime_, runTime_ + milliseconds);
    double roundTime = 0;
    for (auto& [emission, owed] : sources_) {
        const double end = emission.delay + emission.duration;
        // The overlap of this tick with the emission's time. With a delay of 100, a duration of 50
        // and a tick from 96 to 112, that is 112 - 100 = 12 ms; a rate of 500 then owes 6
        // particles.
        const double emitting = std::min(runTime_, end) - std::max(from, emission.delay);
        owed += std::max(0.0, emitting) * std::max(0.0, emission.rate) / 1000;
        const int count = static_cast<int>(owed + tolerance);
        // May leave a hair less than zero when the tolerance rounded up; the next ticks make up
        // for it.
        owed -= count;
        emit(emission.type, count);
        roundTime = std::max(roundTime, end);
    }
    // The source that ends last sets the length of the round. One with the default duration keeps
    // it from ending.
    if (runTime_ < roundTime - tolerance) return;
    runTime_ = 0;
    if (!options_.isLooping) stop();
}

void Emitter::emit(const ParticleType& type, int count) {
    Group* home = options_.drawnIn ? options_.drawnIn.get() : parent();
    if (count <= 0 || !home || home->isRemoved()) return;
    if (cloud_->isRemoved()) cloud_ = Ref<Cloud>(new Cloud);  // its group was emptied
    if (cloud_->parent() != home)
        home->insert(home == parent() ? home->indexOf(this) + 1 : home->count(), cloud_);
    const ParticleOrigin origin = originIn(*home);
    for (int i = 0; i < count; ++i) cloud_->particles.emplace_back(type, origin);
}

ParticleOrigin Emitter::originIn(const Group& home) const {
    const Transform toHome = &home == parent() || !parent()
                                 ? Transform()
                                 : home.contentTransform().inverse() * parent()->contentTransform();
    // If toHome flips x (a = -1), a rotation of 90 becomes 180 - 90 + 180 = 270, which points left
    // as it should.
    const double heading = toHome.determinant() < 0 ? 180 - rotation : rotation;  // mirrored
    return {toHome.apply(Vec2{x, y}), heading + degrees(std::atan2(toHome.b, toHome.a)),
            std::abs(xScale) * std::sqrt(std::abs(toHome.determinant()))};
}

void setParticleTimeScale(double scale) {
    timeScale = std::max(0.0, scale);
}

}  // namespace ruxi
