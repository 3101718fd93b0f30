#include "app/car/shows/home_scene.h"

#include "app/car/document/car_config.h"
#include "engine/base/random.h"
#include "engine/display/image.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "levels/documents/load_level.h"
#include "levels/runtime/custom_class_parser.h"
#include "lib/config/app.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

constexpr double roadScale = 0.35, trafficScale = 0.5;
constexpr double anchorHeight = 132, platformHeight = 70;  // above the lower edge of the screen
constexpr const char* anchorName = "jingwu-zawu-21_1";
constexpr std::size_t mostCars = 4;
constexpr double carGoneBeyond = 50, cloudGoneBeyond = 158, homeCloudSpeed = 0.1;
constexpr Vec2 cloudPlaces[] = {{1824, 308}, {2312, 512}, {384, 422}};

double randomSpeed() {
    return random().whole(30, 80);
}

// Scales a group, and moves it so that something in it lies at a height over the middle of the lower edge.
void arrange(Group& group, double scale, const DisplayObject& anchor, double height) {
    group.scale(scale, scale);
    const Vec2 way = Vec2{screen().CX, screen().B - height} - anchor.worldPlace();
    group.translate(way.x, way.y);
}

}  // namespace

HomeScene::HomeScene(Ref<Group> parent)
    : BaseGame(std::move(parent), "home_road", Ref(new levels::LevelContext)),
      ctx_(context().as<levels::LevelContext>()) {}

void HomeScene::onCreate() {
    physics::start({.unitsPerMetre = BlockCar::unitsPerMetre});
    for (Ref<Group>* group : {&cloudGroup_, &uiGroup_, &physicsGroup_}) *group = createIn<Group>(*view());
    ctx_->host->hasPhysics = true;
    ctx_->host->ui.view = view();
    loadRoad();
    addPlatform();
    createCars();
    int number = 0;
    for (const Vec2 place : cloudPlaces)
        createIn<Image>(*cloudGroup_, "assets/images/scene/game/yun-" + std::to_string(++number) + ".png",
                        place.x, place.y);
}

void HomeScene::loadRoad() {
    const Ref<levels::LoaderManager> road = ctx_->host->levelLoader = new levels::LoaderManager(*uiGroup_);
    levels::setLevelPath("assets/levels/road");
    const Ref<levels::LevelPiece> piece =
        levels::loadLevel("home", {.isPhysics = true, .startAllPaths = true});
    if (!piece) throw ProgramError("there is no road home");
    road->insertLoader(piece, {});
    const Ref<DisplayObject> anchor = road->spriteWithUniqueName(anchorName, *piece);
    ctx_->parser().parseAndRegister(road->allSprites());
    arrange(*road->layer, roadScale, *anchor, anchorHeight);
}

void HomeScene::loadBg() {
    constexpr double lift = 300;
    if (background_) return;
    levels::setLevelPath("assets/levels/background", {.spritesPath = "assets/levels/road/sprites"});
    background_ = levels::loadLevel("mainBg", {.isPhysics = true});
    if (!background_) return;
    background_->view()->y -= lift;
    uiGroup_->insert(0, background_->view());
}

// It reaches under the farthest place at which a car starts again.
void HomeScene::addPlatform() {
    const Screen area = screen();
    const Ref<Rect> platform = createIn<Rect>(*physicsGroup_, area.CX, area.B - 45, 8 * area.RW, 90);
    platform->isVisible = false;
    physics::addBody(*platform, {.type = physics::BodyType::fixed, .fixtures = {{.friction = 1}}});
    arrange(*physicsGroup_, trafficScale, *platform, platformHeight);
}

void HomeScene::createCars() {
    std::vector<std::string> names = courses();
    random().shuffle(names);
    names.resize(std::min(names.size(), mostCars));
    const double scale = app().config.game.carScale / 2;
    for (const std::string& name : names) {
        const int direction = traffic_.size() % 2 == 0 ? 1 : -1;
        const Ref<Group> blocks = loadSimpleCar(*physicsGroup_, courseFile(name, ""));
        blocks->scale(scale * direction, scale);
        const Ref<BlockCar> car = createIn<BlockCar>(
            *physicsGroup_, *ctx_,
            BlockCarOptions{blocks, loadTexture(courseFile(name, "body.png")), &stockBlocks(), true});
        blocks->removeSelf();

        const double startX =
            direction > 0 ? screen().L - random().whole(1320, 1500) : screen().R + random().whole(2200, 2900);
        car->setPosition({startX, screen().CY + 300});
        car->start();
        car->setDriveDir(direction);
        car->initCollisionListener();
        traffic_.push_back({car, startX, randomSpeed()});
    }
}

void HomeScene::onStart() {
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); });
}

void HomeScene::step() {
    if (isPaused()) return;
    for (Traffic& traffic : traffic_) drive(traffic);
    for (const Ref<DisplayObject>& cloud : cloudGroup_->children()) {
        cloud->x += homeCloudSpeed;
        const Bounds box = cloud->contentBounds();
        if (box.xMin > screen().R + cloudGoneBeyond) cloud->x -= box.xMax - (screen().L - cloudGoneBeyond);
    }
}

void HomeScene::drive(Traffic& traffic) {
    BlockCar& car = *traffic.car;
    const bool goesRight = car.getDriveDir() > 0;
    car.setSpeed(traffic.speed * car.getDriveDir());
    const Bounds box = car.getBody()->contentBounds();
    if (goesRight ? box.xMin <= screen().R + carGoneBeyond : box.xMax >= screen().L - carGoneBeyond) return;
    const double x = traffic.startX + (goesRight ? -screen().RW : screen().RW / 2);
    car.setPosition({x, physicsGroup_->contentToLocal(box.centre()).y});
    traffic.speed = randomSpeed();
}

void HomeScene::onPause() {
    physics::pause();
}

void HomeScene::onResume() {
    physics::resume();
}

void HomeScene::onExit() {
    everyTick_.reset();
    ctx_->removeSelf();
    traffic_.clear();
    if (background_) background_->removeSelf();
    if (ctx_->host->levelLoader) ctx_->host->levelLoader->removeSelf();
    view()->removeChildren();
    physics::stop();
}

}  // namespace ruxi::car
