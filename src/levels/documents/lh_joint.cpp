/*
 * Turns a joint record of a level document into a physics joint between two sprites.
 * createDocumentJoint() finds the sprites by unique name, connect() picks the maker for the
 * joint's kind, and the document's properties are then laid over the result. If a step fails, the
 * returned entry still carries name and tag, and the sprites' lists stay untouched.
 */
#include "levels/documents/lh_joint.h"

namespace ruxi::levels {

namespace {

using physics::JointKind;

// Anchors follow the scale and flips of the document, but not the sprite's rotation.
Vec2 anchorOn(const LHSprite& sprite, Vec2 anchor) {
    // A sprite at x 100 with scale 2 puts an anchor of 10 at 120; with scale -1 it lies at 90.
    return {sprite.x + anchor.x * sprite.spriteInfo.scale.x, sprite.y + anchor.y * sprite.spriteInfo.scale.y};
}

Ref<physics::Joint> connect(const JointInfo& info, const Ref<LHSprite>& a, const Ref<LHSprite>& b) {
    const Vec2 onA = anchorOn(*a, info.anchorA), onB = anchorOn(*b, info.anchorB);
    if (info.kind == JointKind::distance) return physics::distanceJoint(a, b, onA, onB);
    if (info.kind == JointKind::pivot) return physics::pivotJoint(a, b, onA);
    if (info.kind == JointKind::piston) return physics::pistonJoint(a, b, onA, info.axis);
    if (info.kind == JointKind::weld) return physics::weldJoint(a, b, onA);
    if (info.kind == JointKind::friction) return physics::frictionJoint(a, b, onA);
    if (info.kind == JointKind::wheel)
        return physics::wheelJoint(a, b, onA,
                                   Vec2{a->width() * info.axis.x, a->height() * info.axis.y} * a->xScale);
    // Ground anchors are offsets from the sprites' positions and, unlike onA and onB, take no
    // scale.
    if (info.kind == JointKind::pulley)
        return physics::pulleyJoint(a, b, Vec2{a->x, a->y} + info.groundAnchorA,
                                    Vec2{b->x, b->y} + info.groundAnchorB, onA, onB, info.properties.ratio);
    logLine(info.kind == JointKind::gear
                ? "Gear joints are not offered in level documents."
                : "Unknown joint type " + std::to_string(info.type) + " in Vandemap file.");
    return {};
}

}  // namespace

LevelJoint createDocumentJoint(const JointInfo& info, const NodeList& nodes) {
    LevelJoint entry{.name = info.uniqueName, .tag = info.tag};
    const Ref<LHSprite> a = nodes.spriteWithUniqueName(info.objectA),
                        b = nodes.spriteWithUniqueName(info.objectB);
    if (!a || !b) return entry;
    if (a == b) {
        logLine("ERROR: ObjectA equal ObjectB in joint creation - Box2D will assert.");
        return entry;
    }
    entry.joint = connect(info, a, b);
    if (!entry.joint) return entry;
    physics::JointProperties wanted = info.properties;
    // The next line overwrites the joint's whole set of properties, so the measured length has to
    // be carried over first.
    wanted.length = entry.joint->length;  // which it has measured for itself
    static_cast<physics::JointProperties&>(*entry.joint) = wanted;
    // Attached after the joint is set, so that the entries in both lists have it.
    a->lhAttachedJoint.push_back(entry);
    b->lhAttachedJoint.push_back(entry);
    return entry;
}

}  // namespace ruxi::levels
