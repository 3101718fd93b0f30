#pragma once

#include "levels/destruction/render_target.h"
#include "levels/destruction/track_region.h"

namespace ruxi::levels {

// The shape of a hole.
struct Cutter {
    std::vector<Vec2> shapeVertices;  // about its centre, in the units of the terrain's parent
    double rotation = 0;
    Vec2 worldPosition;  // of the centre, on the screen

    static Cutter round(Vec2 worldPosition, double radius);
    // Turned like the object, in the middle of what it covers on the screen.
    static Cutter at(const DisplayObject& object, std::vector<Vec2> shapeVertices);
};

// A ground that holes can be carved into. Each cut starts from what the earlier ones left.
class Terrain {
  public:
    // The track lies in the layer of the render target.
    Terrain(Ref<GodotBezierTrack> track, Ref<RenderTarget> rt);

    const Ref<GodotBezierTrack>& track() const { return track_; }
    const Ref<RenderTarget>& rt() const { return rt_; }
    // Whether there is ground left at a point of the screen.
    bool contains(Vec2 worldPosition) const;
    // Whether there is some at the cutter's centre or at one of its corners.
    bool meets(const Cutter& cutter) const;
    // Makes the body anew, or takes it when nothing is left. The hole shows after the render target's
    // update().
    void createDestruction(const Cutter& cutter);

  private:
    Vec2 toParent(Vec2 worldPosition) const;
    Transform parentToBody() const;
    // The cutter's corners, in the frame of the track's parent and in that of its body.
    Region::Ring cornersInParent(const Cutter& cutter) const;
    Region::Ring cornersInBody(const Cutter& cutter) const;
    void addEraser(const Cutter& cutter);
    std::vector<physics::FixtureShape> shapes() const;

    Ref<GodotBezierTrack> track_;
    Ref<RenderTarget> rt_;
    bool isChain_;    // only the border is solid
    Region outline_;  // in the frame of the body: turned with the track, and scaled already
};

}  // namespace ruxi::levels
