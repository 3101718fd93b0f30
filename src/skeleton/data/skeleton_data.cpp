/*
 * Converts bone poses to matrices and back, and looks up the parts of a skeleton by name. Lookups
 * go through the lists from the front, so the first of several equal names wins. Animations added
 * by code are also kept in a dictionary, which remembers where each one stands in the list.
 */
#include "skeleton/data/skeleton_data.h"

#include <algorithm>

#include "skeleton/animation/animation.h"

namespace ruxi {

namespace {

template <class List>
int positionOf(const List& list, std::string_view name) {
    const auto found =
        std::ranges::find(list, name, [](const auto& each) { return std::string_view(each.name); });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

template <class List>
auto* find(const List& list, std::string_view name) {
    const int index = positionOf(list, name);
    return index < 0 ? nullptr : &list[index];
}

}  // namespace

// Each axis is turned by the rotation and its own shear; equal shears therefore act like more
// rotation.
Transform BonePose::matrix() const {
    const double xTurn = radians(rotation + shearX), yTurn = radians(rotation + shearY);
    return {std::cos(xTurn) * scaleX,
            std::sin(xTurn) * scaleX,
            -std::sin(yTurn) * scaleY,
            std::cos(yTurn) * scaleY,
            x,
            y};
}

// The x axis alone gives the rotation, so shearX is 0 and what is left of the y axis becomes
// shearY. Scales are never negative: a matrix that flips y comes back with scaleY 1 and shearY
// -180, which matrix() turns into the same flip.
BonePose BonePose::of(const Transform& matrix) {
    const double turn = degrees(std::atan2(matrix.b, matrix.a));
    const double yTurn = degrees(std::atan2(matrix.d, matrix.c));
    return {matrix.x0, matrix.y0,        turn, std::hypot(matrix.a, matrix.b), std::hypot(matrix.c, matrix.d),
            0,         yTurn - 90 - turn};
}

const Attachment* Skin::getAttachment(int slot, std::string_view name) const {
    // Callers may pass the -1 of a failed slot lookup.
    if (slot < 0 || slot >= static_cast<int>(slots.size())) return nullptr;
    const auto found = slots[slot].find(name);
    return found == slots[slot].end() ? nullptr : found->second.get();
}

int SkeletonData::findBoneIndex(std::string_view name) const {
    return positionOf(bones, name);
}
int SkeletonData::findSlotIndex(std::string_view name) const {
    return positionOf(slots, name);
}
int SkeletonData::findIkConstraintIndex(std::string_view name) const {
    return positionOf(ikConstraints, name);
}
int SkeletonData::findTransformConstraintIndex(std::string_view name) const {
    return positionOf(transformConstraints, name);
}
int SkeletonData::findPathConstraintIndex(std::string_view name) const {
    return positionOf(pathConstraints, name);
}
const Skin* SkeletonData::findSkin(std::string_view name) const {
    return find(skins, name);
}
const EventData* SkeletonData::findEvent(std::string_view name) const {
    return find(events, name);
}

std::shared_ptr<const Animation> SkeletonData::findAnimation(std::string_view name) const {
    for (const auto& animation : animations)
        if (animation->name == name) return animation;
    return nullptr;
}

const Attachment* SkeletonData::getAttachment(std::string_view slot, std::string_view name) const {
    return defaultSkin < 0 ? nullptr : skins[defaultSkin].getAttachment(findSlotIndex(slot), name);
}

// The first call for a name appends, even if the file has an animation of that name; later calls
// replace the entry at the stored position. That position holds only while nothing before it is
// removed from the list. The dictionary keeps the first animation, so after adding A and then B
// under one name, the list has B and findAnimationInDict() returns A.
void SkeletonData::addAnimation(std::shared_ptr<const Animation> animation) {
    const auto [entry, isNew] =
        animationsDict_.try_emplace(animation->name, Added{animations.size(), animation});
    if (isNew) animations.emplace_back();
    animations[entry->second.position] = std::move(animation);
}

std::shared_ptr<const Animation> SkeletonData::findAnimationInDict(std::string_view name) const {
    const auto entry = animationsDict_.find(name);
    return entry == animationsDict_.end() ? nullptr : entry->second.first;
}

SkeletonData SkeletonData::clone() const {
    SkeletonData copy = *this;
    copy.fps = 0;
    copy.imagesPath = copy.config = "";
    return copy;
}

}  // namespace ruxi
