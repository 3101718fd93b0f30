/*
 * Two trials that set a road scene on a pale backdrop. The first replaces its whole show whenever
 * a control is pressed, while the second keeps one scene and acts on the cars in its traffic. Both
 * destroy what they hold before the base class does its own removal.
 */
#include "devtools/trials/road_shows.h"

#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

const Colour paleSky = Colour::fromHex("D5ECF5");
constexpr double controlsHeight = 170;

}  // namespace

void RoadShowTrial::init(const std::any&) {
    backdrop().setFillColor(paleSky);
    addControl("cars", [this] { show(true); });
    addControl("clouds only", [this] { show(false); });
    show(true);
}

void RoadShowTrial::show(bool hasCars) {
    // emplace destroys the earlier show before it constructs the next, so the two never exist
    // together.
    show_.emplace(layer(), "show", hasCars ? car::AutoShowOptions{} : car::galleryBackground);
    show_->setPosition({screen().CX, screen().B - 520});
    show_->start();
}

void RoadShowTrial::onRemove() {
    show_.reset();
    TestBase::onRemove();
}

void HomeRoadTrial::init(const std::any&) {
    backdrop().setFillColor(paleSky);
    const Ref<Group> view = createIn<Group>(layer());
    game_.emplace(view);
    game_->create();
    game_->loadBg();
    game_->start();

    // The scene is asked for its state at each press, so there is no second flag to keep in step.
    addControl("pause", [this] { game_->isPaused() ? game_->resume() : game_->pause(); });
    addControl("break", [this] {
        for (const auto& traffic : game_->traffic()) traffic.car->broken(900);
    });
    addControl("repair", [this] {
        for (const auto& traffic : game_->traffic()) traffic.car->repaired();
    });
    // The road would lie under the controls.
    view->y = -controlsHeight;
    const Screen area = screen();
    // The centre lies half a height above the bottom edge, so the strip fills just the 170 units
    // by which the view was raised.
    createIn<Rect>(layer(), area.bounds().centre().x, area.B - controlsHeight / 2, area.RW, controlsHeight)
        ->setFillColor(Colour::fromHex("C98F63"));
}

void HomeRoadTrial::onRemove() {
    game_.reset();
    TestBase::onRemove();
}

}  // namespace ruxi::devtools
