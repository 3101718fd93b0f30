// The seesaw, the log, the bridge, the tunnel, the snow and the pond must not trap a car, whatever a child
// does there.

#include "app/race_fixture.h"
#include "engine/base/random.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"

namespace ruxi::car {

namespace {

struct RaceObstaclesTest : RaceTest {
    static Ref<DisplayObject> object(const std::string& name) {
        return game().levelContext().host->levelLoader->loaders().at(1)->getSpriteByUniqueName(name);
    }
    void tapCar() {
        const Vec2 place = chassis().worldPlace();
        touches().press(2, place, engineTime());
        engine.tick();
        touches().release(2, place, engineTime());
    }
    // Pedals and jumps at random, but turns back towards the object when the car has left it. The
    // finish may lie so near that it is reached.
    void rompAround(const DisplayObject& middle, double duration) {
        Random chance(1);
        for (const double end = engineTime() + duration; engineTime() < end && findTouchable("left");) {
            const double away = chassis().x - middle.x;
            const bool isForward = std::abs(away) > 500 ? away < 0 : chance.whole(0, 1);
            play({isForward ? "press \"right\"" : "press \"left\""});
            if (chance.whole(1, 3) == 1) tapCar();
            engine.advance(chance.whole(100, 900));
            play({"release"});
        }
    }
    void expectNoTrap(const OpenedCar& car) {
        const std::pair<const char*, const char*> places[] = {{"1", "seesaw"},    {"1", "log"},
                                                              {"3", "board"},     {"4", "tunnel"},
                                                              {"5", "snowfield"}, {"6", "pond"}};
        for (const auto& [section, middle] : places) {
            SCOPED_TRACE(middle);
            drive(car, section);
            rompAround(*object(middle), 60000);
            engine.advance(2000);
            // A car on its roof waits for a tap.
            for (int taps = 0; taps < 3 && std::cos(radians(chassis().rotation)) < 0.5; ++taps) {
                tapCar();
                engine.advance(3000);
            }
            EXPECT_TRUE(findTouchable("refresh") || reachFinish());
        }
    }
};

TEST_F(RaceObstaclesTest, AfterAMinuteOfMindlessDrivingTheFinishIsStillReached) {
    expectNoTrap(lowCar());
}

TEST_F(RaceObstaclesTest, ACarWhoseBodyFloatsAboveItsWheelsIsNotTrappedEither) {
    expectNoTrap(middleCar());
}

TEST_F(RaceObstaclesTest, TheSwingingLogHangsNoCarThatStandsInItsWay) {
    drive(lowCar(), "1");
    const Ref<DisplayObject> log = object("log");
    game().car().setPosition({log->x, log->y - 100});
    engine.advance(3000);
    EXPECT_TRUE(reachFinish());
}

TEST_F(RaceObstaclesTest, NothingThatFloatsCanLiftBothWheelsOffTheBedOfThePond) {
    for (const char* name : {"box1", "box2", "duck"})
        for (const double angle : {0, 90, 180}) {
            SCOPED_TRACE(name + (" turned by " + std::to_string(angle)));
            drive(whollyPaintedCar(), "6");
            const Ref<DisplayObject> floater = object(name);
            // Pressed to the bed, right below the middle of the car.
            floater->y = 1550;
            floater->rotation = angle;
            game().car().setPosition({floater->x, floater->y - 80 - game().car().height() / 2});
            engine.advance(2000);
            play({"press \"right\""});
            const double start = floater->x;
            EXPECT_TRUE(advanceUntil([start] { return chassis().x > start + 700; }, 10000));
            play({"release"});
        }
}

}  // namespace

}  // namespace ruxi::car
