/*
 * Computes world transforms from applied poses and goes the other way when a constraint has set a
 * world transform. placeBone() reads the parent's world transform, so parents have to be placed
 * first. moveBone() writes a pose back and switches the bone to normal inheritance, since the new
 * pose is expressed in the parent's full frame.
 */
#include "skeleton/pose/bones.h"

namespace ruxi {

namespace {

Transform turned(double degrees) {
    return Transform::place(0, 0, degrees, 1, 1);
}

// What a bone's own matrix becomes under its parent, without the place.
Transform inherited(const Transform& parent, const BonePose& pose, Inherit inherit) {
    const Transform frame{parent.a, parent.b, parent.c, parent.d};
    switch (inherit) {
        case Inherit::onlyTranslation:
            return pose.matrix();
        case Inherit::noRotationOrReflection: {
            const double length = std::hypot(parent.a, parent.b);
            // Guards the division below; a parent without an x axis flattens the bone.
            if (length == 0) return {0, 0, 0, 0};
            const double direction = degrees(std::atan2(parent.b, parent.a));
            const Transform stretch{length, 0, 0, std::abs(parent.determinant()) / length};
            // Stretches along the parent's x axis without turning the bone: a parent turned by 90
            // and scaled by 2 along x doubles the bone's extent along y.
            return turned(direction) * stretch * turned(-direction) * pose.matrix();
        }
        case Inherit::noScale:
        case Inherit::noScaleOrReflection: {
            BonePose unturned = pose;
            // The rotation is already contained in the axis below and would otherwise count twice.
            unturned.rotation = 0;
            const Vec2 axis =
                frame.apply(Vec2{std::cos(radians(pose.rotation)), std::sin(radians(pose.rotation))});
            const bool isMirrored = inherit == Inherit::noScale && parent.determinant() < 0;
            return turned(degrees(std::atan2(axis.y, axis.x))) * Transform{1, 0, 0, isMirrored ? -1.0 : 1.0} *
                   unturned.matrix();
        }
        case Inherit::normal:
            break;
    }
    return frame * pose.matrix();
}

}  // namespace

void placeBone(Bone& bone) {
    if (!bone.parent || bone.inherit == Inherit::normal) {
        bone.world = bone.applied.matrix();
        if (bone.parent) bone.world = bone.parent->world * bone.world;
        return;
    }
    const Transform& parent = bone.parent->world;
    // The place goes through the whole parent, whatever the bone inherits.
    const Vec2 place = parent.apply(Vec2{bone.applied.x, bone.applied.y});
    bone.world = inherited(parent, bone.applied, bone.inherit);
    bone.world.x0 = place.x;
    bone.world.y0 = place.y;
}

void placeBelow(std::vector<Bone>& bones, const Bone& moved) {
    std::vector<bool> isMoved(bones.size());
    // The moved bone must be an element of this vector. It is not placed again itself, and one
    // pass is enough because parents come before children.
    const std::size_t first = &moved - bones.data();
    isMoved[first] = true;
    for (std::size_t i = first + 1; i < bones.size(); ++i) {
        if (!bones[i].parent || !isMoved[bones[i].parent - bones.data()]) continue;
        isMoved[i] = true;
        placeBone(bones[i]);
    }
}

void moveBone(Bone& bone, const Transform& world) {
    bone.world = world;
    if (bone.parent && bone.parent->world.determinant() == 0) return;  // flat: no pose leads there
    bone.applied = BonePose::of(bone.parent ? bone.parent->world.inverse() * world : world);
    bone.inherit = Inherit::normal;
}

void detachFromInheritance(Bone& bone) {
    if (bone.inherit != Inherit::normal) moveBone(bone, bone.world);
}

double shortTurn(double degrees) {
    // For example, 270 becomes -90.
    return std::remainder(degrees, 360.0);
}

}  // namespace ruxi
