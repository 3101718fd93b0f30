#pragma once

#include "engine/physics/body.h"
#include "levels/destruction/cutting.h"
#include "lib/system/transition_manager.h"

namespace ruxi::levels {

struct DestructibleParams {
    bool detachable = true;  // a hit also drops the pieces that lose their hold
    double gridW = 64;
    // Intact pieces stop everything, as a wall does; else they are debris from the start.
    bool isSolid = true;
    physics::BodyType bodyType = physics::BodyType::fixed;
    double density = 10;
};

class DestructiblePiece : public Mesh {
  public:
    DestructiblePiece(const Cutting& cutting, const Cutting::Cell& cell);

    bool isDestructiblePiece = true;  // is intact
    bool wasHit = false;              // by a wrecking body, which happens once at most
    physics::Fixture shapeInfo;

    // Pushes the piece away from a point, the weaker the further off that is. One that lies on the point is
    // pushed up.
    void pushAwayFrom(Vec2 point, double strength);
};

// The pieces that an object is broken into, each with a box for a body. They share one texture.
class DestructibleGroup : public Group {
  public:
    // Hides the object, takes its body and puts the pieces in its place. The fades run on `transMgr`.
    static Ref<DestructibleGroup> replace(const Ref<DisplayObject>& object, const DestructibleParams& params,
                                          TransitionManager& transMgr);
    DestructibleGroup(bool detachable, TransitionManager& transMgr)
        : detachable_(detachable), transMgr_(transMgr) {}

    // A hit: the piece falls, and in a detachable group all that has no hold any more.
    void checkConnection(const Ref<DestructiblePiece>& piece);
    // The piece falls, fades and goes.
    void removePiece(const Ref<DestructiblePiece>& piece);
    void blast(Vec2 centre, double impulse);
    // Intact pieces stay where they are, without bodies.
    void removePhysics();
    // The whole group fades and goes.
    void dispear();

  private:
    using Row = std::vector<Ref<DestructiblePiece>>;  // empty where the object had nothing

    void onRemove() override { piecesList_.clear(); }
    Row intactPieces() const;
    void dropUnheldPieces();
    void dropRowsAboveGap();

    bool detachable_;
    TransitionManager& transMgr_;
    std::vector<Row> piecesList_;
};

}  // namespace ruxi::levels
