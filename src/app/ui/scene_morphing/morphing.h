#pragma once

#include <vector>

#include "app/courses/spine_partial_render.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"

namespace ruxi::morphing {

// How long the moves of a morph take, and their curve.
struct MorphMotion {
    double time = 800;
    Easing curve = Easing::outElastic;
};

// The change from one character to another that differs from it in one type of part.
struct Morphing {
    Ref<SpineRole> oldRole;
    Ref<SpineRole> newRole;        // hidden, at the same scale
    Ref<SpineRole> draggedItem;    // only the new parts, at that scale too
    std::vector<Partial> changed;  // the bones of the type
    MorphMotion motion;
    Callback<> onComplete;

    // Hides the old parts of the type. In their place the dragged item springs from their size to its own,
    // while all other parts glide to where the new role has them. In the end the item is removed and
    // `onComplete` is called, which has to show the new role in place of the old one. With nothing to change
    // it is called at once. Cancelling the registry's transitions ends it where it is.
    void start(TransitionManager& transMgr) const;
};

// Cross-over of one part: a picture of `source` takes the place of the picture of `target`, and
// grows or shrinks from that one's size to its own. Where only one of the two is transparent, the
// target becomes as the source is. `target` must show its picture inside a group.
void animateChangedPair(const RolePart& target, const RolePart& source, MorphMotion motion,
                        TransitionManager& transMgr, Callback<> onComplete = {});

}  // namespace ruxi::morphing
