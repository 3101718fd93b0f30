/*
 * Runs levels through simulated time and checks weather, darkness, clouds, dust and ropes by what
 * is on the display and in the physics world. The first fixture opens a yard or a road, gives
 * orders as text through run, lets time pass with wait or engine.tick, and then looks objects up
 * by name. The second hangs ropes between two posts it builds itself, without a level. Expected
 * places and alphas depend on the time that has passed, so changing a wait changes what the checks
 * after it mean.
 */
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "lib/media/sound_list.h"
#include "lib/motion/weather.h"
#include "lib/physics/ropes.h"
#include "lib/system/screen.h"
#include "yard_fixture.h"

namespace ruxi::devtools {
namespace {

struct EffectsTest : YardFixture {
    void openYard() {
        open("trials/effects");
        wait(300);
    }
    // The section is put between a start and an end piece, so a cart can drive in, cross it and
    // finish.
    void openSection(const std::string& name) {
        openRoad({{"road/levelstart", "road/" + name, "road/levelend"}, false});
    }
    // Not the signs of the same names.
    bool rains() const { return shown("rainDrop") != nullptr; }
    // Searched for under the front cover, which tells the falling snow from a sign that is also
    // called snow.
    Ref<Group> snow() const { return shown("snow", *ctx().host->levelLoader->frontCover).as<Group>(); }
    // A missing layer counts as 0, so callers can compare without asking first whether it exists.
    double darkness() const { return shown("dark") ? shown("dark")->alpha : 0; }
    // Power stays on afterwards, so the cart goes on driving through later waits.
    void driveOn(double time) {
        cart().setDriveDir(1);
        cart().setPower(true);
        wait(time);
    }
};

TEST_F(EffectsTest, OnlyTheFirstRunOfAWeatherOrderEndsOtherWeather) {
    openYard();
    // The action is kept because the test is about executing the same one twice; a new order
    // through run would count as a first run again.
    const Ref<levels::Action> rain = levels::runAction(ctx(), "weather,name=rain,play=true", object("start"));
    EXPECT_TRUE(rains());
    run("weather,name=snow,play=true");
    EXPECT_TRUE(snow() && !rains());
    // The second execution brings the rain back but leaves the snow falling.
    rain->execute();
    EXPECT_TRUE(snow() && rains());
    run("weather");
    EXPECT_FALSE(snow() || rains());
    // Ended weather stays listed: one entry for rain and one for snow, with none added by the
    // repeated rain.
    EXPECT_EQ(ctx().weather.all().size(), 2u);
    EXPECT_THROW(run("weather,name=hail,play=true"), ProgramError);
}

TEST_F(EffectsTest, RainFallsAgainAndAgainAndStandsStillInAPause) {
    openYard();
    run("weather,name=rain,play=true");
    const Ref<DisplayObject> streak = shown("rainDrop"), flash = shown("flash");
    const Ref<Emitter> bolts = shown("lightning").as<Emitter>();
    double lowest = 0, brightest = 0;
    bool hadBolt = false;
    wait(2500);  // the first bolt is no matter of chance
    // Runs until a bolt and a flash have both been seen, but for at least 100 ticks so the streak
    // has time to fall, and for at most 9000 so a missing bolt fails the test instead of hanging
    // it.
    for (int tick = 0; tick < 9000 && !(hadBolt && brightest > 0 && tick > 100); ++tick) {
        engine.tick();
        // y grows downwards, so the largest value is the lowest point reached.
        lowest = std::max(lowest, streak->y);
        brightest = std::max(brightest, flash->alpha);
        hadBolt |= !bolts->particles().empty();
    }
    EXPECT_NEAR(lowest, screen().RH + 5, 26);
    EXPECT_TRUE(hadBolt && brightest > 0);

    host->togglePause();
    // Exact equality is meant: in a pause the streak may not move at all, and one tick after it
    // the streak must have moved.
    const double y = streak->y;
    wait(100);
    EXPECT_EQ(streak->y, y);
    EXPECT_EQ(flash->alpha, 0);
    host->togglePause();
    engine.tick();
    EXPECT_NE(streak->y, y);
}

TEST_F(EffectsTest, SnowKeepsFillingTheScreenWhileItsParentScrollsAndZooms) {
    const Ref<Group> layer = create<Group>();
    const Ref<Snow> flakes = createIn<Snow>(*layer);
    layer->scale(0.7, 0.7);
    for (int tick = 0; tick < 1200; ++tick) {
        // Adds up to 18000 units to the left over the 1200 ticks, so flakes that merely stayed
        // with the parent would be far off the screen by the end.
        layer->x -= 15;
        engine.tick();
    }
    // The flakes' own coordinates scroll and scale with the parent, so they are compared with the
    // screen by world place.
    const auto isSeen = [](auto& flake) { return screen().bounds().contains(flake->worldPlace()); };
    EXPECT_GT(std::ranges::count_if(flakes->children(), isSeen), 120);
    layer->removeSelf();
}

TEST_F(EffectsTest, DustRisesOnlyWhileTheCarDrivesOnTheGround) {
    openYard();
    // Enabled twice on purpose: the single order further down must still be enough to turn the
    // dust off.
    run("desert_dust,enable=1;desert_dust,enable=1");
    const Ref<Emitter> dust = shown("dust").as<Emitter>();
    const Vec2 onScreen = dust->localToContent({});
    wait(300);
    EXPECT_TRUE(dust->particles().empty());
    driveOn(1000);
    EXPECT_NEAR(dust->particles().size(), 28, 12);
    // The cart has driven for a second, yet the emitter has kept its place on the screen.
    EXPECT_LT(distance(dust->localToContent({}), onScreen), 20);

    // The cart still has power here, so being off the ground is what keeps new dust from rising.
    // Particles from before the jump are cleared first, or they would be counted as new ones.
    cart().bounce(-220);
    wait(200);
    dust->clearParticles();
    wait(200);
    EXPECT_TRUE(dust->particles().empty());
    run("desert_dust");
    EXPECT_FALSE(dust->isActive());
}

TEST_F(EffectsTest, TheLastOrderToFadeWins) {
    openYard();
    for (const auto& [order, layer, time] : {std::tuple("dark", "dark", 500.0), {"cloud", "cloud1", 150.0}}) {
        const std::string show = order, hide = show + ",hide=true";
        run(show);
        wait(time * 0.6);
        // For the darkness, 300 ms have passed and 300 more follow. A fade of 500 ms is then
        // complete, while one begun anew would be at 0.6.
        run(show);  // does not begin anew
        wait(time * 0.6);
        ASSERT_TRUE(shown(layer));
        EXPECT_EQ(shown(layer)->alpha, 1);
        run(hide);
        wait(time / 2);
        EXPECT_NEAR(shown(layer)->alpha, 0.5, 0.15);
        // Turns round a fade that is halfway out. Waiting twice the fade time also shows that the
        // interrupted hiding does not remove the layer later on.
        run(show);
        wait(time * 2);
        ASSERT_TRUE(shown(layer));
        EXPECT_EQ(shown(layer)->alpha, 1);
        run(hide);
        wait(time + 50);
        EXPECT_FALSE(shown(layer));
    }
}

TEST_F(EffectsTest, ALevelEndsTheWeatherAndDarknessThatAnotherHasBegun) {
    openYard();
    const Ref<levels::LevelContext> inner = ctx().addSubLevel(object("oasis"));
    // An emitter that is still there but no longer active counts as ended.
    const auto dust = [this] { return shown("dust") && shown("dust").as<Emitter>()->isActive(); };
    const struct {
        std::string begin, end;
        std::function<bool()> isSeen;
    } cases[] = {{"dark", "dark,hide=true", [this] { return darkness() > 0; }},
                 {"weather,name=rain,play=true", "weather,name=rain", [this] { return rains(); }},
                 {"weather,name=snow,play=true", "weather", [this] { return snow() != nullptr; }},
                 {"desert_dust,enable=1", "desert_dust", dust}};
    // Each effect is begun in the sub-level and ended in the outer level, then the other way
    // round. A pass has to end its effect, since the next one begins the same effect again. The
    // 600 ms waits outlast the 500 ms fade of the darkness.
    for (const auto& [begin, end, isSeen] : cases)
        for (const auto& [first, second] : {std::pair(inner.get(), &ctx()), {&ctx(), inner.get()}}) {
            levels::runActions(*first, begin, object("start"));
            wait(600);
            EXPECT_TRUE(isSeen()) << begin;
            levels::runActions(*second, end, object("start"));
            wait(600);
            EXPECT_FALSE(isSeen()) << end;
        }
}

TEST_F(EffectsTest, LeavingInAnyWeatherLeavesNothingBehind) {
    const auto visit = [&] {
        openYard();
        run("weather,name=snow,play=true;weather,name=rain,play=true;desert_dust,enable=1;snow_dust,enable="
            "1");
        driveOn(1100);
        run("dark;cloud,hide=false");
        // Closes while the fades, which take 500 and 150 ms, are still running, so their
        // unfinished updates have to be cleaned up too.
        wait(50);
        close();
        wait(1000);
        return std::tuple(RefCounted::liveObjects(), enterFrame().count(), lateFrame().count(),
                          physics::bodyCount(), stage().count());
    };
    // The first visit serves as the measure because whatever is loaded once and kept would make a
    // comparison with zero fail. A leak shows as a higher count after the second visit.
    const auto first = visit();
    EXPECT_EQ(visit(), first);
    EXPECT_FALSE(rains());
}

TEST_F(EffectsTest, AFaultyRopeIsAnErrorThatNamesWhatIsWrong) {
    openYard();
    const int bodies = physics::bodyCount();
    // The first case has one good end and one missing end, so a check that stops at the first name
    // would not find it.
    for (const auto& [items, culprit] : {std::pair("start=nail,end={crane,nobody},texture=rope", "nobody"),
                                         {"start=nail,end=crane,texture=yarn", "yarn"},
                                         {"start=nail,end=crane,texture=../scene/game/black", "black"},
                                         {"start=nail,end=slack,texture=rope", "slack"},
                                         {"start=nail,end=crane", "texture"}}) {
        // Stays empty if nothing is thrown, and then the search for the culprit fails as it
        // should.
        std::string error;
        try {
            run(std::string("rope,") + items);
        } catch (const ProgramError& thrown) {
            error = thrown.what();
        }
        EXPECT_NE(error.find(culprit), std::string::npos) << items << ": " << error;
    }
    // A refused rope must not leave segments behind that were made before the fault was noticed.
    EXPECT_EQ(physics::bodyCount(), bodies);
}

TEST_F(EffectsTest, TheBridgeSagsAndCarriesBothWays) {
    openSection("level3");
    wait(1000);
    const double onRoad = cartPlace().y, middle = (object("near_knot")->x + object("far_knot")->x) / 2;
    cart().setPosition({middle, groundY - 100});
    wait(4000);
    // y grows downwards, so the cart hangs 40 to 180 below its height on the road: the bridge
    // gives way but does not drop it.
    EXPECT_GT(cartPlace().y, onRoad + 40);
    EXPECT_LT(cartPlace().y, onRoad + 180);
    hold(-1, 2500);
    EXPECT_LT(cartPlace().x, middle - 800);
    hold(1, 20000);
    EXPECT_EQ(host->unansweredCalls(), std::vector<std::string>{"finish"});
}

TEST_F(EffectsTest, RainTunnelAndSnowComeAndGoAlongTheRoad) {
    openRoad({{"road/levelstart", "road/level4", "road/level5", "road/levelend"}, false});
    std::vector<std::string> seen;
    for (int step = 0; step < 300 && host->unansweredCalls().empty(); ++step) {
        driveOn(100);
        // Darkness counts only at full alpha, so the fades at both ends of the tunnel are not
        // recorded.
        const std::string now = rains() ? "rain" : darkness() == 1 ? "dark" : snow() ? "snow" : "";
        // Notes changes only. Stretches without any effect are skipped, so rain that pauses and
        // returns is still one entry.
        if (!now.empty() && (seen.empty() || seen.back() != now)) seen.push_back(now);
        if (rains()) {
            EXPECT_EQ(SoundLoader.plays("car_weather_rain").size(), 1u);
        }
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"rain", "dark", "snow"}));
    EXPECT_EQ(host->unansweredCalls(), std::vector<std::string>{"finish"});
    EXPECT_FALSE(rains() || snow() || darkness() > 0);
    EXPECT_TRUE(shown("cloud1"));
}

// Two posts 250 apart, in a group that has scrolled and is scaled.
struct RopesTest : YardFixture {
    Ref<Group> layer = create<Group>(300, 200);
    Ref<DisplayObject> start, end;
    RopeTexture texture{{100, 24}, [](Group& parent) { return createIn<Rect>(parent, 0, 0, 100, 24); }};

    RopesTest() {
        // The world has to run before the posts are given bodies, and the destructor takes the
        // layer away before stopping it.
        physics::start();
        layer->scale(0.5, 0.5);
        start = addPost(0);
        end = addPost(250);
    }
    ~RopesTest() override {
        layer->removeSelf();
        physics::stop();
    }
    Ref<DisplayObject> addPost(double x) {
        const Ref<Rect> post = createIn<Rect>(*layer, x, 0, 10, 10);
        // Fixed posts do not fall, and as sensors they do not push the rope's segments away.
        physics::addBody(*post, {.type = physics::BodyType::fixed, .isSensor = true});
        return post;
    }
    // Middles and widths, from left to right.
    std::vector<std::pair<double, double>> segments() const {
        std::vector<std::pair<double, double>> all;
        // Relies on ropes putting their segments below the start post; the posts themselves are
        // therefore not counted.
        for (int i = 0; i < layer->indexOf(start.get()); ++i)
            all.emplace_back(std::round(layer->child(i)->x), std::round(layer->child(i)->width()));
        std::ranges::sort(all);
        return all;
    }
    using Segments = std::vector<std::pair<double, double>>;
};

TEST_F(RopesTest, ARopeWithBodiesHasEqualSegmentsThatHoldUntilItIsRemoved) {
    // The start is also listed among the ends and adds no segment. The distance of 250 is split
    // into three parts of 83.33 with middles at 41.67, 125 and 208.33; a width of 91 makes
    // neighbours overlap. The height shrinks in proportion, 24 * 0.8333 = 20.
    PhysicsRope rope(start, {start, end}, texture);
    EXPECT_EQ(segments(), (Segments{{42, 91}, {125, 91}, {208, 91}}));
    const PhysicsRope::Segment last = rope.segments().back();
    EXPECT_NEAR(last.object->height(), 20, 0.01);
    EXPECT_NEAR(last.lengthToStart, 166.67, 0.01);
    EXPECT_NEAR(last.lengthToEnd, 83.33, 0.01);
    wait(1000);
    EXPECT_LT(distance({last.object->x, last.object->y}, {208, 0}), 15);

    // Removing the rope frees its joints but leaves the segments in the layer, where they fall.
    rope.removeSelf();
    EXPECT_EQ(physics::jointCount(), 0);
    wait(1000);
    EXPECT_GT(last.object->y, 200);
    EXPECT_FALSE(last.object->isRemoved());
}

TEST_F(RopesTest, ADrawnRopeFollowsItsEndsWhileOneIsOnTheScreen) {
    FakeRope rope(start, {end}, texture);
    rope.startUpdate();
    engine.tick();
    // Unlike the rope with bodies, this one uses full lengths of 100 and cuts the last to the
    // remaining 50, each drawn 8 percent wider.
    EXPECT_EQ(segments(), (Segments{{50, 108}, {150, 108}, {225, 54}}));
    end->x = 100;
    // Off the screen the rope is not redrawn, so it keeps three segments although its end has
    // moved to 100, where one is enough.
    layer->x = -2000;
    engine.tick();
    EXPECT_EQ(segments().size(), 3u);
    layer->x = 0;
    engine.tick();
    EXPECT_EQ(segments(), (Segments{{50, 108}}));
    rope.removeSelf();
    EXPECT_EQ(layer->count(), 2);
}

TEST_F(RopesTest, ATinyTextureGivesNoEndlessRope) {
    texture.size = {1, 1};
    end->x = 5000;
    // Pieces of length 1 would need 5000 for one stretch alone. The limit holds for the whole
    // rope, not for each of its ends.
    FakeRope drawn(start, {end, start, end}, texture);
    drawn.draw();
    EXPECT_NEAR(segments().size(), maxRopeSegments - 2, 2);
    drawn.removeSelf();
    EXPECT_NEAR(PhysicsRope(start, {end}, texture).segments().size(), maxRopeSegments - 1, 1);
}

}  // namespace
}  // namespace ruxi::devtools
