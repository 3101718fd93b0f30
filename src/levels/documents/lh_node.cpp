/*
 * Gives the display objects of a level their identity and builds layers, tracks and boundary
 * edges. The classes here are both a Group and an LHNode, and pass themselves to the LHNode
 * constructor, which fills in the shared fields. Bodies come in two ways: createBoundaryEdges()
 * adds them at once, while a track waits for a call of createPhysicObjectForSprite().
 */
#include "levels/documents/lh_node.h"

namespace ruxi::levels {

namespace {

std::string untitledName(NodeType type) {
    // One count per type, from 0 and for the whole program: the first unnamed layer is
    // "UntitledLayer_0", and a later level goes on counting.
    static std::map<NodeType, int> counters;
    const char* kind = type == NodeType::layer ? "Layer" : type == NodeType::batch ? "Batch" : "Sprite";
    return std::string("Untitled") + kind + "_" + std::to_string(counters[type]++);
}

// An empty group, so that it adds nothing to the bounds of its level.
class BoundaryEdge : public Group, public LHNode {
  public:
    explicit BoundaryEdge(const NodeIdentity& identity) : LHNode(*this, NodeType::boundary, identity) {}
};

}  // namespace

LHNode::LHNode(DisplayObject& self, NodeType type, const NodeIdentity& identity)
    : lhNodeType(type), lhZOrder(identity.zOrder) {
    // Writes into the Group half, so Group has to stay the first base of the derived classes, or
    // it would not be constructed yet.
    self.name = lhUniqueName = identity.uniqueName ? *identity.uniqueName : untitledName(type);
    lhTag = identity.tag;
    lhUserClassName = identity.className;
    lhUserCustomInfo = identity.customInfo;
}

LHLayer::LHLayer(const LayerInfo& info)
    : LHNode(*this, info.isBatch ? NodeType::batch : NodeType::layer, info), lhImagePath(info.imagePath) {}

LHBezier::LHBezier(TrackInfo info) : LHNode(*this, NodeType::bezier, info), trackInfo(std::move(info)) {
    isVisible = false;
    // Read from trackInfo, since `info` has been moved from by now.
    physicProperties = trackInfo.body;
}

std::vector<Vec2> LHBezier::lhPathPoints() const {
    std::vector<Vec2> points = trackInfo.pathPoints;
    // Stored points are relative to the track: with the track at (100, 50), a point (10, 0) lies
    // at (110, 50).
    for (Vec2& point : points) point = point + Vec2{x, y};
    return points;
}

void LHBezier::createPhysicObjectForSprite(const PhysicProperties& properties) {
    createPhysicObject(*this, properties, properties.body.fixtures);
}

void createBoundaryEdges(Group& parent, const BoundariesInfo& boundaries) {
    const auto add = [&](const std::string& side, int tag, Vec2 from, Vec2 to) {
        physics::Fixture fixture = boundaries.material;
        fixture.shape = physics::ChainShape{{from, to}};
        const Ref<BoundaryEdge> edge =
            createIn<BoundaryEdge>(parent, NodeIdentity{"LH_PHYSIC_BOUNDARIES_" + side, tag});
        physics::addBody(*edge, {.type = physics::BodyType::fixed, .fixtures = {fixture}});
    };
    const auto [left, top, width, height] = boundaries.rect;
    const double right = left + width, bottom = top + height;
    add("TOP", boundaries.tagTop, {left, top}, {right, top});
    add("LEFT", boundaries.tagLeft, {left, top}, {left, bottom});
    add("RIGHT", boundaries.tagRight, {right, top}, {right, bottom});
    add("BOTTOM", boundaries.tagBottom, {left, bottom}, {right, bottom});
}

}  // namespace ruxi::levels
