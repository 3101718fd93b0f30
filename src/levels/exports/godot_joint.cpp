/*
 * Makes the joint of one record: its ends are looked up in the piece by name, their anchors become
 * places, and the kind picks the builder and the anchors it gets. The record's properties then go
 * over the new joint, except for what it has measured. A gear finds its two joints through the
 * piece, so they must be listed there first.
 */
#include "levels/exports/godot_joint.h"

#include "levels/exports/godot_bezier_track.h"
#include "lib/system/logger.h"

namespace ruxi::levels {

namespace {

using physics::Joint;
using physics::JointKind;

// One of the two objects of a joint.
struct End {
    Ref<DisplayObject> object;

    // A track's origin has moved away from the place that the file counts from.
    Vec2 offset(Vec2 anchor) const {
        // With a track's origin moved by (30, 10), a recorded anchor of (5, 0) becomes (-25, -10)
        // from the new origin, which is the same spot.
        const Ref<GodotBezierTrack> track = object.as<GodotBezierTrack>();
        return track ? anchor - track->anchorOffset : anchor;
    }
    Vec2 point(Vec2 anchor) const { return object ? Vec2{object->x, object->y} + offset(anchor) : anchor; }
};

Ref<Joint> jointNamed(const LevelPiece& piece, const std::string& name) {
    const LevelJoint* entry = piece.jointWithUniqueName(name);
    return entry ? entry->joint : nullptr;
}

// The record must have a kind, since it is read here unchecked.
Ref<Joint> connect(const JointRecord& record, const LevelPiece& piece) {
    const End a{piece.spriteWithUniqueName(record.a)}, b{piece.spriteWithUniqueName(record.b)};
    const Vec2 onA = a.point(record.anchorA), onB = b.point(record.anchorB);
    switch (*record.kind) {
        case JointKind::pivot:
            return physics::pivotJoint(a.object, b.object, onA);
        case JointKind::weld:
            return physics::weldJoint(a.object, b.object, onA);
        case JointKind::wheel:
            return physics::wheelJoint(a.object, b.object, onA, record.axis);
        case JointKind::piston:
            return physics::pistonJoint(a.object, b.object, onA, record.axis);
        case JointKind::distance:
            return physics::distanceJoint(a.object, b.object, onA, onB);
        // A rope takes its anchors relative to each object, not as the places onA and onB.
        case JointKind::rope:
            return physics::ropeJoint(a.object, b.object, a.offset(record.anchorA), b.offset(record.anchorB));
        case JointKind::friction:
            return physics::frictionJoint(a.object, b.object, onA);
        case JointKind::pulley:
            return physics::pulleyJoint(a.object, b.object, a.point(record.ropeAnchorA),
                                        b.point(record.ropeAnchorB), onA, onB, record.properties.ratio);
        case JointKind::gear:
            return physics::gearJoint(jointNamed(piece, record.jointA), jointNamed(piece, record.jointB),
                                      record.properties.ratio);
        case JointKind::touch:
            return physics::touchJoint(a.object, onA);
    }
    return {};
}

// What a joint has measured for itself stays, unless the record knows better.
void setProperties(Joint& joint, physics::JointProperties wanted) {
    wanted.length = joint.length;
    wanted.targetX = joint.targetX;
    wanted.targetY = joint.targetY;
    // A recorded length of 1 or less counts as not given: 0.5 leaves the joint's own, 120 replaces
    // it.
    if (wanted.maxLength <= 1) wanted.maxLength = joint.maxLength;
    if (wanted.maxForce <= 0) wanted.maxForce = joint.maxForce;
    // Only the properties part is assigned, so the rest of the joint stays as its builder left it.
    static_cast<physics::JointProperties&>(joint) = wanted;
}

}  // namespace

LevelJoint createGodotJoint(const JointRecord& record, const LevelPiece& piece) {
    Log.debug("joint " + record.name);
    const Ref<Joint> joint = record.kind ? connect(record, piece) : nullptr;
    if (joint)
        setProperties(*joint, record.properties);
    else
        Log.error("the joint " + record.name + " of " + piece.levelFile() + " cannot be made");
    return {record.name, joint};
}

}  // namespace ruxi::levels
