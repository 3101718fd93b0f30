#include "lib/game/camera.h"

#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr double arrivalDistance = 4, arrivalScale = 0.009;
constexpr double glideGrowth = 1.05, unlockSpeed = 0.01;
constexpr double slowestSpeed = 0.001;  // with 0 a move would never end
constexpr double smallestScale = 0.05;

bool hasArrived(Vec2 offset) {
    return std::abs(offset.x) < arrivalDistance && std::abs(offset.y) < arrivalDistance;
}

}  // namespace

Camera::Camera(Ref<Group> view)
    : initScaleValue(view->xScale), view_(std::move(view)), position_(screen().bounds().centre()) {}

Ref<Group> Camera::getLayer(const std::string& name) const {
    const auto found = layers_.find(name);
    return found == layers_.end() ? nullptr : found->second;
}

void Camera::setFocus(Ref<DisplayObject> object, double speed, Callback<> done) {
    const bool isFirst = !focus_;
    focus_ = std::move(object);
    begin(glide_, speed, std::move(done));
    if (isFirst || hasArrived(offset())) finish(glide_);
}

void Camera::setFocusNow(Ref<DisplayObject> object) {
    focus_ = std::move(object);
    moveView(offset());
    finish(glide_);
}

void Camera::scaleBy(double delta, double speed, Callback<> done) {
    targetScale_ = std::max(initScaleValue + delta, smallestScale);
    begin(zoom_, speed, std::move(done));
    if (targetScale_ == view_->xScale) finish(zoom_);
}

void Camera::lockXTracking(bool isLocked) {
    setLock(lockX_, isLocked);
}

void Camera::lockYTracking(bool isLocked) {
    setLock(lockY_, isLocked);
}

void Camera::setLock(bool& lock, bool isLocked) {
    if (std::exchange(lock, isLocked) && !isLocked && !glide_) begin(glide_, unlockSpeed, {});
}

void Camera::track() {
    if (!isTracking()) everyTick_ = lateFrame().subscribe([this](const FrameEvent&) { update(); });
}

void Camera::removeSelf() {
    stopTrack();
    glide_.reset();
    zoom_.reset();
    focus_ = nullptr;
    layers_.clear();
}

void Camera::update() {
    const Ref<Camera> alive = this;
    if (zoom_) stepZoom();
    const Vec2 way = offset();
    if (!glide_) return moveView(way);

    moveView(way * glide_->speed);
    glide_->speed = std::min(glide_->speed * glideGrowth, 1.0);
    if (hasArrived(offset())) finish(glide_);
}

void Camera::stepZoom() {
    const double left = targetScale_ - view_->xScale;
    const bool isLast = std::abs(left) < arrivalScale;
    const Vec2 held = view_->contentToLocal(position_);
    view_->xScale = view_->yScale = isLast ? targetScale_ : view_->xScale + left * zoom_->speed;
    moveView(position_ - view_->localToContent(held));
    if (isLast) finish(zoom_);
}

void Camera::begin(std::optional<Move>& move, double speed, Callback<> done) {
    if (!move) move = Move();
    move->speed = std::clamp(speed, slowestSpeed, 1.0);
    move->waiting.push_back(std::move(done));
}

void Camera::finish(std::optional<Move>& move) {
    if (const std::optional<Move> ended = std::exchange(move, {}))
        for (const Callback<>& done : ended->waiting) guarded(done);
}

Vec2 Camera::offset() const {
    if (!focus_ || focus_->isRemoved()) return {};
    const Vec2 way = position_ - focus_->localToContent({});
    return {lockX_ ? 0 : way.x, lockY_ ? 0 : way.y};
}

void Camera::moveView(Vec2 way) {
    const Group* parent = view_->parent();
    if (!parent) return;
    const Vec2 inParent = parent->contentToLocal(way) - parent->contentToLocal({});
    view_->translate(inParent.x, inParent.y);
}

}  // namespace ruxi
