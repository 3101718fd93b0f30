#pragma once

#include <string>

#include "app/courses/attachment_objects.h"

namespace ruxi::spare {

// A group that stands for one part of a role and knows its settings. It is named after the
// attachment.
class PartNode : public Group {
  public:
    PartNode(const Skeleton& skeleton, const Slot& slot, const std::string& imageFolder);

    const PartSettings settings;
    Ref<DisplayObject> outline, view;  // either may be missing

    double allowance() const;
    // Makes its view a hidden rectangle as large as the part.
    void addFrame();
};

// Whether a slot's name says "fixed=1": the part is not painted.
bool isFixed(const Slot& slot);
// "assets/spine/shape/walker/images/" for "walker", or for the path of its skeleton.
std::string imageFolderOf(const std::string& nameOrJsonPath);

}  // namespace ruxi::spare
