/*
 * Checks the sliders that edit an emitter's values and the smoke that reads its own parameters
 * while it runs, in a headless engine with a fixed seed.
 */
#include "devtools/experiments/particle_tuning.h"

#include <gtest/gtest.h>

#include "devtools/experiments/value_editor.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"

namespace ruxi::devtools {

namespace {

struct ParticleTuningTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-tuning", .seed = 1}};
    Play play{engine};
};

TEST_F(ParticleTuningTest, ASliderReportsItsNameAndTheExactEndsOfItsRange) {
    TunedEmitter::Parameters values;
    create<ListEditor>(std::vector<ValueRange>{{"angle", -360, 360}, {"scale", 0.01, 4}},
                       [&](const std::string& name, double value) { values[name] = value; })
        ->translate(768, 1024);
    EXPECT_TRUE(isTextShown("-360.0"));
    // Whole numbers such as -360 get a ".0", but an end that already has decimals must not get a
    // second one.
    EXPECT_FALSE(isTextShown("0.01.0"));
    EXPECT_TRUE(values.empty());

    play.line("drag \"scale/knob\" 1500,1024 over 100ms");
    // Comparing the whole map also shows that `angle`, which was not dragged, reported nothing.
    EXPECT_EQ(values, (TunedEmitter::Parameters{{"scale", 4}}));
    play.line("drag \"scale/knob\" 0,1024 over 100ms");
    EXPECT_EQ(values, (TunedEmitter::Parameters{{"scale", 0.01}}));
}

TEST_F(ParticleTuningTest, TheSmokeRisesAndFollowsItsParameters) {
    const Ref<TunedEmitter> smoke = addSmoke(stage());
    // One emitter runs through all three limits. At 1000 it must hold 900 to 1000 particles after
    // two seconds, and at 20 the surplus of the round before must be gone.
    for (const double most : {256, 1000, 20}) {
        smoke->parameters["maxParticles"] = most;
        engine.advance(2000);
        EXPECT_LE(smoke->particles().size(), most);
        EXPECT_GE(smoke->particles().size(), 0.9 * most);
        EXPECT_LT(smoke->particles().front().place.y, -50);
    }
    smoke->parameters["duration"] = 1;
    engine.advance(1000);
    EXPECT_TRUE(smoke->particles().empty());
}

}  // namespace

}  // namespace ruxi::devtools
