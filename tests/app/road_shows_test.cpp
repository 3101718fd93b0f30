/*
 * Lets cars run by themselves and watches them: the passing show, the traffic of the home scene,
 * and a single block car put through breaking, tapping, boosting and stopping. RoadShowsTest
 * supplies an engine on an emptied home and a fixed random seed. BlockCarTest adds a physics
 * world, a ground and a car that has come to rest before the test begins. Shows and scenes start
 * their own world, so their tests also check whether one is left running.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "app/car/document/car_config.h"
#include "app/car/shows/auto_show.h"
#include "app/car/shows/home_scene.h"
#include "engine/app/engine.h"
#include "engine/base/random.h"
#include "engine/display/image.h"
#include "engine/display/touches.h"
#include "engine/physics/world.h"
#include "lib/start/set_up.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

struct RoadShowsTest : testing::Test {
    // Called from the initialiser of `engine`, so the old folder is gone before the engine opens
    // it.
    static std::string emptyHome() {
        const std::string home = testing::TempDir() + "ruxi-road-shows";
        std::filesystem::remove_all(home);
        return home;
    }
    Engine engine{{.headless = true, .home = emptyHome()}};

    RoadShowsTest() {
        setUpApp({});
        // A fixed seed makes the choice of cars the same in each run, and with it the counts
        // expected below.
        random().seed(1);
    }
    static double tiltOf(const levels::Vehicle& car) {
        // Folds full turns away, so that 350 degrees count as a tilt of 10.
        return std::abs(std::remainder(car.getChassis()->rotation, 360));
    }
    static bool isOnScreen(const levels::Vehicle& car) {
        return car.getBody()->contentBounds().meets(screen().bounds());
    }
};

TEST_F(RoadShowsTest, CarsCrossTheShowOnTheirWheelsAndAreTakenAway) {
    // Held in an optional so that the show can end before the test does, and the world be checked
    // after it.
    std::optional<AutoShow> show(std::in_place, stage(), "show");
    show->setPosition({screen().CX, 1500});
    show->start();
    EXPECT_EQ(show->cars().size(), 1u);
    std::set<std::string> seen;
    // 480 steps of 250 ms make two minutes. More than 25 different cars have to pass while fewer
    // than 8 exist at a time, which works only if those that have left are removed.
    for (int step = 0; step < 480; ++step) {
        engine.advance(250);
        ASSERT_LT(show->cars().size(), 8u);
        for (const Ref<SimpleCar>& car : show->cars()) {
            if (!isOnScreen(*car)) continue;
            seen.insert(car->idText());
            ASSERT_LT(tiltOf(*car), 20);
            // 1500 is the height at which the show was placed: the lowest edge of a car has to
            // stay near it, neither sunk nor flying.
            ASSERT_NEAR(car->contentBounds().yMax, 1500, 60);
        }
    }
    EXPECT_GT(seen.size(), 25u);
    show.reset();
    EXPECT_FALSE(physics::isRunning());
}

TEST_F(RoadShowsTest, CloudsComeRoundWithoutAWorld) {
    // With this background the show has clouds but no cars, and so it must not start a world.
    AutoShow show(stage(), "show", galleryBackground);
    show.setPosition({screen().CX, 1500});
    show.start();
    ASSERT_EQ(show.clouds().size(), 4u);
    const double first = show.clouds()[0]->x;
    engine.advance(10000);
    EXPECT_GT(show.clouds()[0]->x, first + 1000);
    EXPECT_TRUE(show.cars().empty());
    EXPECT_FALSE(physics::isRunning());
}

TEST_F(RoadShowsTest, AShowNeedsARoadWithAMiddle) {
    for (const char* road : {"level1", "nowhere"}) {
        EXPECT_THROW(AutoShow(stage(), road), ProgramError) << road;
        // The constructor has thrown, so no destructor of the show will run; a world it had
        // started would stay behind.
        EXPECT_FALSE(physics::isRunning());
    }
}

TEST_F(RoadShowsTest, BlockCarsPassTheVillageBothWaysAgainAndAgain) {
    HomeScene game(create<Group>());
    game.create();
    game.start();
    ASSERT_EQ(game.traffic().size(), 4u);
    int passes[4] = {};
    bool wasSeen[4] = {};
    for (int step = 0; step < 240; ++step) {
        engine.advance(250);
        for (int i = 0; i < 4; ++i) {
            const BlockCar& car = *game.traffic()[i].car;
            // exchange() stores the new state and returns the old one, and the right side then
            // reads the new one. A pass is counted only on the step from unseen to seen: off, on,
            // on, off, on gives 2.
            if (!std::exchange(wasSeen[i], isOnScreen(car)) && wasSeen[i]) ++passes[i];
            if (!wasSeen[i]) continue;
            ASSERT_LT(tiltOf(car), 20);
            // Cars with an even index drive to the right and the others to the left; the factor
            // makes both speeds positive.
            ASSERT_GT(car.getLinearSpeed() * (i % 2 == 0 ? 1 : -1), 0);
        }
    }
    for (const int count : passes) EXPECT_GE(count, 3);
}

struct BlockCarTest : RoadShowsTest {
    Ref<levels::LevelContext> ctx = new levels::LevelContext;
    Ref<BlockCar> car;

    // A course's car with a sticker, and an oblong wheel under its nose.
    BlockCarTest() {
        // The world has to run before the ground and the car can get their bodies.
        physics::start({.unitsPerMetre = BlockCar::unitsPerMetre});
        physics::addBody(*create<Rect>(0, 1100, 40000, 200), {.type = physics::BodyType::fixed});
        const Ref<Group> blocks = loadSimpleCar(stage(), courseFile("1", ""));
        createIn<Image>(*blocks, attachmentImages + "paster1.png", 0, -700)->name = "paster1.png";
        createIn<Image>(*blocks, wheelImages + "component-100.png", 1000, 200)->name = "component-100.png";
        // Scaled before the car is built from the blocks: the sticker moves from -700 to -105, the
        // oblong wheel from 1000, 200 to 150, 30.
        blocks->scale(0.15, 0.15);
        car = create<BlockCar>(*ctx, BlockCarOptions{blocks, loadTexture(courseFile("1", "body.png"))});
        car->setPosition({500, 800});
        car->start();
        // The car drops from its starting height; each test begins with it standing.
        engine.advance(1500);
    }
    // Runs before the engine of the base class is destroyed, while the car's world and stage still
    // exist.
    ~BlockCarTest() override { ctx->removeSelf(); }
};

TEST_F(BlockCarTest, ItFallsApartAndIsMendedWhereItStarted) {
    // The parts add up to 18.96.
    EXPECT_NEAR(car->getMass(), 5.9 + 7.66 + 3 * 1.8, 0.05);
    EXPECT_NEAR(car->getChassis()->height(), 180, 12);  // the sticker on the roof carries nothing
    // Measured while the car stands, as the mark for both the flight of the wheel and its return.
    const Vec2 standing = car->wheels()[0]->worldPlace();
    car->broken();
    engine.advance(500);
    EXPECT_EQ(physics::jointCount(), 0);
    EXPECT_GT(distance(car->wheels()[0]->worldPlace(), standing), 300);
    // The loose bodies are cleared first; the repair then builds the car anew with its four
    // joints.
    car->clearPhysics();
    car->repaired();
    engine.advance(1500);
    EXPECT_EQ(physics::jointCount(), 4);
    EXPECT_LT(distance(car->wheels()[0]->worldPlace(), standing), 5);
}

TEST_F(BlockCarTest, ATapMakesItJumpWhileItIsUnderControlAndNotKnownToFly) {
    // Taps the middle of the body and tells whether the car jumped. The answer is read before time
    // moves on; the three seconds after it let the car land, so the next call finds it on the
    // ground.
    const auto jumps = [this] {
        const Vec2 place = car->getBody()->contentBounds().centre();
        touches().press(1, place, 0);
        touches().release(1, place, 0);
        const bool hasJumped = car->isRighting();
        engine.advance(3000);
        return hasJumped;
    };
    EXPECT_TRUE(jumps());
    car->setControllable(false);
    EXPECT_FALSE(jumps());
    // Also gives back the control taken above, as the later jumps need it.
    car->resetStatus();
    car->initCollisionListener();
    // A repair lifts the car, so the first tap finds it in the air and is refused. That call's own
    // three seconds bring it down, and the second tap works. The second round shows that the
    // listener outlives a repair.
    for (int repair = 0; repair < 2; ++repair) {
        car->repaired();
        engine.tick();
        EXPECT_FALSE(jumps()) << "it is still falling";
        EXPECT_TRUE(jumps());
    }
    car->resetTouch();
    EXPECT_FALSE(jumps());
}

TEST_F(BlockCarTest, ItStartsWithTheDampingThatAResetGivesBack) {
    const auto damping = [this] {
        // One entry for each part, linear damping in x and angular in y, so a single comparison
        // covers the whole car.
        std::vector<Vec2> all;
        car->eachSetProperties([&](const physics::Body& part) {
            all.push_back({part.linearDamping(), part.angularDamping()});
        });
        return all;
    };
    const std::vector<Vec2> atStart = damping();
    car->setCarDamping(1);
    EXPECT_NE(damping(), atStart);
    car->resetCarDamping();
    EXPECT_EQ(damping(), atStart);
}

TEST_F(BlockCarTest, GravityAndFilterHoldForAllItsPartsAfterARepair) {
    // Set before the repair, which makes new bodies: without gravity the car must hover, and with
    // a mask of 0 it must touch nothing.
    car->setGravityScale(0);
    car->setFilter({.mask = 0});
    car->setWheelCollideFilter({.group = -1});
    car->repaired();
    const double y = car->getBody()->y;
    engine.advance(1000);
    EXPECT_NEAR(car->getBody()->y, y, 1);
    // Gravity is back but the filter still holds, so the car has to drop through the ground.
    car->gravityScaleRestore();
    engine.advance(2000);
    EXPECT_GT(car->contentBounds().yMin, 1200) << "it has fallen through the ground";
}

TEST_F(BlockCarTest, ABoostRaisesTheDriveValueFasterAndFurtherUntilTheReset) {
    const double top = car->getMaxSpeed();
    car->speedUp(100);
    car->setDriveDir(1);
    car->setPower(true);
    car->drive();
    // The first call already gives 30; twenty more reach the limit. A boost of 100 raises that
    // limit by 20, not by 100.
    EXPECT_EQ(car->getSpeed(), 30);
    for (int tick = 0; tick < 20; ++tick) car->drive();
    EXPECT_EQ(car->getSpeed(), top + 20);
    car->resetStatus();
    // After the reset the direction and the power are gone, so further calls let the speed sink to
    // 0.
    for (int tick = 0; tick < 20; ++tick) car->drive();
    EXPECT_EQ(car->getSpeed(), 0);
    EXPECT_EQ(car->getMaxSpeed(), top);
}

TEST_F(BlockCarTest, ItGlidesToATargetOnEitherSideAndThenIgnoresItsDriver) {
    // The car stands near 500: the first target lies to its right, and the second to the left of
    // where it then stopped.
    for (const double x : {1200, 300}) {
        const Ref<Rect> target = create<Rect>(x + 50, 0, 100, 100);
        int calls = 0;
        car->stopAt(target, [&] { ++calls; });
        engine.advance(3000);
        // A driver who asks for speed in each of 60 ticks must neither move the car away nor set
        // off the callback again.
        for (int tick = 0; tick < 60; ++tick) {
            car->setSpeed(80);
            engine.tick();
        }
        EXPECT_EQ(calls, 1);
        EXPECT_NEAR(car->getBody()->x, x, 20);
    }
}

}  // namespace

}  // namespace ruxi::car
