#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/ui/scene_morphing/combination_manager.h"
#include "app/ui/scene_morphing/tray.h"
#include "lib/scenes/context.h"

namespace ruxi::morphing {

// A character over the tray of its role's variants. One variant at a time can be pulled out of the
// tray; dropped on the character, it takes the place of the part of its type.
//
// The manager always follows the newest character, also while the morph into it still runs.
class CombinationScene : public Group {
  public:
    // The role must be known. It begins as its standard character.
    CombinationScene(Context& owner, std::string roleName, CombinationManager& combinationMgr);

    Signal<> onComplete;  // a drop has changed the character

  protected:
    void build() override;
    virtual void fitRole(SpinePartialRender& role) const;    // the first character; the others get its scale
    virtual void placeRole(SpinePartialRender& role) const;  // each one
    virtual void dressRole(SpinePartialRender& /*role*/) const {}  // each one, and again after a drop
    virtual void onEveryTypeDropped() {}
    // Where on the character a variant may be dropped that replaces these parts.
    virtual Bounds landingPlace(const SpinePartialRender& role, const std::vector<Partial>& parts) const;
    // Whether no variant of this bone's type was dropped yet.
    bool isUntouched(const Bone& bone) const;
    const Bounds& room() const { return room_; }

  private:
    struct PartType {
        std::string name;
        Ref<AttachmentPicker> picker;
        bool wasDropped = false;  // from then on the variant on the character leaves a gap in the tray
    };
    // From pulling a variant out until it is gone or part of a morph.
    struct Drag {
        int type;
        Ref<DisplayObject> cell;
        CombinationKey combination;  // the character with that variant
        SkeletonFile file;           // and its skeleton
        Ref<SpinePartialRender> copy;
    };

    Ref<SpinePartialRender> createRole(const std::string& jsonFile);
    void addPartType(Tray& tray, const std::string& name);
    Ref<DisplayObject> beginDrag(int type, DisplayObject& cell);
    void drop();
    void flyBack();
    void morph();
    void endDrag();
    void updateCells();

    Context& owner_;
    std::string roleName_;
    Combination combinationInfo_;
    CombinationManager& combinationMgr_;
    Bounds room_;  // for the character: the screen above the tray
    std::vector<PartType> types_;
    std::optional<Drag> drag_;
};

}  // namespace ruxi::morphing
