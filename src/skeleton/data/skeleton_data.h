#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/fill.h"
#include "engine/files/json.h"
#include "skeleton/data/attachment.h"

namespace ruxi {

struct Animation;

// Position, rotation and scale of a bone in its parent's frame. Angles in degrees,
// counter-clockwise; y points up.
struct BonePose {
    double x = 0, y = 0;
    double rotation = 0;
    double scaleX = 1, scaleY = 1;
    double shearX = 0, shearY = 0;

    Transform matrix() const;
    static BonePose of(const Transform& matrix);
};

// What a bone inherits from its parent besides the position.
enum class Inherit { normal, onlyTranslation, noRotationOrReflection, noScale, noScaleOrReflection };

struct BoneData {
    std::string name;
    int parent = -1;  // the first bone has none
    double length = 0;
    BonePose setup;
    Inherit inherit = Inherit::normal;
};

struct SlotData {
    std::string name;  // may carry settings, see view/custom_data.h
    int bone = 0;
    Colour colour;
    std::string attachmentName;  // empty: none
    BlendMode blendMode = BlendMode::normal;
};

struct ConstraintData {
    std::string name;
    int order = 0;
    std::vector<int> bones;
    int target = 0;  // a bone; for paths a slot
};

struct IkConstraintData : ConstraintData {
    double mix = 1;
    bool bendPositive = true;
};

// How much a constraint changes.
struct ConstraintMix {
    double rotate = 1, translate = 1, scale = 1, shear = 1;
};

struct TransformConstraintData : ConstraintData {
    BonePose offset = {.scaleX = 0, .scaleY = 0};  // added to the target's values
    ConstraintMix mix;
};

enum class PositionMode { fixed, percent };
enum class SpacingMode { length, fixed, percent };
enum class RotateMode { tangent, chain, chainScale };

struct PathConstraintData : ConstraintData {
    PositionMode positionMode = PositionMode::percent;
    SpacingMode spacingMode = SpacingMode::length;
    RotateMode rotateMode = RotateMode::tangent;
    double rotation = 0, position = 0, spacing = 0;
    ConstraintMix mix;
};

struct EventData {
    std::string name;
    int intValue = 0;
    double floatValue = 0;
    std::string stringValue;
};

// Attachments by slot and name.
struct Skin {
    std::string name;
    std::vector<std::map<std::string, std::shared_ptr<Attachment>, std::less<>>> slots;

    const Attachment* getAttachment(int slot, std::string_view name) const;
};

// The contents of one skeleton file. Any number of skeletons are posed from it.
// Finders return the first match, or nothing; finders of positions -1.
struct SkeletonData {
    std::string version, hash;
    double width = 0, height = 0;
    double fps = 0;
    std::string imagesPath;
    std::string config;  // settings for all slots

    std::vector<BoneData> bones;  // parents first
    std::vector<SlotData> slots;  // back to front
    std::vector<Skin> skins;
    int defaultSkin = -1;
    std::vector<EventData> events;
    std::vector<std::shared_ptr<const Animation>> animations;
    std::vector<IkConstraintData> ikConstraints;
    std::vector<TransformConstraintData> transformConstraints;
    std::vector<PathConstraintData> pathConstraints;

    // What it was read from, for a skeleton that lies in no file.
    std::shared_ptr<const Json> document;

    int findBoneIndex(std::string_view name) const;
    int findSlotIndex(std::string_view name) const;
    int findIkConstraintIndex(std::string_view name) const;
    int findTransformConstraintIndex(std::string_view name) const;
    int findPathConstraintIndex(std::string_view name) const;
    const Skin* findSkin(std::string_view name) const;
    const EventData* findEvent(std::string_view name) const;
    std::shared_ptr<const Animation> findAnimation(std::string_view name) const;
    // In the default skin.
    const Attachment* getAttachment(std::string_view slot, std::string_view name) const;

    // Appends an animation made by code, or replaces one that was added under the same name.
    void addAnimation(std::shared_ptr<const Animation> animation);
    // The first that was added under a name; never one from the file.
    std::shared_ptr<const Animation> findAnimationInDict(std::string_view name) const;
    // A copy to add animations to, without `fps`, `imagesPath` and `config`. Attachments and
    // animations are shared, so the animations of either play on skeletons of both.
    SkeletonData clone() const;

  private:
    struct Added {
        std::size_t position;
        std::shared_ptr<const Animation> first;
    };
    std::map<std::string, Added, std::less<>> animationsDict_;
};

}  // namespace ruxi
