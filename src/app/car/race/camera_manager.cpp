#include "app/car/race/camera_manager.h"

#include "lib/config/app.h"

namespace ruxi::car {

namespace {

constexpr Vec2 focusShift{-310, 450};
constexpr double smokeDrift = -0.3;  // against the road, so that it trails behind the car
// Beyond this height from the start each unit zooms out a little.
constexpr double heightLimit = 320, scalePerUnit = 0.0006, scaleMin = 0.8, zoomSpeed = 0.03;

}  // namespace

CameraManager::CameraManager(levels::HostServices& host, Car& car)
    : Camera(host.ui.playGroup, CameraStyle::driving()), body_(car.getChassis()) {
    const levels::LoaderManager& road = *host.levelLoader;
    addLayer("frontCover", road.frontCover, {.scaleRatio = 0, .lockScale = true});
    addLayer("front", road.front);
    addLayer(groundLayer, road.grounds);
    addLayer("behind", road.behind);
    host.bgLoader->addToCamera(*this);

    road.grounds->insert(0, car.particleParent());
    road.grounds->insert(0, &car);
    addLayer("particle", car.particleParent(), {.moveRatioX = smokeDrift, .moveRatioY = smokeDrift});
    car.setPosition({road.carPosMark->x, road.carPosMark->y - car.height() / 2});
    startY_ = body_->y;

    setFocus(body_);
    setPosition(position() + focusShift);
}

void CameraManager::start() {
    const double sceneScale = app().config.game.sceneScale;
    getView()->scale(sceneScale, sceneScale);
    const Vec2 way = followOffset();
    getView()->translate(way.x, way.y);
}

void CameraManager::update() {
    Camera::update();
    if (controllableScale_) return;
    if (const std::optional<double> target = scaleForHeight()) zoomTo(*target, zoomSpeed);
}

void CameraManager::scaleBy(double delta, double speed, Callback<> done) {
    controllableScale_ = true;
    zoomTo(delta == 0 ? scaleForHeight().value_or(originScale) : originScale + delta, speed, std::move(done));
}

std::optional<double> CameraManager::scaleForHeight() const {
    const double excess = std::abs(body_->y - startY_) - heightLimit;
    if (excess <= 0) return {};
    return std::clamp(originScale - excess * scalePerUnit, scaleMin, 1.0);
}

void CameraManager::zoomTo(double target, double speed, Callback<> done) {
    scale(groundLayer, target, body_->localToContent({}), speed, std::move(done));
}

void CameraManager::lockYTracking(bool isLocked) {
    isLockedByLevel_ = isLocked;
    Camera::lockYTracking(isLockedByLevel_ || isJumping_);
}

void CameraManager::setJumping(bool isJumping) {
    isJumping_ = isJumping;
    lockYTracking(isLockedByLevel_);
}

}  // namespace ruxi::car
