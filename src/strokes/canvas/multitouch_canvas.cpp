/*
 * Gives each finger a stroke of its own and writes it to a packer while it is being drawn. Fingers
 * of this screen and those that come in through touchRemote() share pressFinger() and
 * moveFinger(), where a drawing region may cut a stroke in two. The hooks from onCreate() to
 * onDrawRelease() follow a stroke's life and write its brush, points and end under a finger id
 * that is taken first and freed last. Undo takes strokes out of the lists inherited from
 * RecordCanvas, erases their dabs and tells the stream.
 */
#include "strokes/canvas/multitouch_canvas.h"

#include <algorithm>

#include "lib/system/screen.h"
#include "strokes/records/remote_touch.h"
#include "strokes/records/stream_painter.h"

namespace ruxi {

namespace {

// So many times a canvas lets the strokes of other devices leave it and come back, which makes each of them
// two: hours of scribbling across its edge, or a device that fills the memory.
constexpr int mostRemotePieces = 10'000;

// Streams and bounds hold places as they lie with the canvas at the centre of
// the content.
Vec2 centred(Vec2 local) {
    return {screen().CX + local.x, screen().CY + local.y};
}

}  // namespace

MultitouchCanvas::MultitouchCanvas(MultitouchCanvasOptions options)
    : RecordCanvas({options.width, options.height, std::move(options.brush)}),
      layerIndex_(options.layerIndex) {
    rules_ = {.joinsFingers = false, .adoptsMoves = false, .leavesDotOnCancel = false};
    setPacker(std::move(options.packer));
    touched.add([this](const TouchEvent& event) { signals_->onTouch.emit(event, layerIndex_); });
}

void MultitouchCanvas::setPacker(Ref<DrawDataPacker> packer) {
    // packer_ is never null: without a packer a null one takes its place, so the hooks can call it
    // unchecked.
    packer_ = packer ? std::move(packer) : packNull();
}

// --- Strokes

bool MultitouchCanvas::onCreate(CanvasStroke& stroke) {
    stroke.layer = layerIndex_;
    // The stroke holds on to its packer, so that setPacker() in the middle of a stroke neither
    // splits it between two streams nor frees its id in the wrong one.
    stroke.packer = packer_;
    stroke.fingerId = packer_->takeFingerId();
    // An id of 0 means that none was free, and the stroke is refused.
    return stroke.fingerId != 0;
}

void MultitouchCanvas::onDrawBegan(CanvasStroke& stroke) {
    stroke.packer->packBrush(stroke.step.brush, stroke.layer, stroke.fingerId);
}

void MultitouchCanvas::onPoint(CanvasStroke& stroke, Vec2 place, Vec2 local) {
    RecordCanvas::onPoint(stroke, place, local);
    const Vec2 point = centred(local);
    stroke.packer->packPointWithId(point, stroke.fingerId);
    // The box grows around the bare points, without the width of the brush: (100, 200) and then
    // (150, 180) give x from 100 to 150 and y from 180 to 200.
    stroke.bounds = stroke.bounds ? stroke.bounds->united(point) : Bounds{point.x, point.y, point.x, point.y};
}

void MultitouchCanvas::onDraw(const StampBatch& batch) {
    if (signals_->onDraw.isEmpty()) return;
    for (std::size_t i = 0; i < batch.stamps.size(); ++i) signals_->onDraw.emit();
}

void MultitouchCanvas::onDrawRelease(CanvasStroke& stroke, bool isKept) {
    RecordCanvas::onDrawRelease(stroke, isKept);
    // A finger that stayed outside the drawing region has a stroke without points. Nothing was
    // packed for it, so no end is written, but its id is still given back below.
    if (stroke.hasBegun()) {
        stroke.packer->packFingerEnd(stroke.fingerId);
        // A replay would leave a dot where there is none.
        if (!isKept) stroke.packer->packUndo(stroke.layer, true);
    }
    stroke.packer->freeFingerId(stroke.fingerId);
    stroke.packer = nullptr;
    if (isKept) signals_->onDrawRelease.emit(stroke);
}

std::shared_ptr<StrokeRecord> MultitouchCanvas::record() {
    std::shared_ptr<StrokeRecord> record = RecordCanvas::record();
    if (record) packer_->packStepEnd();
    return record;
}

Undone MultitouchCanvas::undo() {
    return undoLayer(std::nullopt);
}

// Looks through the pending strokes first, then through the records from the newest to the oldest.
// A stroke is taken out of the record itself, so whoever holds that record sees it shrink; a
// record that becomes empty is dropped.
Undone MultitouchCanvas::undoLayer(std::optional<int> layer, bool noDraw) {
    if (!texture()->hasUndo()) return Undone::nothing;
    // Takes the last stroke that is meant out of a list.
    const auto takeLast = [layer](std::vector<Ref<CanvasStroke>>& strokes) -> Ref<CanvasStroke> {
        for (auto stroke = strokes.rbegin(); stroke != strokes.rend(); ++stroke) {
            if (layer && (*stroke)->layer != *layer) continue;
            const Ref<CanvasStroke> taken = *stroke;
            // A reverse iterator's base() is one element further on, hence the step before it: for
            // the last of three strokes this gives index 2, not the end.
            strokes.erase(std::next(stroke).base());
            return taken;
        }
        return nullptr;
    };
    const auto finish = [this, noDraw](const Ref<CanvasStroke>& stroke, bool wasPending) {
        if (noDraw) return;
        erase({stroke});
        packer_->packUndo(stroke->layer, wasPending);
    };
    if (const Ref<CanvasStroke> stroke = takeLast(steps_)) {
        finish(stroke, true);
        return steps_.empty() ? Undone::lastPending : Undone::stroke;
    }
    for (auto record = records_.rbegin(); record != records_.rend(); ++record) {
        const Ref<CanvasStroke> stroke = takeLast(**record);
        if (!stroke) continue;
        const bool wasLast = (*record)->empty();
        // This makes the loop's iterators invalid, which is why the function returns without going
        // on.
        if (wasLast) records_.erase(std::next(record).base());
        finish(stroke, false);
        return wasLast ? Undone::record : Undone::stroke;
    }
    return Undone::nothing;
}

// --- Fingers and the drawing region

void MultitouchCanvas::addDrawingRegion(double x, double y, double width, double height) {
    const Vec2 centre = toCanvas({x, y});
    // The size is converted as the difference of two places, so that the canvas's position cancels
    // out and its scale remains: on a canvas scaled by 2, a width of 200 becomes 100 units, and
    // half of it 50.
    const Vec2 half =
        (toCanvas(localToContent({}) + Vec2{width, height}) - toCanvas(localToContent({}))) * 0.5;
    setDrawingRegion(SimplePolygon::make({{centre.x - half.x, centre.y - half.y},
                                          {centre.x + half.x, centre.y - half.y},
                                          {centre.x + half.x, centre.y + half.y},
                                          {centre.x - half.x, centre.y + half.y}}));
}

void MultitouchCanvas::pressFinger(Finger& finger, const BaseBrush& brush) {
    // The stroke is made even when the finger is outside, so that it has its id and its copy of
    // the brush ready for enterRegion().
    finger.stroke = newStroke(brush);
    finger.isInside = !region_ || region_->contains(toCanvas(finger.place));
    if (finger.stroke && finger.isInside) startStroke(*finger.stroke, finger.place);
}

void MultitouchCanvas::moveFinger(Finger& finger, Vec2 place) {
    const bool isInside = !region_ || region_->contains(toCanvas(place));
    // The two ends of a movement decide. One that begins and ends inside is not cut, even if it
    // passes outside in between.
    if (finger.stroke && isInside != finger.isInside) {
        // The stroke is cut where the finger crossed the edge.
        const auto meetings =
            region_ ? region_->meetings(toCanvas(finger.place), toCanvas(place)) : std::vector<Meeting>();
        const auto nearest = std::ranges::min_element(meetings, {}, &Meeting::share);
        // The share is how far along the movement the edge lies: 0.25 on the way from x = 0 to x =
        // 40 puts it at 10. Without a meeting, for example after the region was changed under a
        // resting finger, the end that is inside stands in for it: the new place on entering, the
        // old one on leaving.
        const double share = nearest == meetings.end() ? (isInside ? 1 : 0) : nearest->share;
        const Vec2 edge = finger.place + (place - finger.place) * share;
        isInside ? enterRegion(finger, edge) : leaveRegion(finger, edge);
    }
    finger.isInside = isInside;
    if (isInside) return RecordCanvas::moveFinger(finger, place);
    finger.place = place;
}

// The point at the edge counts twice, so that the line reaches it.
void MultitouchCanvas::enterRegion(Finger& finger, Vec2 edge) {
    startStroke(*finger.stroke, edge);
    addPoint(*finger.stroke, edge);
}

void MultitouchCanvas::leaveRegion(Finger& finger, Vec2 edge) {
    // Held here because finger.stroke is replaced before the old stroke has ended.
    const Ref<CanvasStroke> stroke = finger.stroke;
    addPoint(*stroke, edge);
    moveStroke(*stroke, edge);
    // For when it comes back.
    const bool mayComeBack = !finger.id.isMadeUp() || ++remotePieces_ < mostRemotePieces;
    // This has to come before endStroke(), since a stroke keeps its line, and with it the brush to
    // copy, just until it has ended. The new stroke has no points until the finger comes back.
    finger.stroke = mayComeBack ? newStroke(stroke->line->brush()) : nullptr;
    endStroke(*stroke);
}

// --- Other devices and streams

bool MultitouchCanvas::touchRemote(const TouchEvent& event, const BaseBrush& brush) {
    const Vec2 place{event.x, event.y};
    if (event.phase == TouchPhase::began) {
        // If an id comes down again without having been lifted, its old stroke is ended where it
        // was last seen, so that one id never stands for two fingers.
        if (const auto lost = finger(event.id)) releaseFinger(event.id, lost->place, true);
        pressFinger(*addFinger(event.id, place), brush);
        return true;
    }
    const std::shared_ptr<Finger> known = finger(event.id);
    if (!known) return false;
    // Any phase but a movement lifts the finger, and a cancelled touch leaves no dot.
    if (event.phase == TouchPhase::moved)
        moveFinger(*known, place);
    else
        releaseFinger(event.id, place, event.phase == TouchPhase::ended);
    return true;
}

bool MultitouchCanvas::drawRemoteData(std::string_view text) {
    const std::optional<RemoteTouch> touch = readRemoteTouch(text);
    if (!touch) return false;
    const Vec2 place = view()->localToContent(touch->place);
    TouchEvent event{.phase = touch->phase, .id = touch->id, .x = place.x, .y = place.y, .isFake = true};
    return touchRemote(event, brush());
}

void MultitouchCanvas::endRemoteFingers() {
    // The ids are a list of their own, so fingers can be released while it is walked through.
    for (const TouchId& id : fingerIds())
        if (id.isMadeUp()) releaseFinger(id, finger(id)->place, true);
}

std::vector<Vec2> MultitouchCanvas::strokeUnder(const TouchId& id) const {
    std::vector<Vec2> places;
    const std::shared_ptr<Finger> known = finger(id);
    if (known && known->stroke)
        for (const StrokePoint& point : known->stroke->step.points) places.push_back(point.place());
    return places;
}

void MultitouchCanvas::drawRecordDataLocally(DrawDataReader& reader, bool isFake) {
    StreamPainter({this}, isFake).paintAll(reader);
}

// --- Views

std::optional<Bounds> MultitouchCanvas::getRecordBound() const {
    std::optional<Bounds> all;
    const auto add = [&all](const StrokeRecord& strokes) {
        for (const Ref<CanvasStroke>& stroke : strokes)
            if (stroke->bounds) all = all ? all->united(*stroke->bounds) : *stroke->bounds;
    };
    for (const auto& record : records_) add(*record);
    // Strokes that are not in a record yet count too.
    add(steps_);
    return all;
}

std::optional<Bounds> MultitouchCanvas::getRecordBoundWithTransform(const DisplayObject* object) const {
    const std::optional<Bounds> bound = getRecordBound();
    if (!bound) return std::nullopt;
    const DisplayObject& shown = object ? *object : *this;
    const auto place = [&](double x, double y) {
        // Places are taken relative to the content's centre before the object's own are applied: a
        // point 200 to the right of it, shown by an object at x = 300 with a scale of 0.5, lands
        // at 300 + 200 * 0.5 = 400.
        return Vec2{shown.x + (x - screen().CX) * shown.xScale, shown.y + (y - screen().CY) * shown.xScale};
    };
    const Vec2 first = place(bound->xMin, bound->yMin), last = place(bound->xMax, bound->yMax);
    return Bounds{first.x, first.y, last.x, last.y};
}

Ref<Container> createContainerAround(Group& parent, const Bounds& box) {
    constexpr double border = 64;
    return createIn<Container>(parent, box.centre().x, box.centre().y, box.width() + border,
                               box.height() + border);
}

Ref<Container> MultitouchCanvas::createViewContainer() {
    const std::optional<Bounds> bound = getRecordBoundWithTransform();
    return bound && parent() ? createContainerAround(*parent(), *bound) : nullptr;
}

Ref<Rect> MultitouchCanvas::createTextureView() {
    const Ref<Rect> image = createIn<Rect>(*this, 0.0, 0.0, texture()->width(), texture()->height());
    image->fill = Picture(texture());
    return image;
}

}  // namespace ruxi
