#pragma once

#include "levels/exports/godot_path_follow.h"

namespace ruxi::levels {

// A level object of a scene export. Its follower goes with it, unless that has
// been given another target.
class GodotObject : public LevelObject {
  public:
    Ref<GodotPathFollow> godotPathFollow;

    void startPathMovement() override;
    void stopPathMovement() override;
    bool startsPathAtLaunch() const override;
    void setPausedByLoader(bool isPaused) override;

  protected:
    // `self` is the display object that this is the other half of.
    void introduce(DisplayObject& self, const std::string& name, const CustomInfo& customInfo);
};

void applyPlacement(DisplayObject& object, const Placement& placement);

// A group of a scene export.
class GodotNode : public Group, public GodotObject {
  public:
    explicit GodotNode(const GroupRecord& record) { introduce(*this, record.name, record.customInfo); }

    bool isUnity = false;  // is moved as one object, about the place of its record
    // Of a placeholder: what a loader of its own will build in it later.
    std::optional<GroupRecord> godotChildrenInfo;
};

// Moves all that lies below a group, but not the nodes in between.
void shiftLeaves(const Group& group, Vec2 shift);

}  // namespace ruxi::levels
