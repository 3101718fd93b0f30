/*
 * Links the display objects of an export with their path followers, and holds the helpers that
 * place and shift them.
 */
#include "levels/exports/godot_node.h"

namespace ruxi::levels {

void GodotObject::startPathMovement() {
    if (godotPathFollow) godotPathFollow->startPathMovement();
}

void GodotObject::stopPathMovement() {
    if (godotPathFollow) godotPathFollow->stopPathMovement();
}

bool GodotObject::startsPathAtLaunch() const {
    return godotPathFollow && godotPathFollow->motion.startAtLaunch;
}

void GodotObject::setPausedByLoader(bool isPaused) {
    if (godotPathFollow) godotPathFollow->setPaused(isPaused);
}

void GodotObject::introduce(DisplayObject& self, const std::string& name, const CustomInfo& customInfo) {
    self.name = lhUniqueName = name;
    lhUserCustomInfo = customInfo;
    self.addRemovalHook([this, &self] {
        // The member is emptied first, and the follower is stopped only if it still moves this
        // object.
        const Ref<GodotPathFollow> follower = std::exchange(godotPathFollow, {});
        if (follower && follower->target() == &self) follower->clearSelf();
    });
}

void applyPlacement(DisplayObject& object, const Placement& placement) {
    object.x = placement.x;
    object.y = placement.y;
    object.xScale = placement.xScale;
    object.yScale = placement.yScale;
    object.rotation = placement.rotation;
    // A placement that says nothing of visibility keeps what was set before, so a hidden mark
    // stays hidden.
    object.isVisible = placement.isVisible.value_or(object.isVisible);
}

void shiftLeaves(const Group& group, Vec2 shift) {
    for (const Ref<DisplayObject>& child : group.children()) {
        // Nodes keep their own place and are only passed through; anything else, a track included,
        // moves as a whole.
        if (const Ref<GodotNode> node = child.as<GodotNode>())
            shiftLeaves(*node, shift);
        else
            child->translate(shift.x, shift.y);
    }
}

}  // namespace ruxi::levels
