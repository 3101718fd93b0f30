/*
 * Shows the card for a finished run, with a small physics scene in which a car drives through
 * strips that repeat. build first lays out the card and its buttons, then makes the floors solid,
 * puts the strips in a window, adds the car and ties a camera to it. The card then drops in, and
 * its arrival sets off the ribbons and their sound. onRemove stops the timers and the physics, and
 * takes down the car's context and the camera.
 */
#include "app/car/popups/game_finish.h"

#include "app/car/race/helper.h"
#include "engine/display/container.h"
#include "engine/physics/world.h"
#include "lib/media/sound_list.h"
#include "lib/motion/floating.h"
#include "lib/system/screen.h"
#include "lib/ui/component/endless_moving.h"

namespace ruxi::car {

namespace {

constexpr const char* finishLayout = "play_finish";
constexpr double cruiseSpeed = 120;
constexpr double wrapMargin = 60;
constexpr int ribbonCount = 200;

}  // namespace

// Makes the layout just to collect its textures and removes it again; the returned references keep
// them loaded.
std::vector<Ref<Texture>> GameFinish::pictures() {
    const Ref<LayoutNode> layout = create<LayoutNode>(finishLayout);
    std::vector<Ref<Texture>> pictures = texturesIn(*layout);
    layout->removeSelf();
    return pictures;
}

void GameFinish::build() {
    name = finishLayout;
    LayoutNode& layout = addLayout("paper", "refresh", "right");
    addButton("draw", [this] { leave(choices_.onEdit); });

    physics::start();
    // The picture of the car marks a place. Its record can still be read for addCar after the
    // picture is gone.
    layout.require("floors/car")->removeSelf();
    for (const char* key : {"floors/floor", "floors/floor2"}) {
        const Ref<DisplayObject> floor = layout.require(key);
        // The floors serve as bodies for the car to roll on, and are not drawn.
        floor->alpha = 0;
        physics::addBody(*floor, {.type = physics::BodyType::fixed, .fixtures = {{.friction = 1}}});
    }
    // The car is no piece of the strip of floors, but its lane moves with them: their bodies share a frame.
    const Ref<Group> scenery = addWindow(layout), lane = createIn<Group>(*scenery);
    addCar(*lane, layout.info("floors/car"));
    // Comes after addCar, because the camera needs the chassis to focus on.
    follow(layout, scenery, lane);

    const Screen area = screen();
    // Starts with its middle half a screen height above the top edge, so that a card no higher
    // than the screen begins out of sight.
    popupMotion_->moveIn({area.CX, area.T - area.RH / 2}, [this] { celebrate(); },
                         {1000, Easing::outElastic});
}

// Returns a group in the layout's frame that is cut to the picture "bkg", and holds the two strips.
Ref<Group> GameFinish::addWindow(LayoutNode& layout) {
    const LayoutRecord& bkg = layout.info("bkg");
    const Ref<Container> window = create<Container>(bkg.x, bkg.y, bkg.width + 2, bkg.height);
    // The window takes the place of "cloud2" in the drawing order, so it must go in before that
    // strip is moved out of the layout.
    layout.insert(layout.indexOf(layout.require("cloud2").get()), window);
    // Undoes the window's own offset: with "bkg" at x 300, a strip at x 300 still shows at 300.
    const Ref<Group> scenery = createIn<Group>(*window, -bkg.x, -bkg.y);
    const Bounds seen = window->contentBounds();
    for (const char* key : {"cloud2", "floors"}) {
        const Ref<DisplayObject> strip = layout.require(key);
        scenery->insert(strip);
        // The limits lie 60 beyond each edge of the window, so a piece that wraps does so out of
        // view.
        component::add<component::EndlessMoving>(
            *strip, {.limit = Span{seen.xMin - wrapMargin, seen.xMax + wrapMargin}});
    }
    return scenery;
}

void GameFinish::addCar(Group& parent, const LayoutRecord& place) {
    const CarDocument& document = openedCar_.document;
    // A car divides the scale it is given by its document's, and makes itself smaller if it is longer than an
    // upright page.
    const Vec2 page{std::min(document.size.x, screen().W), document.size.y};
    // For a place of 400 by 200, a page of 800 by 500 and a document scale of 0.5, the fit is
    // min(0.5, 0.4) = 0.4 and the car is given 0.2. Its division by 0.5 brings back 0.4.
    const double scale = std::min(place.width / page.x, place.height / page.y) * document.scale;
    car_ = createIn<Car>(parent, *carContext_, openedCar_, scale);
    car_->setPosition({place.x, place.y});
    car_->start();
    car_->setCanJump(false);
    // The speed is set again and again to keep the car going. The callback holds a bare pointer,
    // so onRemove has to cancel it.
    ctx_.timerMgr.setInterval(10, [this] { car_->setSpeed(cruiseSpeed); });
}

void GameFinish::follow(const LayoutNode& layout, const Ref<Group>& scenery, const Ref<Group>& lane) {
    camera_ = new Camera(scenery);
    camera_->addLayer("base", layout.require<Group>("cloud2"), {.lockY = true});
    camera_->addLayer("floor", layout.require<Group>("floors"), {.lockY = true});
    // The lane gets the same settings as the floors; if the two moved differently, the car would
    // part from the ground under it.
    camera_->addLayer("lane", lane, {.lockY = true});
    camera_->setFocus(car_->getChassis());
    camera_->track();
}

void GameFinish::celebrate() {
    createIn<Floating>(*this, "assets/images/scene/game/win/ribbon", ribbonCount)->start();
    SoundLoader.play("car_win_ribbon");
}

void GameFinish::onRemove() {
    ctx_.timerMgr.cancelAll();
    physics::pause();
    carContext_->removeSelf();
    // There is no camera until follow has run.
    if (camera_) camera_->removeSelf();
}

}  // namespace ruxi::car
