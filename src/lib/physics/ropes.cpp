/*
 * Lays chains of segments between display objects, either as jointed bodies or as a drawing that
 * follows the objects. Both ropes check their points with checkedCourse(), take the length of a
 * whole segment from wholeLengthFor() and let segmentCount() cut each stretch between neighbouring
 * points. PhysicsRope does so once, with equal pieces in a stretch, and then leaves the motion to
 * its joints. FakeRope does so in each draw, adds or removes segments as a stretch changes, and
 * shortens only the last piece of a stretch.
 */
#include "lib/physics/ropes.h"

#include "engine/base/error.h"
#include "engine/display/image.h"
#include "engine/physics/body.h"
#include "engine/time/frames.h"
#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr double overlap = 8;  // hides the seam between two segments

Vec2 placeOf(const Ref<DisplayObject>& object) {
    return {object->x, object->y};
}

// `share` says how far along the way the middle of the segment lies: from (0, 0) to (100, 0), a
// share of 0.25 puts it at (25, 0).
void lay(DisplayObject& segment, Vec2 from, Vec2 to, double share) {
    const Vec2 way = to - from, middle = from + way * share;
    segment.x = middle.x;
    segment.y = middle.y;
    segment.rotation = degrees(std::atan2(way.y, way.x));
}

// The start, then the points.
RopePoints checkedCourse(const Ref<DisplayObject>& start, RopePoints points, const RopeTexture& texture) {
    if (!start->parent()) throw ProgramError("the start of a rope is in no group");
    // At most 499 points pass, which makes a course of 500 with the start, so the divisor in
    // wholeLengthFor() is at least 1.
    if (points.empty() || std::ssize(points) >= maxRopeSegments)
        throw ProgramError("a rope cannot have " + std::to_string(points.size()) + " ends");
    // Asked this way round so that a size that is not a number is refused too.
    if (!(texture.size.x > 0 && texture.size.y > 0)) throw ProgramError("the texture of a rope has no size");
    points.insert(points.begin(), start);
    return points;
}

// The texture's length, or more where that would take too many segments. Each stretch may add a short one.
double wholeLengthFor(const RopePoints& course, const RopeTexture& texture) {
    double total = 0;
    for (std::size_t i = 1; i < course.size(); ++i)
        total += distance(placeOf(course[i - 1]), placeOf(course[i]));
    // With a texture 10 long and two stretches of 3000, whole segments would number 600. So the
    // length becomes 6000 / 498, about 12.05, and each stretch takes 249.
    return std::max(texture.size.x, total / (maxRopeSegments - (std::ssize(course) - 1)));
}

int segmentCount(double stretchLength, double wholeLength) {
    // Two objects in the same place give 0 segments. A count that is infinite or not a number also
    // becomes 0, since casting it to int would be undefined.
    const double count = std::ceil(stretchLength / wholeLength);
    return std::isfinite(count) ? static_cast<int>(count) : 0;
}

void addBox(DisplayObject& segment, Vec2 size, const RopeOptions& options) {
    physics::addBody(segment,
                     {.fixtures = {{.shape = physics::BoxShape{size.x / 2, size.y / 2},
                                    .density = options.density,
                                    .friction = options.friction,
                                    .bounce = options.bounce,
                                    .filter = {.group = static_cast<std::int16_t>(options.groupIndex)}}}});
}

}  // namespace

RopeTexture RopeTexture::ofPicture(const std::string& path) {
    const std::optional<PictureSize> size = recordedSize(path);
    if (!size) throw ProgramError("no picture " + path + " for a rope");
    // The path is captured by value, as segments are made from it after this call has returned.
    return {{size->width, size->height}, [path](Group& parent) { return createIn<Image>(parent, path); }};
}

// --- With bodies

PhysicsRope::PhysicsRope(const Ref<DisplayObject>& start, const RopePoints& points,
                         const RopeTexture& texture, const RopeOptions& options) {
    const RopePoints course = checkedCourse(start, points, texture);
    for (const Ref<DisplayObject>& end : {start, points.back()})
        if (!physics::bodyOf(*end))
            throw ProgramError("a rope is tied to " + end->name + ", which has no body");
    Group& parent = *start->parent();
    const int index = parent.indexOf(start.get());
    const double wholeLength = wholeLengthFor(course, texture);

    double total = 0;
    for (std::size_t stretch = 1; stretch < course.size(); ++stretch) {
        const Vec2 from = placeOf(course[stretch - 1]), to = placeOf(course[stretch]);
        // A stretch of 250 at a whole length of 100 gets 3 pieces of about 83.3, with their
        // middles at 1/6, 1/2 and 5/6 of the way.
        const int count = segmentCount(distance(from, to), wholeLength);
        for (int i = 0; i < count; ++i) {
            const double length = distance(from, to) / count, share = length / texture.size.x;
            const Ref<DisplayObject> segment = texture.newSegment(parent);
            parent.insert(index, segment);
            lay(*segment, from, to, (i + 0.5) / count);
            // The default box is never smaller than a whole segment: a piece with a share of 0.4
            // still gets one of the texture's full size.
            if (texture.addBody)
                texture.addBody(*segment, share);
            else
                addBox(*segment, texture.size * std::max(share, 1.0), options);
            segment->xScale = segment->yScale = 1;
            // The overlap belongs to the picture only. The listed length leaves it out, because
            // the joints are placed by that length.
            segment->setSize(length + overlap, texture.size.y * share);
            segments_.push_back({segment, length, total});
            total += length;
        }
    }
    // The total is known only now. For three segments of 100, the first has 0 to the start and 300
    // to the end, the last 200 and 100.
    for (Segment& segment : segments_) segment.lengthToEnd = total - segment.lengthToStart;
    createBridgeJoints(start, points.back());
}

// Pivots alone would stretch under a load, so each segment is also tied to both ends of the rope.
void PhysicsRope::createBridgeJoints(const Ref<DisplayObject>& first, const Ref<DisplayObject>& last) {
    const auto tie = [this](physics::Joined end, physics::Joined segment, Vec2 offset, double maxLength) {
        ropeJoints_.push_back(physics::ropeJoint(end, segment, {}, offset));
        ropeJoints_.back()->maxLength = maxLength;
    };
    Ref<DisplayObject> previous = first;
    // Without segments nothing is tied, and segments_.back() is not asked of an empty list.
    for (const auto& [object, length, lengthToStart, lengthToEnd] : segments_) {
        const Vec2 nearEnd{-length / 2, 0}, farEnd{length / 2, 0};
        tie(first, object, nearEnd, lengthToStart);
        tie(last, object, farEnd, lengthToEnd);
        // The transform takes the segment's near end from its own frame into that of the group.
        // Each segment hangs on the one before it, the first on the start object; the last also
        // gets a pivot to the rope's end.
        pivotJoints_.push_back(physics::pivotJoint(previous, object, object->transform().apply(nearEnd)));
        pivotJoints_.back()->isLimitEnabled = true;
        if (object == segments_.back().object)
            pivotJoints_.push_back(physics::pivotJoint(object, last, object->transform().apply(farEnd)));
        previous = object;
    }
}

void PhysicsRope::removeSelf() {
    // Each list is emptied before its joints go, so a second call finds nothing to remove.
    for (auto* joints : {&ropeJoints_, &pivotJoints_})
        for (const Ref<physics::Joint>& joint : std::exchange(*joints, {})) joint->removeSelf();
    segments_.clear();
}

// --- Drawn

FakeRope::FakeRope(const Ref<DisplayObject>& start, const RopePoints& ends, RopeTexture texture)
    : objects_(checkedCourse(start, ends, texture)),
      texture_(std::move(texture)),
      parent_(start->parent()),
      insertIndex_(parent_->indexOf(start.get())),
      stretches_(ends.size()) {}

void FakeRope::startUpdate() {
    // A second call while it runs changes nothing.
    if (everyTick_.isActive() || !parent_) return;
    // After the physics, or it would lag behind what swings.
    everyTick_ = lateFrame().subscribe([this](const FrameEvent&) {
        if (isOnScreen()) draw();
    });
}

bool FakeRope::isOnScreen() const {
    const Bounds area = screen().bounds();
    return std::ranges::any_of(objects_, [&](auto& object) { return object->contentBounds().meets(area); });
}

void FakeRope::draw() {
    if (!parent_ || parent_->isRemoved()) return;
    const double wholeLength = wholeLengthFor(objects_, texture_);
    for (std::size_t i = 0; i < stretches_.size(); ++i)
        drawStretch(stretches_[i], placeOf(objects_[i]), placeOf(objects_[i + 1]), wholeLength);
}

void FakeRope::drawStretch(Segments& segments, Vec2 from, Vec2 to, double wholeLength) {
    const int count = segmentCount(distance(from, to), wholeLength);
    for (; std::ssize(segments) > count; segments.pop_back()) segments.back()->removeSelf();
    // The index dates from when the rope was made, and the group may have fewer children by now,
    // so it is capped at the last place.
    while (std::ssize(segments) < count) {
        segments.push_back(texture_.newSegment(*parent_));
        segments.back()->xScale = segments.back()->yScale = 1;
        parent_->insert(std::min(insertIndex_, parent_->count() - 1), segments.back());
    }
    // This keeps its fraction: 250 at a whole length of 100 gives 2.5, so the shares are 1, 1 and
    // 0.5 and the middles lie at 0.5, 1.5 and 2.25 of 2.5. The overlap shrinks with the share, so
    // the last piece is 54 long. With no segments the loop, and its division by `wholes`, is
    // skipped.
    const double wholes = distance(from, to) / wholeLength;
    for (int i = 0; i < count; ++i) {
        const double share = std::min(wholes - i, 1.0);  // only the last is shorter
        lay(*segments[i], from, to, (i + share / 2) / wholes);
        segments[i]->setSize((wholeLength + overlap) * share, texture_.size.y);
    }
}

void FakeRope::removeSelf() {
    stopUpdate();
    for (const Segments& segments : std::exchange(stretches_, {}))
        for (const Ref<DisplayObject>& segment : segments) segment->removeSelf();
    objects_.clear();
    texture_ = {};
    // Without a parent, startUpdate() and draw() return at once, so nothing brings the rope back.
    parent_ = nullptr;
}

}  // namespace ruxi
