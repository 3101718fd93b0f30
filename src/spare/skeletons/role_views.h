#pragma once

#include <string>
#include <vector>

#include "app/courses/spine_role.h"
#include "spare/skeletons/part_node.h"

namespace ruxi::spare {

// A role to be painted part by part: each picture is an empty `PartNode` with a hidden dotted
// outline; only fixed parts show theirs. In shell mode hidden frames take the place of the outlines.
// Stage parts are left out.
class SpinePlaceholder : public SpineRole {
  public:
    explicit SpinePlaceholder(const std::string& nameOrJsonPath, bool shellMode = false);

    // Those that are not fixed, back to front.
    std::vector<RolePart> canvasComponents() const;
    // The same in groups: parts with one setting "paper" together, any other alone.
    std::vector<std::vector<RolePart>> analyse() const;

    // The setup pose in outlines. Fixed parts show their picture in the first, their outline in
    // the second.
    void prepareToFit() { prepare(true); }
    void prepareToStart() { prepare(false); }

  private:
    void prepare(bool showsFixedPictures);
};

// Where the parts of a role lie on the papers that they are cut from: each is a `PartNode` with a
// hidden frame, named after its slot. Stage parts and fixed pictures are left out.
class SpineLayout : public SpineRole {
  public:
    explicit SpineLayout(const std::string& nameOrJsonPath, bool isStatic = false);

    struct Paper {
        RolePart view;
        std::vector<RolePart> children;
    };
    // A part belongs to the paper on its bone's parent, else to that on its own bone, else to none.
    std::vector<Paper> analyse() const;

    // Those whose attachment is named "paper_…", and the others.
    std::vector<RolePart> paperComponents() const { return components(true); }
    std::vector<RolePart> cutComponents() const { return components(false); }

  private:
    std::vector<RolePart> components(bool arePapers) const;
};

// A role whose parts are all groups with their origin in the middle, meshes too.
class SpineCombine : public SpineRole {
  public:
    explicit SpineCombine(const std::string& nameOrJsonPath);
};

}  // namespace ruxi::spare
