#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/courses/spine_role.h"
#include "skeleton/variants/combination.h"

namespace ruxi {

enum class RenderMode {
    none,
    normal,
    wire,  // an empty group in the part's place; meshes and fixed parts are shown all the same
};

// A bone that is shown, with what belongs to it.
struct Partial {
    std::string bone;
    RenderMode mode = RenderMode::normal;
    std::optional<BonesConfig> config;  // of its part type

    // Everything that hangs on the bone belongs to it. A sub-core part, such as a head,
    // leaves out the parts it carries, except direct children marked `pass`.
    bool covers(const Bone& other) const;
};

// The bones of one part type of a role, or of all its types.
std::vector<Partial> getTargetPartials(const Combination& role, const std::string& type);
std::vector<Partial> getAllPartials(const Combination& role);

struct PartialRenderOptions {
    std::vector<Partial> partials;  // the first that covers a bone decides
    bool renderFixed = false;       // parts marked `fixed=1` are always shown
};

// A still character of which only chosen parts are shown, each as the picture of its
// recording or else as its plain picture. The parts lie where they do in the whole
// character; centreContents() brings them onto the origin.
class SpinePartialRender : public SpineRole {
  public:
    SpinePartialRender(const std::string& nameOrJsonPath, PartialRenderOptions options);

    // All shown parts but the fixed ones, back to front.
    void eachPart(const std::function<void(const RolePart&)>& visit) const;

  private:
    bool isFixed(const Slot& slot) const;
    RenderMode modeOf(const Slot& slot) const;
    Ref<DisplayObject> createPart(Group& group, const Slot& slot) const;

    PartialRenderOptions options_;
};

}  // namespace ruxi
