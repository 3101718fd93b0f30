#pragma once

#include <optional>
#include <vector>

#include "engine/display/object.h"
#include "lib/system/callback.h"
#include "lib/system/object_trans.h"

namespace ruxi {

// Objects that leave the screen together and come back to their places. Leaving and
// coming back take turns: a repeated call moves nothing.
class MoveGroup {
  public:
    MoveGroup(const std::vector<Ref<DisplayObject>>& objects, TransitionManager& transMgr);

    // Takes them off the screen without a motion: the first up, the second down, then left, right, and up
    // again.
    void moveOut();
    void moveIn() { moveInComplex(300); }
    // Away from a point of the screen, by the screen's width.
    void moveOutComplex(Vec2 centre, double time = 800, Callback<> onComplete = {});
    void moveInComplex(double time = 800, Callback<> onComplete = {});

  private:
    struct Member {
        Ref<DisplayObject> object;
        ObjectTrans trans;
        std::optional<Vec2> home;  // nothing before it has left
    };
    static bool leave(Member& member, Vec2 offset, double time, Callback<> onComplete);

    std::vector<Member> members_;
};

// Turns an object over like a card. Each half of the turn takes `time`; it ends mirrored, at this scale.
void flipX(const Ref<DisplayObject>& object, double scale, double time, TransitionManager& transMgr,
           Callback<> onComplete = {});
void flipY(const Ref<DisplayObject>& object, double scale, double time, TransitionManager& transMgr,
           Callback<> onComplete = {});

// Moves an object so that its middle arrives at a point of the screen, which x and y give, whatever its
// scale and rotation are by then.
void groupTransitionTo(const Ref<DisplayObject>& object, TransitionOptions params,
                       TransitionManager& transMgr);

}  // namespace ruxi
