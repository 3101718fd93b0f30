#pragma once

#include <string>
#include <vector>

#include "skeleton/variants/bones_config.h"
#include "skeleton/view/custom_data.h"
#include "skeleton/view/spine_animation.h"

namespace ruxi {

// One shown part of a character.
struct RolePart {
    const Slot* slot;
    Ref<DisplayObject> object;     // named after its attachment
    Ref<DisplayObject> view;       // the picture in it, or the object itself; nothing in an empty one
    const CustomData* customData;  // nothing for a slot that was empty at first
    std::string imagePath;         // its plain picture, which a drawn part may lack
    std::string outlinePath, contourPath;

    const std::string& bone() const { return slot->bone->data->name; }
};

// A character of a course, taken as its parts. Subclasses differ in what shows a part.
class SpineRole : public SpineAnimation {
  public:
    const SkeletonCustomData customData;

    std::vector<RolePart> parts() const;  // back to front
    // The objects that show the parts of a bone.
    virtual std::vector<Ref<DisplayObject>> getTargetParts(const std::string& bone) const;

  protected:
    SpineRole(const std::string& nameOrJsonPath, SpineOptions options);
};

// A still character that shows plain pictures; a part that has none shows the picture of
// its recording.
class SpineNormal : public SpineRole {
  public:
    explicit SpineNormal(const std::string& nameOrJsonPath);
};

// The rules of the role that a skeleton belongs to.
BonesConfig roleConfigOf(const std::string& nameOrJsonPath);

std::string recordedPicturePath(const Slot& slot, const std::string& roleFolder);
// The picture of a slot's recording, over a hidden rectangle as large as the part.
// Nothing when the role folder has no such picture.
Ref<DisplayObject> createRecordedPicture(Group& group, const Slot& slot, const std::string& roleFolder);

}  // namespace ruxi
