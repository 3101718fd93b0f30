/*
 * Moves bones to satisfy IK, transform and path constraints, one applyConstraint for each kind. IK
 * changes applied rotations and computes the world transforms again, while the other two build a
 * world transform and let moveBone() derive the pose. Either way the bones below follow at once,
 * so later steps read current transforms. The world transforms must be up to date before a call,
 * because targets are read from them.
 */
#include "skeleton/pose/constraints.h"

#include <algorithm>

#include "skeleton/pose/bones.h"
#include "skeleton/pose/path_ruler.h"

namespace ruxi {

namespace {

double directionOf(Vec2 vector) {
    return degrees(std::atan2(vector.y, vector.x));
}
Vec2 xAxis(const Transform& world) {
    return {world.a, world.b};
}
Vec2 yAxis(const Transform& world) {
    return {world.c, world.d};
}
Vec2 origin(const Transform& world) {
    return {world.x0, world.y0};
}
Transform joined(Vec2 x, Vec2 y, Vec2 place) {
    return {x.x, x.y, y.x, y.y, place.x, place.y};
}
Vec2 turned(Vec2 vector, double degrees) {
    return Transform::place(0, 0, degrees, 1, 1).apply(vector);
}
double posedLength(const Bone& bone) {
    return bone.data->length * xAxis(bone.world).length();
}

// How far a bone must turn in its parent's frame until something that goes with
// it points in the wanted direction.
double turnTowards(const Bone& bone, Vec2 pointer, Vec2 wanted) {
    // Both vectors are brought into the parent's frame without its place, since they are
    // directions. A turn measured in the world would have the wrong sign under a mirrored parent
    // and the wrong size under a stretched one.
    if (bone.parent) {
        Transform frame = bone.parent->world;
        frame.x0 = frame.y0 = 0;
        pointer = frame.inverse().apply(pointer);
        wanted = frame.inverse().apply(wanted);
    }
    // A vector of no length has no direction, so the bone stays as it is.
    if (wanted == Vec2() || pointer == Vec2()) return 0;
    return shortTurn(directionOf(wanted) - directionOf(pointer));
}

void placeFrom(Skeleton& skeleton, Bone& bone) {
    placeBone(bone);
    placeBelow(skeleton.bones, bone);
}

void pointAt(Skeleton& skeleton, Bone& bone, Vec2 target, double mix) {
    // Has to come first: the turn is measured in the parent's full frame, which fits the applied
    // rotation under normal inheritance.
    detachFromInheritance(bone);
    bone.applied.rotation += turnTowards(bone, xAxis(bone.world), target - origin(bone.world)) * mix;
    placeFrom(skeleton, bone);
}

void reach(Skeleton& skeleton, Bone& first, Bone& second, Vec2 target, const IkConstraint& constraint) {
    detachFromInheritance(first);
    detachFromInheritance(second);
    const Vec2 arm = origin(second.world) - origin(first.world);
    const double upper = arm.length(), lower = posedLength(second);
    // Both lengths are divisors below. Without one of them there is no triangle, and the first
    // bone points at the target alone.
    if (upper == 0 || lower == 0) return pointAt(skeleton, first, target, constraint.mix);

    const Vec2 way = target - origin(first.world);
    // The two bones reach from the difference of their lengths to the sum; a target beyond that is
    // treated as lying at the nearest limit.
    const double far = std::clamp(way.length(), std::abs(upper - lower), upper + lower);
    // Law of cosines for the bend at the joint. With lengths 3 and 4 and a target at 5 the cosine
    // is 0, so the second bone bends by 90 degrees and the first points about 53 degrees to the
    // side of the target.
    const double cosine = (far * far - upper * upper - lower * lower) / (2 * upper * lower);
    const double bend = std::acos(std::clamp(cosine, -1.0, 1.0)) * (constraint.bendPositive ? 1 : -1);
    const double lead = std::atan2(lower * std::sin(bend), upper + lower * std::cos(bend));
    const double direction = directionOf(way) - degrees(lead);

    // Turned whole first: only then is it known what the second has to do.
    const double firstTurn = turnTowards(first, arm, turned({1, 0}, direction));
    const double before = first.applied.rotation;
    first.applied.rotation += firstTurn;
    placeFrom(skeleton, first);
    const double secondTurn =
        turnTowards(second, xAxis(second.world), turned({1, 0}, direction + degrees(bend)));
    // Both mixes start from the original rotations; the full turn above served as a measurement
    // for the second bone.
    first.applied.rotation = before + firstTurn * constraint.mix;
    second.applied.rotation += secondTurn * constraint.mix;
    placeFrom(skeleton, first);
}

// An axis brought nearer to the length of another one.
Vec2 stretched(Vec2 axis, double length, double mix) {
    const double own = axis.length();
    // With a length of 2, a wanted 3 and a mix of 0.5 the factor is 1.25, which gives 2.5. An axis
    // of no length cannot be stretched and is returned as it is.
    return own > 0 ? axis * (1 + (length / own - 1) * mix) : axis;
}

}  // namespace

void applyConstraint(Skeleton& skeleton, const IkConstraint& constraint) {
    if (constraint.mix == 0) return;
    const std::vector<int>& held = constraint.data->bones;
    // Copied before the bones move, so the goal stays fixed during the solution.
    const Vec2 target = origin(skeleton.bones[constraint.data->target].world);
    if (held.size() == 1) return pointAt(skeleton, skeleton.bones[held[0]], target, constraint.mix);
    reach(skeleton, skeleton.bones[held[0]], skeleton.bones[held[1]], target, constraint);
}

void applyConstraint(Skeleton& skeleton, const TransformConstraint& constraint) {
    const ConstraintMix& mix = constraint.mix;
    const BonePose& offset = constraint.data->offset;
    const Transform target = skeleton.bones[constraint.data->target].world;
    const double angle = directionOf(yAxis(target)) - directionOf(xAxis(target)) + offset.shearY;
    for (const int index : constraint.data->bones) {
        Bone& bone = skeleton.bones[index];
        Vec2 x = xAxis(bone.world), y = yAxis(bone.world), place = origin(bone.world);
        // Measured on the x axis but applied to both axes, which keeps their angle for the shear
        // step below.
        const double turn =
            shortTurn(directionOf(xAxis(target)) + offset.rotation - directionOf(x)) * mix.rotate;
        x = turned(x, turn);
        y = turned(y, turn);
        // The offset goes through the target's whole transform, so it turns and scales along with
        // it.
        place = place + (target.apply(Vec2{offset.x, offset.y}) - place) * mix.translate;
        x = stretched(x, xAxis(target).length() + offset.scaleX, mix.scale);
        y = stretched(y, yAxis(target).length() + offset.scaleY, mix.scale);
        // Shear turns the y axis alone: if the target's axes lie 90 degrees apart and the bone's
        // 80, a full mix adds 10.
        y = turned(y, shortTurn(angle - (directionOf(y) - directionOf(x))) * mix.shear);
        moveBone(bone, joined(x, y, place));
        // A later bone in the list may hang below this one and has to start from its new place.
        placeBelow(skeleton.bones, bone);
    }
}

void applyConstraint(Skeleton& skeleton, const PathConstraint& constraint) {
    const PathConstraintData& data = *constraint.data;
    const Slot& slot = skeleton.slots[data.target];
    const auto* path = dynamic_cast<const PathAttachment*>(slot.attachment);
    // There is nothing to do while the slot shows something other than a path.
    if (!path || (constraint.mix.rotate == 0 && constraint.mix.translate == 0)) return;
    const PathRuler ruler(*path, skeleton.worldVertices(slot));
    if (ruler.isEmpty()) return;

    double along = constraint.position * (data.positionMode == PositionMode::percent ? ruler.length() : 1);
    PathRuler::Place here = ruler.at(along);
    for (const int index : data.bones) {
        Bone& bone = skeleton.bones[index];
        const double length = posedLength(bone);
        // Advanced before the bone is placed, because the chain modes aim at the next point. In
        // length mode a bone of 50 with a spacing of 10 moves 60 along the path.
        along += data.spacingMode == SpacingMode::length    ? length + constraint.spacing
                 : data.spacingMode == SpacingMode::percent ? constraint.spacing * ruler.length()
                                                            : constraint.spacing;
        const PathRuler::Place next = ruler.at(along);
        Vec2 x = xAxis(bone.world), y = yAxis(bone.world), place = origin(bone.world);
        place = place + (here.point - place) * constraint.mix.translate;
        // Starts at the bone's mixed place, not at the point on the path, so that a partly moved
        // bone still aims at the next point.
        const Vec2 chord = next.point - place;
        // A chord of no length has no direction, so the path's own is used instead.
        const bool isChain = data.rotateMode != RotateMode::tangent && chord != Vec2();
        const Vec2 wanted = isChain ? chord : here.direction;
        // Stretches x so that the bone ends at the next point: a length of 50 and a chord of 60
        // give 1.2 at full mix. The rotate mix governs this too.
        if (data.rotateMode == RotateMode::chainScale && length > 0)
            x = x * (1 + (chord.length() / length - 1) * constraint.mix.rotate);
        const double turn =
            shortTurn(directionOf(wanted) + data.rotation - directionOf(x)) * constraint.mix.rotate;
        moveBone(bone, joined(turned(x, turn), turned(y, turn), place));
        placeBelow(skeleton.bones, bone);
        here = next;
    }
}

}  // namespace ruxi
