#pragma once

#include "engine/display/group.h"
#include "levels/documents/infos.h"

namespace ruxi::levels {

enum class NodeType { layer, batch, sprite, bezier, boundary };

// What all display objects of a level document have.
class LHNode : public LevelObject {
  public:
    const NodeType lhNodeType;
    const int lhZOrder;  // sorts nothing: nodes are drawn in the order of the file

  protected:
    // `self` is the display object that this is the other half of. A node without a name gets a numbered one.
    LHNode(DisplayObject& self, NodeType type, const NodeIdentity& identity);
};

// A layer or a batch. NodeList searches it.
class LHLayer : public Group, public LHNode {
  public:
    explicit LHLayer(const LayerInfo& info);

    const std::string lhImagePath;  // of a batch
    bool lhIsMainLayer = false;
};

// A track: a path for sprites to follow, ground to drive on, or both. It is never drawn.
class LHBezier : public Group, public LHNode {
  public:
    explicit LHBezier(TrackInfo info);

    const TrackInfo trackInfo;

    // Where the track lies now. Empty unless it is a path.
    std::vector<Vec2> lhPathPoints() const;
    void createPhysicObjectForSprite(const PhysicProperties& properties) override;
};

// Surrounds a rectangle with four fixed edges, which are put into a group.
void createBoundaryEdges(Group& parent, const BoundariesInfo& boundaries);

}  // namespace ruxi::levels
