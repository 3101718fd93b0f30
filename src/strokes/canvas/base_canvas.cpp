/*
 * Turns finger events and calls from code into strokes and paints their dabs on a texture. A touch
 * makes a finger, which begins a stroke or joins one; each move adds a point and paints the
 * batches that the stroke's line gives; a release ends the stroke. Code can take the same path
 * through beginStroke, moveStroke and endStroke. With undo, a stroke shares its batches with the
 * texture's list, where erase finds them by pointer.
 */
#include "strokes/canvas/base_canvas.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "engine/display/helpers.h"
#include "engine/display/touches.h"
#include "strokes/brush/paint_work.h"

namespace ruxi {

namespace {

using Stamps = std::shared_ptr<const StampBatch>;

double sign(double value) {
    return (value > 0) - (value < 0);
}

}  // namespace

CanvasStroke::CanvasStroke(const BaseBrush& brush) : line(std::make_unique<BrushStroke>(brush)) {
    step.brush = brush.look();
}

BaseCanvas::BaseCanvas(CanvasOptions options)
    : brush_(std::move(options.brush)),
      takesTouches_(brush_ != nullptr),
      texture_(std::move(options.texture)) {
    // Comes after takesTouches_ is settled: a canvas given no brush can paint but hears no fingers
    // until setBrush.
    if (!brush_) brush_ = std::make_shared<BaseBrush>();
    if (!texture_) texture_ = new CanvasTexture(options.width, options.height);
}

void BaseCanvas::build() {
    view_ = createIn<Rect>(*this, 0.0, 0.0, texture_->width(), texture_->height());
    view_->fill = Picture(texture_);
    if (takesTouches_) listen();
}

void BaseCanvas::listen() {
    addTouchListener([this](TouchEvent& event) { return touch(event); }, {.owner = this});
}

void BaseCanvas::setBrush(std::shared_ptr<BaseBrush> brush) {
    brush_ = std::move(brush);
    listen();
}

// --- The surface

void BaseCanvas::paint(const Ref<DisplayObject>& object, Vec2 place) {
    const Group* frame = object->parent();
    const double xZoom = std::abs(worldXScale()), yZoom = std::abs(worldYScale());
    // Fits the object's scale to the canvas: from a group at scale 2 onto a canvas at 0.5 it is
    // drawn at 4. A canvas squeezed to nothing would mean a division by zero.
    if (frame && xZoom > 0 && yZoom > 0) {
        object->rotate(frame->worldRotation() - worldRotation());
        object->scale(std::abs(frame->worldXScale()) / xZoom, std::abs(frame->worldYScale()) / yZoom);
    }
    putAt(*object, toCanvas(place));
    texture_->draw(object);
    texture_->invalidate();
}

void BaseCanvas::paint(CanvasStroke& stroke, StampBatch stamps) {
    onDraw(stamps);
    // Counted before the batch is moved away. A halfSize of 160 makes a side of 20 and costs 300 +
    // 400 = 700.
    for (const Stamp& stamp : stamps.stamps) paintedWork_ += paint_work::dab(stamp.halfSize / 8.0);
    texture_->draw(std::move(stamps));
    texture_->invalidate();
    ++stroke.step.drawCount;
    // The batch just drawn is the last entry. erase knows it by this pointer, so nothing else may
    // be drawn in between.
    if (texture_->hasUndo())
        stroke.stamps.push_back(std::get<Stamps>(texture_->entry(texture_->count() - 1)));
    stamped.emit();
}

void BaseCanvas::erase(const std::vector<Ref<CanvasStroke>>& strokes) {
    std::unordered_set<const StampBatch*> gone;
    for (const Ref<CanvasStroke>& stroke : strokes)
        for (const Stamps& stamps : stroke->stamps) gone.insert(stamps.get());
    if (gone.empty()) return;
    const auto isGone = [&gone](const CanvasTexture::Entry& entry) {
        const Stamps* stamps = std::get_if<Stamps>(&entry);
        return stamps && gone.contains(stamps->get());
    };
    // What is undone mostly lies near the end of a long list.
    int first = texture_->count();
    // Walks back until all batches are found: with entries 97 and 99 of 100 to go, first stops at
    // 97. Batches that have left the list make it walk down to 0.
    for (std::size_t left = gone.size(); left > 0 && first > 0;) left -= isGone(texture_->entry(--first));
    texture_->removeIf(isGone, first);
    texture_->redraw();
}

void BaseCanvas::clear() {
    const Ref<Rect> wipe(new Rect(0, 0, texture_->width(), texture_->height()));
    wipe->fill.blendMode = BlendMode::erase;
    // Drawn before the list is emptied, so that the wipe does not stay there as an entry.
    texture_->draw(wipe);
    texture_->removeAll();
}

void BaseCanvas::scale(double xFactor, double yFactor) {
    // The view undoes a mirroring: at -2 its own -1 makes 2, so the picture is stretched but not
    // turned over.
    view_->scale(sign(xFactor), sign(yFactor));
    Group::scale(xFactor, yFactor);
}

// --- Strokes

Ref<CanvasStroke> BaseCanvas::beginStroke(const BaseBrush& brush, Vec2 place) {
    const Ref<CanvasStroke> stroke = newStroke(brush);
    if (stroke) startStroke(*stroke, place);
    return stroke;
}

Ref<CanvasStroke> BaseCanvas::newStroke(const BaseBrush& brush) {
    const Ref<CanvasStroke> stroke = createStroke(brush);
    return onCreate(*stroke) ? stroke : nullptr;
}

void BaseCanvas::startStroke(CanvasStroke& stroke, Vec2 place) {
    onDrawBegan(stroke);
    addPoint(stroke, place);
}

void BaseCanvas::addPoint(CanvasStroke& stroke, Vec2 place) {
    // endStroke has let go of the line that the steps below need.
    if (stroke.hasEnded) throw ProgramError("a stroke that has ended takes no more points");
    const Vec2 local = toCanvas(place);
    stroke.line->addPoint(local);
    onPoint(stroke, place, local);
}

void BaseCanvas::onPoint(CanvasStroke& stroke, Vec2 place, Vec2) {
    stroke.step.points.push_back(StrokePoint::rounded(place));
}

void BaseCanvas::drawPoints(CanvasStroke& stroke) {
    if (stroke.isFake) return;
    for (StampBatch& stamps : stroke.line->drawPoints()) paint(stroke, std::move(stamps));
}

void BaseCanvas::moveStroke(CanvasStroke& stroke, Vec2 place) {
    addPoint(stroke, place);
    drawPoints(stroke);
}

void BaseCanvas::drawMeshElement(CanvasStroke& stroke, Vec2 place) {
    paint(stroke, stampAt(stroke.line->brush(), toCanvas(place), random()));
}

void BaseCanvas::endStroke(CanvasStroke& stroke, bool leavesDot) {
    // A second call for the same stroke does nothing, so its end is told once.
    if (std::exchange(stroke.hasEnded, true)) return;
    // drawPoints skips a fake stroke, so a count of 0 does not make it bare, and it is kept once
    // begun. A real one without dabs is kept just when it leaves a dot.
    const bool isBare = stroke.hasBegun() && stroke.step.drawCount == 0 && !stroke.isFake;
    if (isBare && leavesDot) paint(stroke, stampAt(stroke.line->brush(), stroke.line->lastPoint(), random()));
    const bool isKept = stroke.hasBegun() && (!isBare || leavesDot);
    stroke.line.reset();
    onDrawRelease(stroke, isKept);
    if (isKept) strokeEnded.emit(stroke);
}

// --- Fingers

bool BaseCanvas::touch(TouchEvent& event) {
    const Vec2 place{event.x, event.y};
    // Shared, so that the finger outlives its place in the list, which releaseFinger takes away
    // before the event is done.
    std::shared_ptr<Finger> finger = this->finger(event.id);
    if (!finger) {
        const bool mayBegin =
            event.phase == TouchPhase::began || (event.phase == TouchPhase::moved && rules_.adoptsMoves);
        if (!mayBegin || !isDrawable_ || !touches().canFocus(event.id, *this)) return false;
        touches().setFocus(*this, event.id, FocusStrength::yielding);
        finger = addFinger(event.id, place);
        finger->isAdopted = event.phase == TouchPhase::moved;
        pressFinger(*finger, *brush_);
        touched.emit(event);
        if (finger->stroke && finger->stroke->hasBegun()) drawBegan.emit();
        return true;
    }
    // Taken now, since moveFinger overwrites the last place.
    const Vec2 way = place - finger->place;
    switch (event.phase) {
        case TouchPhase::began:
            return true;
        case TouchPhase::moved:
            moveFinger(*finger, place);
            touched.emit(event);
            drawMoved.emit(way.x, way.y);
            return true;
        case TouchPhase::ended:
            releaseFinger(event.id, place, rules_.leavesDot);
            break;
        // Its place may be made up.
        case TouchPhase::cancelled:
            releaseFinger(event.id, finger->place, rules_.leavesDotOnCancel);
            break;
    }
    touched.emit(event);
    drawReleased.emit();
    return true;
}

std::shared_ptr<BaseCanvas::Finger> BaseCanvas::finger(const TouchId& id) const {
    const auto found = std::ranges::find_if(fingers_, [&](const auto& finger) { return finger->id == id; });
    return found == fingers_.end() ? nullptr : *found;
}

std::shared_ptr<BaseCanvas::Finger> BaseCanvas::addFinger(const TouchId& id, Vec2 place) {
    return fingers_.emplace_back(std::make_shared<Finger>(Finger{id, place}));
}

bool BaseCanvas::hasLocalFinger() const {
    return std::ranges::any_of(fingers_, [](const auto& finger) { return !finger->id.isMadeUp(); });
}

std::vector<TouchId> BaseCanvas::fingerIds() const {
    std::vector<TouchId> ids;
    for (const auto& finger : fingers_) ids.push_back(finger->id);
    return ids;
}

void BaseCanvas::pressFinger(Finger& finger, const BaseBrush& brush) {
    // The new finger is already in the list, so more than one means that another came first, and
    // its stroke is shared.
    if (rules_.joinsFingers && fingers_.size() > 1) {
        finger.stroke = fingers_.front()->stroke;
        addPoint(*finger.stroke, finger.place);
    } else {
        finger.stroke = beginStroke(brush, finger.place);
    }
}

void BaseCanvas::moveFinger(Finger& finger, Vec2 place) {
    finger.place = place;
    if (const Ref<CanvasStroke> stroke = finger.stroke) moveStroke(*stroke, place);
}

void BaseCanvas::releaseFinger(const TouchId& id, Vec2 place, bool leavesDot) {
    const std::shared_ptr<Finger> finger = this->finger(id);
    if (!finger) return;
    // Held here because the finger leaves the list before its stroke ends. A finger without a
    // stroke leaves alone: two missing strokes do not count as a shared one.
    const Ref<CanvasStroke> stroke = finger->stroke;
    // Whoever joined this stroke draws no more either.
    std::erase_if(fingers_,
                  [&](const auto& other) { return other == finger || (stroke && other->stroke == stroke); });
    if (!stroke) return;
    // A tap gets its dot where the finger lifted. That raises drawCount, so endStroke paints no
    // second one.
    if (leavesDot && stroke->hasBegun() && stroke->step.drawCount == 0) drawMeshElement(*stroke, place);
    endStroke(*stroke, leavesDot);
}

void BaseCanvas::endAllFingers() {
    // The ids are a copy, since a release changes the list and may drop several fingers that share
    // a stroke. For those already gone releaseFinger returns at once, yet drawReleased is still
    // sent. The empty place is not used, as no dot is left.
    for (const TouchId& id : fingerIds()) {
        touches().unsetFocus(id);
        releaseFinger(id, {}, false);
        drawReleased.emit();
    }
}

}  // namespace ruxi
