/*
 * Loads level documents into a physics world and lets them be scrolled, paused and hit by a ball.
 * build must run before the other methods, as it makes road_ and measures the extent that limits
 * scrolling. onRemove takes the loader away first, then the sheets, and stops the world last.
 */
#include "devtools/trials/road_view.h"

#include "engine/physics/world.h"
#include "levels/documents/sheet_cache.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

constexpr double roadHeight = 1400, roadOnScreen = 0.68;  // the share of the screen above the road
constexpr double ballSpin = 720, ballDensity = 8;

const levels::VandemapSettings folders{.imagesSubfolder = "assets/levels/road/sprites"};

}  // namespace

void RoadView::build() {
    physics::start();
    road_ = new levels::LoaderManager(*this);
    // The list must hold at least one name, because front is taken whenever there are not several.
    if (levelNames_.size() > 1)
        levels::placePieces(*road_, levelNames_, folders);
    else
        fullBuild_ = levels::loadLevel(levelNames_.front(), {.settings = folders, .isFullBuild = true});
    if (fullBuild_) road_->addLoader(fullBuild_);
    // Measured once, so a ball dropped later does not widen the range of scrolling.
    extent_ = localBounds().value_or(Bounds{});
    scrollBy({0, screen().T + screen().RH * roadOnScreen - roadHeight});
}

void RoadView::onRemove() {
    road_->removeSelf();
    levels::clearSheets();
    physics::stop();
}

void RoadView::scrollBy(Vec2 way) {
    // With a screen from 0 to 1000 and levels from 0 to 3000, x stays between -2000 and 0. Levels
    // narrower than the screen are held at its left edge.
    x = std::min(std::max(x + way.x, screen().R - extent_.xMax), screen().L - extent_.xMin);
    y = std::max(std::min(y + way.y, screen().B - roadHeight), screen().B - extent_.yMax);
    if (!fullBuild_) return;
    for (const Ref<levels::LHParallaxNode>& parallax : fullBuild_->allParallaxes())
        parallax->setPosition({-x, 0});
}

void RoadView::dropBall() {
    const Ref<levels::LHSprite> ball =
        levels::createSpriteFromSHDocument(*road_->grounds, {"ball", "road", "road.pshs"}, folders);
    if (!ball || !ball->physicProperties) return;
    const Vec2 middle = contentToLocal(screen().bounds().centre());
    ball->translate(middle.x, middle.y);
    ball->name = "dropped";
    // A copy is changed, and the body is made from it.
    levels::PhysicProperties properties = *ball->physicProperties;
    properties.body.angularVelocity = ballSpin;
    for (physics::Fixture& fixture : properties.body.fixtures) fixture.density = ballDensity;
    ball->createPhysicObjectForSprite(properties);
}

void RoadView::togglePause() {
    isPaused_ = !isPaused_;
    road_->setPaused(isPaused_);
    isPaused_ ? physics::pause() : physics::resume();
}

}  // namespace ruxi::devtools
