/*
 * Keeps a focused object at position_, at first the centre of the screen, by moving the layers,
 * each by its own ratio. While tracking is on, each late frame steps a running zoom and then
 * either a glide or the direct follow. Glide and zoom are both a Move with a speed and waiting
 * callbacks: begin() starts or changes one, finish() ends it and calls them. Vertical locks and
 * clamps run beside this as timed transitions in transMgr_.
 */
#include "lib/game/camera.h"

#include "engine/time/frames.h"
#include "lib/system/screen.h"
#include "lib/ui/axis.h"

namespace ruxi {

namespace {

// A zoom has arrived when it is less than 0.009 from its target, and no target is below 0.05.
constexpr double arrivalScale = 0.009, smallestScale = 0.05;
constexpr double unlockSpeed = 0.01;
constexpr double slowestSpeed = 0.001;  // with 0 a move would never end
constexpr double lockTime = 500, unlockTime = 3500;
constexpr double clampTime = 300, clampOverlap = 10;
constexpr double boundaryMargin = 60;

// The way is given on the screen, but a group moves in its parent's coordinates.
void moveOnScreen(Group& group, Vec2 way) {
    const Vec2 inParent = wayInParent(group, way);
    group.translate(inParent.x, inParent.y);
}

}  // namespace

// It listens from the start, so that it moves before all that follows the screen in the late frame.
Camera::Camera(Ref<Group> view, CameraStyle style)
    : view_(std::move(view)), style_(style), position_(screen().bounds().centre()) {
    everyTick_ = lateFrame().subscribe([this](const FrameEvent&) {
        if (!isTracking_) return;
        // A callback run by update() may drop the last other reference to the camera.
        const Ref<Camera> alive = this;
        update();
    });
}

void Camera::addLayer(const std::string& name, Ref<Group> group, CameraLayerOptions options) {
    // A layer of the same name is replaced. Its old group stays on display, as only rmoveLayer()
    // takes that away.
    forgetLayer(name);
    layers_.push_back({options, name, std::move(group), options.moveRatioY});
}

Ref<Group> Camera::getLayer(const std::string& name) const {
    const auto found = std::ranges::find(layers_, name, &Layer::name);
    return found == layers_.end() ? nullptr : found->group;
}

void Camera::rmoveLayer(const std::string& name) {
    // Fetched first, because forgetLayer() erases the entry that leads to it.
    const Ref<Group> group = getLayer(name);
    forgetLayer(name);
    if (group) group->removeSelf();
}

void Camera::forgetLayer(const std::string& name) {
    // A transition from lockYTracking() writes into the layer's moveRatioY, so it must end before
    // the layer is erased.
    if (const Ref<Group> group = getLayer(name)) transMgr_.cancel(group);
    layers_.remove_if([&](const Layer& layer) { return layer.name == name; });
}

// The first focus, or the same one again, is taken without a glide and done is called at once. A
// change of focus glides, and done waits for the arrival.
void Camera::setFocus(Ref<DisplayObject> object, double speed, Callback<> done) {
    if (focus_ && focus_ != object) {
        faceTo(std::move(object), speed, std::move(done));
        return;
    }
    focus_ = std::move(object);
    guarded(done);
}

void Camera::setFocusNow(Ref<DisplayObject> object) {
    focus_ = std::move(object);
    moveLayers(followOffset());
    // A glide that this cuts short still calls its waiting callbacks.
    finish(glide_);
}

// Returns whether a glide is under way. When the focus is already in place, done has been called
// before this returns false.
bool Camera::faceTo(Ref<DisplayObject> object, double speed, Callback<> done) {
    focus_ = std::move(object);
    begin(glide_, speed, std::move(done));
    if (!hasArrived()) return true;
    finish(glide_);
    return false;
}

void Camera::scale(const std::string& mainLayerName, double target, std::optional<Vec2> anchor, double speed,
                   Callback<> done) {
    scaleParams_ = {mainLayerName, std::max(target, smallestScale), anchor};
    begin(zoom_, speed, std::move(done));
}

// Counts from originScale, not from the present scale: calling it twice with 0.2 still aims at
// originScale + 0.2.
void Camera::scaleBy(double delta, double speed, Callback<> done) {
    scale(groundLayer, originScale + delta, position_, speed, std::move(done));
}

void Camera::lockXTracking(bool isLocked) {
    // The focus may have gone far while the axis was locked, so unlocking starts a slow glide
    // instead of a jump. A glide that is running already will cover the distance.
    if (std::exchange(lockX_, isLocked) && !isLocked && !glide_) faceTo(focus_, unlockSpeed);
}

// Fades each layer's vertical ratio to 0 within 500 ms, or back to its initial value within 3500
// ms, so that following neither stops nor starts with a jerk.
void Camera::lockYTracking(bool isLocked) {
    if (std::exchange(lockY_, isLocked) == isLocked) return;
    for (Layer& layer : layers_) {
        // clampLayer() cancels the transitions of its group, which would cut such a fade short.
        if (layer.clampInfo) continue;
        transMgr_.cancel(layer.group);
        transMgr_.add(layer.group, {.time = isLocked ? lockTime : unlockTime,
                                    .transition = isLocked ? Easing::outCubic : Easing::linear,
                                    .values = {{&layer.moveRatioY, isLocked ? 0 : layer.initMoveRatioY}}});
    }
}

// With a boundaryWidth of 2000 and a width of 768 this is 2000 - 768 - 60 = 1172.
double Camera::wayToEnd(double width) const {
    return boundaryWidth - width - boundaryMargin;
}

void Camera::shiftView(double shift) {
    view_->translate(shift, 0);
    for (const Layer& layer : layers_) layer.group->translate(-shift * layer.moveRatioX, 0);
}

Vec2 Camera::screen2World(Vec2 point, const std::string& layerName) const {
    return frameOf(layerName).contentToLocal(point);
}

Vec2 Camera::world2Screen(Vec2 point, const std::string& layerName) const {
    return frameOf(layerName).localToContent(point);
}

const Group& Camera::frameOf(const std::string& layerName) const {
    const Ref<Group> group = layerName.empty() ? view_ : getLayer(layerName);
    if (!group) throw ProgramError("the camera has no layer " + layerName);
    return *group;
}

void Camera::pause() {
    // Remembered only if tracking was on, so resume() does not start a camera that stood still
    // before. A second pause() keeps the note.
    if (std::exchange(isTracking_, false)) tracksAfterPause_ = true;
    transMgr_.pauseAll();
}

void Camera::resume() {
    if (std::exchange(tracksAfterPause_, false)) track();
    transMgr_.resumeAll();
}

// Moves under way are discarded, and their waiting callbacks are not called.
void Camera::removeSelf() {
    stopTrack();
    everyTick_.reset();
    transMgr_.cancelAll();
    glide_.reset();
    zoom_.reset();
    focus_ = nullptr;
    layers_.clear();
    view_->removeSelf();
}

void Camera::update() {
    // Zooming can shift the focus on the screen, so it comes first and the follow corrects that in
    // the same frame.
    if (zoom_) stepZoom();
    glide_ ? stepGlide() : moveLayers(followOffset());
}

void Camera::stepZoom() {
    const Ref<Group> main = getLayer(scaleParams_.mainLayerName);
    // Without the main layer there is no scale to measure, and a scale of 0 would be divided by
    // below.
    if (!main || main->xScale == 0) return finish(zoom_);
    const double left = scaleParams_.scale - main->xScale;
    // Closes the share `speed` of the gap. From scale 1 to 2 at speed 0.1 the factor is 1.1; the
    // next frame starts from 1.1 and reaches 1.19.
    const double factor = 1 + left * zoom_->speed / main->xScale;
    for (const Layer& layer : layers_) scaleLayer(layer, factor);
    if (std::abs(left) < arrivalScale && !glide_) finish(zoom_);
}

void Camera::stepGlide() {
    // Judged before the step: once near enough, the whole remaining way is taken in one go.
    const bool isLast = hasArrived();
    moveLayers(followOffset() * (isLast ? 1 : glide_->speed));
    glide_->speed = std::min(glide_->speed * style_.glideGrowth, 1.0);
    // At full speed it is on the focus now, however fast that moves.
    if (isLast || (glide_->speed == 1 && hasArrived())) finish(glide_);
}

// A move that is under way takes the new speed and keeps the callbacks that wait already, so one
// arrival serves them all.
void Camera::begin(std::optional<Move>& move, double speed, Callback<> done) {
    if (!move) move = Move();
    move->speed = std::clamp(speed, slowestSpeed, 1.0);
    if (done) move->waiting.push_back(std::move(done));
}

void Camera::finish(std::optional<Move>& move) {
    // The move is emptied before the callbacks run, so that one of them can begin a new move.
    if (const std::optional<Move> ended = std::exchange(move, {}))
        for (const Callback<>& done : ended->waiting) guarded(done);
}

Vec2 Camera::followOffset() const {
    // Without a focus on display the layers stay where they are.
    if (!focus_ || focus_->isRemoved()) return {};
    const Vec2 way = position_ - focus_->localToContent({});
    return {way.x, style_.followsDown || position_.y > focus_->y ? way.y : 0};
}

// A locked axis would never get there.
bool Camera::hasArrived() const {
    const Vec2 way = followOffset();
    return (lockX_ || std::abs(way.x) < style_.arrival.x) && (lockY_ || std::abs(way.y) < style_.arrival.y);
}

void Camera::moveLayers(Vec2 way) {
    for (const Layer& layer : layers_) {
        // lockY_ is not asked here, because lockYTracking() takes the vertical ratio itself to 0.
        const Vec2 share{lockX_ || layer.lockX ? 0 : way.x * layer.moveRatioX,
                         layer.lockY ? 0 : way.y * layer.moveRatioY};
        moveOnScreen(*layer.group, share);
        if (share.y != 0) clampLayer(layer, clampOverlap);
    }
}

void Camera::scaleLayer(const Layer& layer, double factor) {
    if (layer.lockScale) return;
    Group& group = *layer.group;
    const Vec2 anchor = scaleParams_.anchor.value_or(group.localToContent({}));
    // The point of the group under the anchor is noted before scaling and brought back under it
    // afterwards. Without an anchor the group's own origin stays in place.
    const Vec2 held = group.contentToLocal(anchor);
    // A factor of 1.1 with a scaleRatio of 0.5 scales this layer by 1.05; with 0 it keeps its
    // size.
    const double share = std::lerp(1.0, factor, layer.scaleRatio);
    group.scale(share, share);
    moveOnScreen(group, anchor - group.localToContent(held));
    clampLayer(layer, 0);
}

// Brings a layer back when it no longer covers the range from yMin to yMax. For 0 to 1000 and an
// overlap of 10, a box that begins at 30 moves by 0 - 10 - 30 = -40, and one that ends at 980 by
// 1000 + 10 - 980 = 30.
void Camera::clampLayer(const Layer& layer, double overlap) {
    if (!layer.clampInfo) return;
    const auto [yMin, yMax] = *layer.clampInfo;
    const Bounds box = layer.group->contentBounds();
    if (box.yMin <= yMin && box.yMax >= yMax) return;
    const double way = box.yMin > yMin ? yMin - overlap - box.yMin : yMax + overlap - box.yMax;
    // Following can call this frame after frame, so the new transition replaces the last one
    // instead of competing with it.
    transMgr_.cancel(layer.group);
    transMgr_.add(layer.group,
                  {.time = clampTime, .y = layer.group->y + wayInParent(*layer.group, {0, way}).y});
}

}  // namespace ruxi
