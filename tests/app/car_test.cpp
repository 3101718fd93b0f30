#include "app/car/vehicles/car.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "app/car/document/car_fit.h"
#include "app/car/vehicles/car_sounds.h"
#include "app/car/vehicles/particle_object.h"
#include "app/car/vehicles/wheel_maker.h"
#include "app/saved_cars.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/display/touches.h"
#include "engine/files/json.h"
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "levels/documents/load_level.h"
#include "levels/runtime/custom_class_parser.h"
#include "lib/media/sound_list.h"
#include "lib/start/set_up.h"

namespace ruxi::car {

namespace {

constexpr double groundY = 1400;

struct CarTest : testing::Test {
    static std::string emptyHome() {
        const std::string home = testing::TempDir() + "ruxi-car";
        std::filesystem::remove_all(home);
        return home;
    }
    Engine engine{{.headless = true, .home = emptyHome()}};
    Ref<levels::LevelContext> ctx = new levels::LevelContext;
    Ref<CarSounds> sounds = new CarSounds;
    Ref<Car> car;

    CarTest() {
        setUpApp({});
        SoundLoader.dynamicLoadSounds(CarSounds::group);
        ctx->host->sndMgr = sounds;
        physics::start();
    }
    ~CarTest() override { ctx->removeSelf(); }

    Ref<Rect> addGround() {
        const Ref<Rect> ground = create<Rect>(0, groundY + 100, 40000, 200);
        physics::addBody(*ground, {.type = physics::BodyType::fixed});
        return ground;
    }
    void put(const OpenedCar& saved, Vec2 place = {700, groundY - 400}) {
        if (car) car->removeSelf();
        car = create<Car>(*ctx, saved, 0.3);
        car->setPosition(place);
        car->start();
    }
    void drive(double time) {
        for (double gone = 0; gone < time - 1; gone += tickTime) {
            car->drive();
            engine.tick();
        }
    }
    void tap() {
        touches().press(1, car->getBody()->worldPlace(), engineTime());
        touches().release(1, car->getBody()->worldPlace(), engineTime());
    }
    double tilt() const { return std::abs(std::remainder(car->getChassis()->rotation, 360)); }
};

TEST_F(CarTest, EveryCarWeighsTheSameAndCrossesTheFirstSection) {
    OpenedCar lorry = lowCar();
    lorry.document.wheels = {wheelAt(-350, "component-100", {760, 380}), wheelAt(500)};
    const std::pair<const char*, OpenedCar> cars[] = {
        {"one dot", dotCar()}, {"low", lowCar()}, {"wholly painted", rimCar(1)}, {"component", lorry}};
    for (const auto& [name, saved] : cars) {
        const Ref<levels::LoaderManager> road = new levels::LoaderManager;
        placePieces(*road, {"road/levelstart", "road/level1", "road/levelend"},
                    {.imagesSubfolder = "assets/levels/road/sprites"});
        put(saved, {road->carPosMark->x, road->carPosMark->y - 300});
        EXPECT_NEAR(car->getMass(), 8.66 + 5 * car->wheels().size(), 0.01) << name;
        drive(1000);
        car->setPower(true);
        car->setDriveDir(1);
        for (int step = 0; step < 200 && car->getChassis()->x < road->endPosMark->x; ++step) drive(100);
        EXPECT_GT(car->getChassis()->x, road->endPosMark->x) << name;
        EXPECT_LT(tilt(), 30) << name;
        road->removeSelf();
    }
}

TEST_F(CarTest, EveryCarGetsOverTheRopeBridgeAndThroughTheSnow) {
    const std::pair<const char*, OpenedCar> cars[] = {
        {"one dot", dotCar()}, {"low", lowCar()}, {"wholly painted", rimCar(1)}};
    ctx->host->hasPhysics = true;
    for (const auto& [name, saved] : cars) {
        const Ref<levels::LoaderManager> road = ctx->host->levelLoader = new levels::LoaderManager;
        placePieces(*road, {"road/levelstart", "road/level3", "road/level5", "road/levelend"},
                    {.imagesSubfolder = "assets/levels/road/sprites"});
        ctx->parser().parseAndRegister(road->allSprites());
        const double onBridge = road->spriteWithUniqueName("board", *road->loaders()[1])->x;
        put(saved, {onBridge, groundY - 1000});  // from higher than it can jump
        drive(3000);
        EXPECT_LT(car->getChassis()->y, groundY + 150) << name;
        car->setPower(true);
        car->setDriveDir(-1);
        drive(2500);
        EXPECT_LT(car->getChassis()->x, onBridge - 800) << name;
        car->setDriveDir(1);
        for (int second = 0; second < 30 && car->getChassis()->x < road->endPosMark->x; ++second) drive(1000);
        EXPECT_GE(car->getChassis()->x, road->endPosMark->x) << name;
        ctx->physicsJoints.removeAll();
        road->removeSelf();
    }
}

TEST_F(CarTest, ItsSizeGoesByTheCarWhereverThatLiesOnAPageOfAnyWidthBesideAnySun) {
    const struct {
        double page, left, right, length;  // with the wheels
        Span sun = {9000, 9000};
        double aside = 0;  // where it went on a page that it was opened on again, to make room for the sun
    } cases[] = {{1536, -500, 500, 372},
                 {3640, -500, 500, 372},
                 {3640, -1700, -700, 372},
                 {3640, -1800, 1800, 461},
                 {1536, -500, 500, 372, {700, 768}},
                 {3640, -500, 500, 372, {750, 1250}},
                 {3640, -500, 500, 372, {-1800, -1300}},
                 {3640, -1700, -700, 372, {1000, 1400}},
                 {3640, -500, 500, 372, {1500, 1800}, -800},
                 {3640, -500, 500, 372, {-1800, -1500}, 424}};
    for (const auto& [page, left, right, length, sun, aside] : cases) {
        SCOPED_TRACE(std::to_string(page) + " from " + std::to_string(left) + ", sun " +
                     std::to_string(sun.low));
        const auto isWithin = [](double x, double low, double high) { return x > low && x < high; };
        OpenedCar saved = carOf(
            [=](const GridCell& cell, const CellGrid& grid) {
                return cell.row == grid.rows() ? isWithin(cell.centre.x, left, right)
                                               : cell.row < 6 && isWithin(cell.centre.x, sun.low, sun.high);
            },
            page);
        saved.document.canvasTransform.position.x += aside;
        for (WheelRecord& wheel : saved.document.wheels) wheel.transform.position.x += aside;
        putOnWheels(saved.document);
        put(saved);
        const Bounds box = car->getOriginBoundary()->contentBounds();
        const double middle = car->getChassis()->worldPlace().x;
        EXPECT_NEAR(box.width(), length, 5);
        EXPECT_NEAR(box.centre().x, middle, 10);
        EXPECT_LT(car->getBody()->contentWidth(), 470);  // a tap beside the car is none on it
        const Bounds picture = car->getBody().as<Group>()->child(0).as<Group>()->child(0)->contentBounds();
        const double toSun = (sun.centre() - (left + right) / 2) * car->scaleRatio();
        EXPECT_TRUE(middle + toSun < picture.xMin || middle + toSun > picture.xMax);
    }
}

TEST_F(CarTest, EachKindOfWheelHasItsTyre) {
    const Ref<Texture> painting = loadTexture(wheelImages + "01.png");
    const struct {
        Json extra;
        Ref<Texture> painting;
        double diameter;
    } cases[] = {
        {Json::object(), nullptr, 100},
        {{{"custom", true}}, painting, 100},
        {{{"isTutorial", true}, {"expandValue", 80}}, painting, 90 * 0.95},
        {{{"isTutorial", true}, {"expandValue", 80}}, nullptr, 100},  // its picture is lost
    };
    OpenedCar saved = lowCar();
    saved.document.wheels = {{"mine", wheelImages + "07.png", {{}, {2, 2}, 45}, {400, 400}}};
    for (const auto& [extra, picture, diameter] : cases) {
        Json json = toJson(saved.document);
        json["info"]["layout"]["wheels"][0].update(extra);
        const WheelRecord record = readCarDocument(json).value().wheels.at(0);
        EXPECT_EQ(record.custom, extra.contains("custom"));
        EXPECT_NEAR(makeWheels(record, picture, 0.25, stage(), stage()).at(0).diameter, diameter, 0.01)
            << extra;
    }
}

TEST_F(CarTest, TheDriveValueRampsAndBrakesBeforeItReverses) {
    put(lowCar());
    const auto after = [this](int ticks) {
        while (ticks-- > 0) car->drive();
        return car->getSpeed();
    };
    car->setPower(true);
    car->setDriveDir(1);
    EXPECT_EQ(after(2), 50);
    EXPECT_EQ(after(20), 250);
    car->speedUp(10);
    EXPECT_EQ(after(1), 260);
    car->setDriveDir(-1);
    EXPECT_EQ(after(10), 10);
    EXPECT_EQ(after(1), 0);
    EXPECT_EQ(after(10), -250);
    car->setSpeedScale(0.5);
    EXPECT_EQ(after(1), -125);
    car->setPower(false);
    EXPECT_EQ(after(4), -25);
    EXPECT_EQ(after(4), 0);
    ASSERT_EQ(SoundLoader.plays("car_run").size(), 1u);
    EXPECT_EQ(SoundLoader.plays("car_run")[0].channel(), 3);
    sounds->truckMove("mini_boatmove", 9);
    EXPECT_EQ(SoundLoader.plays("car_mini_boatmove").at(0).channel(), 9);
}

TEST_F(CarTest, ItJumpsFromVisibleGroundOnlyAndNotTwice) {
    const Ref<Rect> ground = addGround();
    put(lowCar());
    EXPECT_TRUE(car->isInTheAir());
    drive(2000);
    const double standing = car->getChassis()->y;
    ground->isVisible = false;  // the contacts that were counted must still end
    tap();
    drive(500);
    EXPECT_TRUE(car->isInTheAir());
    EXPECT_NEAR(standing - car->getChassis()->y, 190, 40);
    tap();
    drive(2000);
    tap();
    drive(300);
    EXPECT_NEAR(car->getChassis()->y, standing, 3);
}

TEST_F(CarTest, ACarOnItsBackGetsUpByATap) {
    addGround();
    const std::pair<const char*, OpenedCar> cars[] = {
        {"one dot", dotCar()}, {"low", lowCar()}, {"half", rimCar(14)}, {"wholly painted", rimCar(1)}};
    for (const auto& [name, saved] : cars) {
        put(saved);
        for (const Ref<DisplayObject>& member : car->members()) {
            member->x = 1400 - member->x;
            member->y = 2000 - member->y;
            member->rotation = 180;
        }
        drive(3000);
        ASSERT_GT(tilt(), 60) << name;
        tap();
        drive(3000);
        EXPECT_LT(tilt(), 10) << name;
    }
}

TEST_F(CarTest, StopCallsBackOnceAlsoOnASlope) {
    const Ref<Rect> ground = addGround();
    for (const double slope : {0, 25}) {
        ground->rotation = slope;
        put(lowCar(), {0, groundY - 400});
        drive(1500);
        int calls = 0;
        car->stop([&] {
            ++calls;
            EXPECT_EQ(car->getLinearSpeed(), 0);
        });
        drive(slope == 0 ? 1000 : 3100);
        EXPECT_EQ(calls, 1) << slope;
    }
}

TEST_F(CarTest, ACarWithoutWheelsOrPaintStillStands) {
    addGround();
    OpenedCar saved = carOf([](const GridCell&, const CellGrid&) { return false; });
    saved.document.wheels = {wheelAt(0, "component-999")};
    put(saved);
    car->setPower(true);
    drive(200);
    EXPECT_TRUE(car->wheels().empty());
    EXPECT_TRUE(std::isfinite(car->getChassis()->y));
}

TEST_F(CarTest, AMirroredCarSmokesUpwardsToo) {
    addGround();
    OpenedCar saved = lowCar();
    saved.document.attachments.push_back({.name = "guan4.png"});
    put(saved);
    drive(1000);
    car->setScale(-1);
    drive(2000);
    const Emitter& smoke = findShown("guan4.png").as<ParticleObject>()->emitter();
    EXPECT_LT(smoke.particles().front().place.y, smoke.particles().back().place.y - 100);
}

TEST_F(CarTest, PipesSmokeLampsFlashAndNothingOutlivesTheCar) {
    addGround();
    OpenedCar saved = lowCar();
    double x = -700;
    for (const char* name : {"guan1.png", "guan6.png", "lamp1.png", "lamp1.png", "puppy.png", "pinwheel.png"})
        saved.document.attachments.push_back({.name = name, .transform = {{x += 200, 200}}});
    const auto round = [&] {
        put(saved);
        const Ref<Group> picture = car->getBody().as<Group>()->child(0).as<Group>();
        const Ref<ParticleObject> pipe = picture->child("guan1.png").as<ParticleObject>();
        car->setPower(true);
        car->setDriveDir(1);
        sounds->light(*car, true);
        drive(300);
        EXPECT_EQ(pipe->emitter().rotation, -125);
        EXPECT_GT(pipe->emitter().particles().size(), 3u);
        EXPECT_EQ(car->particleParent()->count(), 2);
        EXPECT_EQ(SoundLoader.plays("car_light2").size(), 1u);

        const Ref<DisplayObject> lamp = picture->child("lamp1.png");
        const double lit = lamp->width();
        sounds->light(*car, false);
        drive(300);
        EXPECT_LT(lamp->width(), lit);
        EXPECT_FALSE(SoundLoader.isPlaying("car_light2"));
        car->turn();
        car->stop([] { ADD_FAILURE(); });
        std::exchange(car, nullptr)->removeSelf();
        EXPECT_FALSE(ctx->car);
        engine.advance(4000);
    };
    round();
    const auto objects = RefCounted::liveObjects();
    round();
    EXPECT_EQ(RefCounted::liveObjects(), objects);
    EXPECT_EQ(physics::bodyCount(), 1);
}

}  // namespace

}  // namespace ruxi::car
