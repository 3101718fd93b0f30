#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/display/group.h"
#include "engine/physics/joint.h"

// Ropes between display objects. They read the objects' own x and y, as bodies do, and lay their segments
// right below the start object, in its group. What cannot be hung is a ProgramError.

namespace ruxi {

// A rope that would need more gets longer ones.
inline constexpr int maxRopeSegments = 500;

struct RopeOptions {
    double density = 5, bounce = 0, friction = 0.2;
    int groupIndex = -10;
};

// What a rope is made of.
struct RopeTexture {
    Vec2 size;  // of a whole segment: along the rope, and across it
    std::function<Ref<DisplayObject>(Group& parent)> newSegment;
    // Gives a placed segment its dynamic body; `share` is its length against a whole one. Without this
    // function it gets a box with the rope's options.
    std::function<void(DisplayObject& segment, double share)> addBody = {};

    static RopeTexture ofPicture(const std::string& path);
};

using RopePoints = std::vector<Ref<DisplayObject>>;

// A chain of bodies that sags, swings and carries. It is laid through all points, and tied to the start
// object and the last point, which need bodies.
class PhysicsRope {
  public:
    struct Segment {
        Ref<DisplayObject> object;
        double length = 0;
        double lengthToStart = 0, lengthToEnd = 0;  // of the rope, from where the segment begins
    };
    PhysicsRope(const Ref<DisplayObject>& start, const RopePoints& points, const RopeTexture& texture,
                const RopeOptions& options = {});

    const std::vector<Segment>& segments() const { return segments_; }
    // Takes the joints. The segments stay in their group, as loose bodies.
    void removeSelf();

  private:
    void createBridgeJoints(const Ref<DisplayObject>& first, const Ref<DisplayObject>& last);

    std::vector<Segment> segments_;
    std::vector<Ref<physics::Joint>> ropeJoints_, pivotJoints_;
};

// A rope without bodies: straight from object to object, wherever they move. It rests while none of them is
// on the screen.
class FakeRope {
  public:
    FakeRope(const Ref<DisplayObject>& start, const RopePoints& ends, RopeTexture texture);
    FakeRope(const FakeRope&) = delete;

    void startUpdate();
    void stopUpdate() { everyTick_.reset(); }
    void draw();
    // Takes the segments too.
    void removeSelf();

  private:
    using Segments = std::vector<Ref<DisplayObject>>;
    bool isOnScreen() const;
    void drawStretch(Segments& segments, Vec2 from, Vec2 to, double wholeLength);

    RopePoints objects_;  // the start, then the ends
    RopeTexture texture_;
    Ref<Group> parent_;
    int insertIndex_ = 0;
    std::vector<Segments> stretches_;
    Subscription everyTick_;
};

}  // namespace ruxi
