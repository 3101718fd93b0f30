#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "skeleton/data/skeleton_data.h"

namespace ruxi {

struct Bone {
    const BoneData* data;
    Bone* parent;      // the first has none
    BonePose pose;     // what animations and code change
    BonePose applied;  // the same after the constraints
    Inherit inherit;   // of the applied pose
    Transform world;   // from the bone's frame to the skeleton's
};

struct Slot {
    const SlotData* data;
    Bone* bone;
    Colour colour;
    const Attachment* attachment = nullptr;
    std::vector<Vec2> deform;  // added to the places of a mesh or path; empty: none
};

struct IkConstraint {
    const IkConstraintData* data;
    double mix;
    bool bendPositive;
};

struct TransformConstraint {
    const TransformConstraintData* data;
    ConstraintMix mix;
};

struct PathConstraint {
    const PathConstraintData* data;
    double position, spacing;
    ConstraintMix mix;
};

// One posed instance of skeleton data, in the setup pose at first. Change bones
// and slots, then call updateWorldTransform().
class Skeleton {
  public:
    explicit Skeleton(std::shared_ptr<const SkeletonData> data);
    Skeleton(const Skeleton&) = delete;

    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<int> drawOrder;  // positions of slots, back to front
    std::vector<IkConstraint> ikConstraints;
    std::vector<TransformConstraint> transformConstraints;
    std::vector<PathConstraint> pathConstraints;
    Colour colour;  // multiplies the slots'
    double x = 0, y = 0;
    bool flipX = false, flipY = false;  // mirror the finished pose about its origin
    double time = 0;                    // in seconds, for whoever poses it by time

    const SkeletonData& data() const { return *data_; }
    void update(double seconds) { time += seconds; }

    void setToSetupPose();
    void setBonesToSetupPose();
    void setSlotsToSetupPose();
    // Works out where all bones are, constraints included.
    void updateWorldTransform();

    Bone* findBone(std::string_view name);
    Slot* findSlot(std::string_view name);
    IkConstraint* findIkConstraint(std::string_view name);
    TransformConstraint* findTransformConstraint(std::string_view name);
    PathConstraint* findPathConstraint(std::string_view name);
    const Skin* skin() const { return skin_; }
    // No name changes nothing; an unknown one throws.
    void setSkin(std::string_view name);
    // One made by code, which must outlive its use here; or none. Then slots keep what they show.
    void setSkinByReference(const Skin* skin);
    // What the skin, or else the default skin, has for a slot.
    const Attachment* getAttachment(int slot, std::string_view name) const;
    // By names; an empty attachment name clears the slot.
    void setAttachment(std::string_view slot, std::string_view attachment);
    void setAttachment(int slot, const Attachment* attachment);

    // Where the corners of a region and the vertices of a mesh or path are now.
    std::vector<Vec2> worldVertices(const Slot& slot) const;
    // The box around all that is seen, or nothing.
    std::optional<Bounds> getBounds() const;
    // Skeleton, slot and attachment multiplied.
    Colour colourOf(const Slot& slot) const;

  private:
    enum class ConstraintKind { ik, transform, path };
    struct Step {
        int order;
        ConstraintKind kind;
        int index;
        auto operator<=>(const Step&) const = default;
    };
    void apply(const Step& step);

    std::shared_ptr<const SkeletonData> data_;
    const Skin* skin_ = nullptr;
    std::vector<Step> steps_;  // the constraints in the order they run
};

}  // namespace ruxi
