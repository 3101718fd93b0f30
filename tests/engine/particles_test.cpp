/*
 * Runs emitters in a headless engine and compares their particles with values worked out by hand.
 * Each test changes a plain white square type, attaches it to an emitter in an emission, and
 * starts that emitter for good or for a single burst. Particles are born and moved by the engine's
 * ticks, 60 to a second, so nothing shows until the engine has ticked. Later tests check what is
 * painted on the stage and that idle or removed emitters leave no frame listener or object behind.
 */
#include <set>

#include "engine/app/engine.h"
#include "engine/draw_fixture.h"
#include "engine/particles/emitter.h"
#include "engine/time/frames.h"

namespace ruxi {
namespace {

using Change = std::function<void(ParticleType&)>;

// The fixed seed makes the random variations the same on each run.
class Particles : public testing::Test {
  protected:
    // A white square that lives for ten seconds.
    static ParticleType square(const Change& change = [](ParticleType&) {}) {
        ParticleType type{.imagePath = {greyTexture(2, 2, [](int, int) { return 1; })},
                          .imageWidth = 20,
                          .imageHeight = 20,
                          .lifeTime = 10'000};
        // Comes last, so that a test can override any of the values above.
        change(type);
        return type;
    }
    static Ref<Emitter> emitterOf(Emission emission, EmitterOptions options = {.x = 700, .y = 1000}) {
        const Ref<Emitter> emitter = create<Emitter>(options);
        emitter->attach(std::move(emission));
        return emitter;
    }
    // The particles are born in this tick but don't age in it: a life time of 1000 ms still takes
    // 60 more ticks.
    void burst(Emitter& emitter) {
        emitter.startOnce();
        engine.tick();
    }

    Engine engine{{.headless = true, .home = testing::TempDir(), .seed = 1}};
};

// The emitter's scale doubles speeds and weight but not the particle's own scale. Braking is
// exponential: 350 / 7 * (1 - e^-7) = 49.954, doubled 99.909. Turning: 49 * 2 = 98 to the right,
// while the weight pulls 0.1 * 980 = 98 per second squared, so it falls 49 and ends with equal
// speeds right and down, a heading of 135. Growing at 5 stops at the most, 3; growing by 2 for
// half a second and shrinking by 1 for the other half gives 1 + 1 - 0.5 = 1.5.
TEST_F(Particles, moveTurnGrowAndFadeAsTheirTypeSays) {
    // After a second, from an emitter that points right and has a scale of 2.
    const struct {
        const char* name;
        Change change;
        // The way from the place of birth, in stage units.
        Vec2 way;
        double rotation = 90, scale = 1, alpha = 1;
    } cases[] = {
        {"speed", [](auto& t) { t.velocityStart = 100; }, {200, 0}},
        {"braking", [](auto& t) { t.velocityStart = 350, t.velocityChange = -7; }, {99.909, 0}},
        {"weight", [](auto& t) { t.weight = -0.5; }, {0, -245}},
        {"own rotation",
         [](auto& t) {
             // The picture ignores the emitter's 90 and has 5 + 30 = 35 after a second, but the
             // flight still goes to the right.
             t.useEmitterRotation = false, t.rotationStart = 5, t.rotationChange = 30, t.velocityStart = 1;
         },
         {2, 0},
         35},
        {"turning with the flight",
         [](auto& t) { t.autoOrientation = true, t.velocityStart = 49, t.weight = 0.1; },
         {98, 49},
         135},
        {"growing to the most", [](auto& t) { t.scaleInSpeed = 5, t.scaleMax = 3; }, {}, 90, 3},
        {"growing, then shrinking",
         [](auto& t) { t.scaleInSpeed = 2, t.scaleOutSpeed = -1, t.fadeOutDelay = 500; },
         {},
         90,
         1.5},
        {"shrinking to nothing", [](auto& t) { t.scaleInSpeed = -4; }, {}, 90, 0},
        {"fading in and out",
         [](auto& t) {
             // Reaches 0.6 after 0.2 s, holds it until 0.8 s, then loses 0.2 in the rest of the
             // second.
             t.alphaStart = 0, t.fadeInSpeed = 3, t.alphaMax = 0.6, t.fadeOutDelay = 800, t.fadeOutSpeed = -1;
         },
         {},
         90,
         1,
         0.4},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.name);
        const Ref<Emitter> emitter =
            emitterOf({square(expected.change), 1}, {.x = 700, .y = 1000, .rotation = 90});
        emitter->scale(2, 2);
        burst(*emitter);
        emitter->translate(300, 300);  // they don't follow
        engine.advance(1000);
        ASSERT_EQ(emitter->particles().size(), 1u);
        const Particle& particle = emitter->particles()[0];
        EXPECT_NEAR(distance(particle.place, Vec2{700, 1000} + expected.way), 0, 1e-3);
        EXPECT_NEAR(particle.rotation, expected.rotation, 1e-6);
        EXPECT_NEAR(particle.scale, expected.scale, 1e-6);
        EXPECT_NEAR(particle.alpha, expected.alpha, 1e-6);
    }
}

// Ticks are counted after the one of birth. Off the screen: at 480 per second the square climbs 8
// a tick from y = 1000 and is out of sight once its centre passes -10, so 1010 / 8 = 126.25 makes
// 127 ticks. The one that may leave the screen lives its full ten seconds, 600 ticks.
TEST_F(Particles, endInTime) {
    const struct {
        const char* name;
        Change change;
        int ticks;
    } cases[] = {
        {"life time", [](auto& t) { t.lifeTime = 1000; }, 60},
        {"faded out", [](auto& t) { t.fadeOutDelay = 500, t.fadeOutSpeed = -2; }, 60},
        {"unseen, but only after the delay", [](auto& t) { t.alphaStart = 0, t.fadeOutDelay = 500; }, 31},
        {"all of it off the screen", [](auto& t) { t.velocityStart = 60 * 8; }, 127},
        {"allowed off the screen", [](auto& t) { t.velocityStart = 900, t.killOutsideScreen = false; }, 600},
    };
    for (const auto& [name, change, expected] : cases) {
        const Ref<Emitter> emitter = emitterOf({square(change), 1});
        burst(*emitter);
        int ticks = 0;
        // The limit lies above the longest case, so a particle that never ends gives a wrong
        // count, not an endless loop.
        for (; !emitter->particles().empty() && ticks < 1000; ++ticks) engine.tick();
        EXPECT_EQ(ticks, expected) << name;
    }
}

// Durations and delays are in milliseconds. A loop repeats its delay too: 500 of waiting and 500
// at 10 per second give 5 in each of three seconds, 15 in all. At half the time scale, 200 per
// second for three seconds gives 300.
TEST_F(Particles, areBornAtTheirRateWithinTheirTime) {
    const struct {
        double rate, duration, delay;
        bool isLooping;
        double timeScale;
        std::size_t born;  // in three seconds
        bool isActive;
    } cases[] = {
        {20, 1e9, 0, false, 1, 60, true},  {200, 1e9, 0, false, 0.5, 300, true},
        {1, 1000, 0, false, 1, 1, false},  {10, 1e9, 2500, false, 1, 5, true},
        {10, 500, 500, true, 1, 15, true}, {0, 1e9, 0, true, 1, 0, true},
    };
    for (const auto& given : cases) {
        SCOPED_TRACE(&given - cases);
        const Ref<Emitter> emitter =
            emitterOf({square(), given.rate, given.duration, given.delay}, {.isLooping = given.isLooping});
        // Not tied to an emitter, so each round sets it; the last one leaves it at 1.
        setParticleTimeScale(given.timeScale);
        for (int tick = 0; tick < 180; ++tick) {
            if (tick == 0 || tick == 30) emitter->start();  // the second changes nothing
            engine.tick();
        }
        // The squares live for ten seconds and stand still, so those alive are all that were born.
        EXPECT_EQ(emitter->particles().size(), given.born);
        EXPECT_EQ(emitter->isActive(), given.isActive);
    }
}

TEST_F(Particles, spreadOverTheirVariations) {
    const Ref<Emitter> fan = emitterOf({square([](auto& t) {
                                            t.velocityStart = 100, t.velocityVariation = 50,
                                            t.directionVariation = 90, t.rotationVariation = 3;
                                        }),
                                        300});
    // The start lies 50 * 2 = 100 from the emitter. Facing it, a negative speed flies backwards,
    // 200 in the second, which makes 300.
    const Ref<Emitter> ring = emitterOf({square([](auto& t) {
                                             t.emissionShape = EmissionShape::circle, t.emissionRadius = 50,
                                             t.faceEmitter = true, t.velocityStart = -100;
                                         }),
                                         20});
    ring->scale(2, 2);
    // The tick in the burst below gives birth to both emitters' particles.
    fan->startOnce();
    burst(*ring);
    engine.advance(1000);

    std::set<double> headings, speeds, rotations;
    for (const Particle& particle : fan->particles()) {
        const Vec2 way = particle.place - Vec2{700, 1000};
        // Headings count clockwise from up, hence x first and y negated. The direction varies by
        // half of 90 to either side, while speed and rotation vary upwards from their start.
        headings.insert(degrees(std::atan2(way.x, -way.y)));
        speeds.insert(way.length());
        rotations.insert(particle.rotation);
    }
    EXPECT_NEAR(*headings.begin(), -44, 1);
    EXPECT_NEAR(*headings.rbegin(), 44, 1);
    EXPECT_NEAR(*speeds.begin(), 101, 1);
    EXPECT_NEAR(*speeds.rbegin(), 149, 1);
    EXPECT_EQ(rotations, (std::set<double>{0, 1, 2, 3}));
    ASSERT_EQ(ring->particles().size(), 20u);
    for (const Particle& particle : ring->particles()) {
        // Straight ahead of its picture, at the radius and the way flown, lies the emitter.
        const Transform frame = Transform::place(particle.place.x, particle.place.y, particle.rotation, 1, 1);
        EXPECT_NEAR(distance(frame.apply(Vec2{0, -300}), {700, 1000}), 0, 1e-6);
    }
}

TEST_F(Particles, areDrawnWhereAndAsTheyWereBorn) {
    // The layer's shift of -30 must not show: the particles belong where the emitter stands on the
    // stage, at (50, 40) with the car turned over.
    const Ref<Group> layer = create<Group>(-30, 0), car = create<Group>(50, 0);
    car->rotation = 180;
    const Ref<Emitter> emitter = createIn<Emitter>(*car, {.y = -40, .drawnIn = layer});
    // A reference into the emitter, so changes to it reach later births.
    ParticleType& type = emitter->attach({square([](auto& t) { t.yReference = 90; }), 1}).type;
    type.colorStart = {1, 0, 0, 1};
    burst(*emitter);
    // Moves and recolours between the bursts: the first square must keep its place, colour and
    // blending.
    car->x += 10;
    type.colorStart = {0, 0, 1, 1};
    type.blendMode = BlendMode::add;
    burst(*emitter);
    car->isVisible = false;

    // Turned over, they hang from their anchors.
    const Pixels pixels = painted(100, 100, [](Painter& painter) { stage().paint(painter); });
    // The squares span x from 40 to 60 and from 50 to 70. So 45 shows the first, 65 the second and
    // 55 both, where adding blue to red gives magenta.
    expectColour(pixelAt(pixels, 45, 58), {1, 0, 0, 1});
    expectColour(pixelAt(pixels, 55, 42), {1, 0, 1, 1});
    expectColour(pixelAt(pixels, 65, 50), {0, 0, 1, 1});
    expectColour(pixelAt(pixels, 55, 38), {0, 0, 0, 1});
}

TEST_F(Particles, leaveNothingRunningWhenIdleOrRemoved) {
    const int objects = RefCounted::liveObjects();
    {
        const Ref<Emitter> emitter = emitterOf({square(), 30}, {.isLooping = true, .showsMarker = true});
        EXPECT_TRUE(enterFrame().isEmpty());
        emitter->start();
        engine.advance(500);
        emitter->stop();
        engine.advance(500);
        EXPECT_EQ(emitter->particles().size(), 15u);
        emitter->clearParticles();
        engine.tick();
        EXPECT_TRUE(enterFrame().isEmpty());

        emitter->start();
        engine.advance(500);
        emitter->removeSelf();
        // Starting a removed emitter must not bring its frame listener back.
        emitter->start();
        EXPECT_TRUE(enterFrame().isEmpty());
        EXPECT_EQ(stage().count(), 0);
    }
    EXPECT_EQ(RefCounted::liveObjects(), objects);
}

}  // namespace
}  // namespace ruxi
