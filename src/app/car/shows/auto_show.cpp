#include "app/car/shows/auto_show.h"

#include "app/car/document/car_config.h"
#include "engine/base/random.h"
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "levels/documents/load_level.h"
#include "levels/documents/road_folder.h"
#include "levels/runtime/custom_class_parser.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

constexpr double carSpeed = 12, cloudSpeed = -0.85;
constexpr double goneBeyond = 100;

// So that the middle of the object lies on an x of the screen.
void moveTo(DisplayObject& object, double x) {
    object.x = object.parent()->contentToLocal({x, 0}).x;
}

}  // namespace

AutoShow::AutoShow(Group& parent, const std::string& levelName, AutoShowOptions options)
    : options_(options), road_(new levels::LoaderManager(parent)) {
    ctx_->host->levelLoader = road_;
    ctx_->host->ui.view = &parent;
    ctx_->host->hasPhysics = options.isPhysicsWorld;
    if (options.isPhysicsWorld) physics::start();
    try {
        load(levelName);
    } catch (...) {
        removeSelf();
        throw;
    }
}

void AutoShow::load(const std::string& levelName) {
    levels::setLevelPath(levels::roadFolder());
    const Ref<levels::LevelPiece> piece =
        levels::loadLevel(levelName, {.isPhysics = options_.isPhysicsWorld, .startAllPaths = true});
    if (!piece) throw ProgramError("there is no road " + levelName);
    road_->addLoader(piece);
    ctx_->parser().parseAndRegister(road_->allSprites());
    for (const Ref<DisplayObject>& sprite : road_->allSprites()) {
        const std::string id = levels::levelObject(sprite)->marks["ext_id"].toText();
        if (id == "center") center_ = sprite;
        if (id == "cloud") clouds_.push_back(sprite);
    }
    if (!center_) throw ProgramError("Error! Missing setting: prop,ext_id=center!!!");
}

void AutoShow::removeSelf() {
    ctx_->removeSelf();
    road_->removeSelf();
    if (options_.isPhysicsWorld) physics::stop();
}

void AutoShow::setPosition(Vec2 point) {
    const Group& parent = *road_->layer->parent();
    const Vec2 way = parent.contentToLocal(point) - parent.contentToLocal(center_->worldPlace());
    road_->layer->translate(way.x, way.y);
    showCloudLayer();
}

void AutoShow::showCloudLayer() {
    const Screen area = screen();
    if (area.RW <= area.W || clouds_.empty()) return;
    const double spacing = (area.RW - 1.5 * clouds_[0]->contentWidth()) / 3;
    for (std::size_t i = 0; i < clouds_.size(); ++i)
        moveTo(*clouds_[i], area.L + i * spacing + clouds_[i]->contentWidth() / 2);
}

void AutoShow::start() {
    if (options_.isPhysicsWorld) createCar();
    untilNextCar_ = random().whole(1, 2000);
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) {
        if (road_->layer->isRemoved()) return;
        if (options_.isPhysicsWorld) driveCars();
        cloudAutoMove();
    });
}

// It falls onto the road where nobody sees it.
Ref<SimpleCar> AutoShow::createCar() {
    const std::vector<std::string> names = courses();
    if (names.empty()) return nullptr;
    const Ref<SimpleCar> car =
        createIn<SimpleCar>(*road_->grounds, *ctx_, courseFile(random().pick(names), ""));
    road_->grounds->sendToBack(car);
    car->setPosition(
        road_->grounds->contentToLocal({screen().L - random().whole(250, 450), screen().T + 100}));
    car->start();
    return cars_.emplace_back(car);
}

void AutoShow::driveCars() {
    untilNextCar_ -= tickTime;
    if (untilNextCar_ < 0) {
        createCar();
        untilNextCar_ = random().whole(1000, 6000);
    }
    for (const Ref<SimpleCar>& car : cars_) {
        car->setSpeed(carSpeed);
        const Bounds box = car->contentBounds();
        const bool hasFallenOff = box.yMin > std::max(screen().B, center_->worldPlace().y) + screen().RH;
        if (box.xMin > screen().R + goneBeyond || hasFallenOff) car->removeSelf();
    }
    std::erase_if(cars_, [](const Ref<SimpleCar>& car) { return car->isRemoved(); });
}

void AutoShow::cloudAutoMove() {
    for (const Ref<DisplayObject>& cloud : clouds_) {
        cloud->x += cloudSpeed;
        if (cloud->contentBounds().xMax < screen().L) moveTo(*cloud, screen().R + cloud->contentWidth() / 2);
    }
}

}  // namespace ruxi::car
