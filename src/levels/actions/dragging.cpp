// Actions that let fingers drag bodies.

#include "levels/actions/action_table.h"
#include "levels/actions/runs_once.h"
#include "lib/physics/physic_mtouch_dragger.h"

namespace ruxi::levels {

namespace {

// The key finds the one dragger in enterFrames. The signal tells the waiting `draggable` targets
// that a new one is there.
const std::string draggerKey = "mdragger", enableSignal = "enable_drag";

// A context's one dragger, while dragging is on.
class Dragging : public LevelPart {
  public:
    Dragging(double force, const Ref<GameSounds>& sounds) : dragger(new PhysicMtouchDragger(force)) {
        dragger->addListener([sounds](const TouchEvent& event) {
            // Moves make no sound. A touch that begins plays the first sound, and whatever other
            // phase ends it plays the second.
            if (event.phase != TouchPhase::moved)
                sounds->play(event.phase == TouchPhase::began ? "select_block" : "place_block1");
        });
    }
    void removeSelf() override { dragger->removeSelf(); }

    const Ref<PhysicMtouchDragger> dragger;
};

void enableDrag(LevelContext& ctx, Action& action) {
    // While dragging is on, a further order changes nothing, not even the force.
    if (ctx.enterFrames.find(draggerKey)) return;
    // The schema lets -1 through, which becomes 0 here. The dragger must be listed before the
    // signal goes out, because the listeners look it up by its key.
    ctx.enterFrames.add(new Dragging(std::max(action.number("force"), 0.0), ctx.host->sndMgr), draggerKey);
    ctx.actionSignal.emit(enableSignal);
}

// The target joins each dragger that is made from now on, not one that exists.
void makeDraggable(LevelContext& ctx, Action& action) {
    // The listener stays after dragging is switched off, so the target joins again at the next
    // `enable_drag`, unless it has been removed meanwhile.
    ctx.actionSignal[enableSignal].add([&ctx, target = action.target](const Values&) {
        const Ref<Dragging> dragging = ctx.enterFrames.find<Dragging>(draggerKey);
        if (dragging && !target->isRemoved()) dragging->dragger->addObject(target);
    });
}

void disableDrag(LevelContext& ctx, Action&) {
    ctx.enterFrames.remove(draggerKey);
}

}  // namespace

ActionTypes dragActions() {
    using enum Listed;
    return {
        {"enable_drag", inVocabulary, {numberProperty("force", 999999, -1, 9999999)}, runs(enableDrag)},
        {"draggable", inVocabulary, {}, runsOnce(makeDraggable)},
        {"disable_drag", inVocabulary, {}, runs(disableDrag)},
    };
}

}  // namespace ruxi::levels
