#include "app/car/scene_level_select/start_line.h"

#include "app/car/document/level_info.h"
#include "app/car/race/background.h"
#include "app/car/race/helper.h"
#include "app/car/vehicles/car.h"
#include "levels/documents/load_level.h"
#include "levels/documents/sheet_cache.h"
#include "lib/config/app.h"

namespace ruxi::car {

namespace {

constexpr double groundY = 1400;  // in the road's frame
// Both lie lower than in a race, which leaves the sky free.
constexpr double sceneryDrop = 220, roadDrop = 380;
constexpr double sunDrop = 170;  // from behind the level buttons

}  // namespace

void StartLine::build() {
    // Its layout stays in the group.
    const Ref<Background> scenery = new Background(*createIn<Group>(*this, 0, sceneryDrop), LevelInfo().bkg);
    road_ = new levels::LoaderManager(*createIn<Group>(*this, 0, roadDrop));
    useRoadFolder();
    const Ref<levels::VandemapLoader> piece = levels::loadLevel("levelstart");
    if (!piece) return;
    if (const Ref<DisplayObject> sun = piece->getSpriteByUniqueName("sun")) sun->y += sunDrop;
    road_->addLoader(piece);
    parkCar();
}

void StartLine::parkCar() {
    const std::optional<OpenedCar> saved = openCar({dataPath_});
    if (!saved || !road_->carPosMark) return;
    const Ref<Car> car = createIn<Car>(*road_->grounds, *carContext_, *saved, app().config.game.carScale);
    car->setPosition({road_->carPosMark->x, groundY - car->height() / 2});
    car->handleAllAnimations(true);
}

void StartLine::onRemove() {
    carContext_->removeSelf();
    road_->removeSelf();
    levels::clearSheets();
}

}  // namespace ruxi::car
