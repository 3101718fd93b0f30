#include <gtest/gtest.h>

#include <set>

#include "app/animations/color_salute.h"
#include "app/animations/splats.h"
#include "engine/app/engine.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "lib/media/sound_list.h"

namespace ruxi::animations {
namespace {

// A wide window: the usable area begins left of the content.
class Animations : public testing::Test {
  protected:
    Animations() {
        SoundLoader.init();
        SoundLoader.dynamicLoadSounds(ScreenEffect::soundGroup);
    }
    ~Animations() override { SoundLoader.init(); }

    // Lets time pass, and returns how often a sound began.
    int soundsDuring(double milliseconds, const std::string& id) {
        int count = 0;
        for (const double end = engineTime() + milliseconds; engineTime() < end - 1;) {
            engine.tick();
            count += static_cast<int>(SoundLoader.plays(id).size());
            SoundLoader.stop(id);
        }
        return count;
    }

    Engine engine{{.headless = true, .width = 1024, .height = 768, .home = testing::TempDir(), .seed = 1}};
    Context owner;
};

TEST_F(Animations, splatsComeWithTheirSoundUntilStoppedAndThenFade) {
    const struct {
        Ref<Splats> splats;
        const char* sound;
        std::size_t blots;  // after 1250 ms
        int sounds;
    } cases[] = {
        {create<InkSplats>(owner), "fruit_machine_ink", 24 + 3, 11},
        {create<InkSplats>(owner, InkSplats::connect), "fruit_machine_ink", 22 + 3, 10},
        {create<OilSplats>(owner), "fruit_machine_oil", 20 * 6, 10},
        {create<OilSplats>(owner, OilSplats::connect), "fruit_machine_oil", 10 * 6, 10},
    };
    for (const auto& [splats, sound, blots, sounds] : cases) {
        SCOPED_TRACE(blots);
        splats->stopPlay();
        splats->startPlay();
        splats->startPlay();
        EXPECT_EQ(soundsDuring(1250, sound), sounds);
        splats->stopPlay();
        EXPECT_EQ(soundsDuring(1000, sound), 0);
        EXPECT_EQ(splats->emitter().particles().size(), blots);
        engine.advance(5100);
        EXPECT_TRUE(splats->emitter().particles().empty());
        EXPECT_TRUE(enterFrame().isEmpty());

        splats->startPlay();
        EXPECT_GT(soundsDuring(300, sound), 0);
        EXPECT_FALSE(splats->emitter().particles().empty());
        splats->removeSelf();
    }
}

TEST_F(Animations, inkTakesEitherPathAboutTheMiddleOfTheScreen) {
    std::vector<Ref<InkSplats>> all(12);
    for (Ref<InkSplats>& ink : all) (ink = create<InkSplats>(owner))->startPlay();
    engine.advance(1000);
    std::set<std::pair<long, long>> places;
    for (const Ref<InkSplats>& ink : all)
        places.emplace(std::lround(ink->emitter().x), std::lround(ink->emitter().y));
    EXPECT_EQ(places, (std::set<std::pair<long, long>>{{1327, 768}, {1327, 879}}));
}

TEST_F(Animations, aBurstOfPaintHasOneColour) {
    const Ref<OilSplats> paint = create<OilSplats>(owner);
    paint->startPlay();
    engine.advance(5000);
    const std::span<const Particle> blots = paint->emitter().particles();
    std::set<double> greens;
    for (std::size_t i = 0; i < blots.size(); ++i) {
        EXPECT_EQ(blots[i].tint, blots[i - i % 6].tint);
        greens.insert(blots[i].tint.g);
    }
    EXPECT_EQ(greens.size(), 10u);
}

TEST_F(Animations, theSaluteGoesOnAfterItIsStopped) {
    const Ref<ColorSalute> salute = create<ColorSalute>(owner);
    salute->startPlay();
    salute->stopPlay();
    for (int shower = 0; shower < 3; ++shower)
        EXPECT_EQ(soundsDuring(shower ? 200 : 100, "fruit_machine_salute"), 1);
    engine.advance(1000);
    for (const Ref<DisplayObject>& shower : salute->children()) EXPECT_GT(shower.as<Group>()->count(), 40);
    engine.advance(6000);
    EXPECT_TRUE(enterFrame().isEmpty());
}

TEST_F(Animations, removingOneEndsAllOfItAndNothingOfAnother) {
    const Ref<Splats> other = create<InkSplats>(owner);
    other->startPlay();
    const std::pair<Ref<ScreenEffect>, const char*> cases[] = {
        {create<OilSplats>(owner), "fruit_machine_oil"},
        {create<ColorSalute>(owner), "fruit_machine_salute"}};
    for (const auto& [effect, sound] : cases) {
        effect->startPlay();
        EXPECT_EQ(soundsDuring(100, sound), 1);
        effect->removeSelf();
        effect->startPlay();
        EXPECT_EQ(soundsDuring(500, sound), 0);
    }
    EXPECT_EQ(stage().count(), 1);
    EXPECT_EQ(enterFrame().count(), 1u);
    EXPECT_GT(other->emitter().particles().size(), 20u);
}

}  // namespace
}  // namespace ruxi::animations
