#pragma once

#include <optional>
#include <string>

#include "engine/display/text.h"
#include "lib/math/counter.h"
#include "skeleton/view/spine_animation.h"
#include "spare/touch/drags.h"

namespace ruxi::spare {

// A creature of a matching game. The game makes it roam by these fields; the drag holds it still.
struct Creature : Group {
    using Group::Group;

    std::string nameId;            // its kind: twins have the same
    Ref<SpineAnimation> spineMsg;  // what shows it
    Bounds clampBoundary;          // where it may be, in content coordinates
    Vec2 speed;
    std::string state;
    bool isDead = false;
    bool loseTheFreedom = false;  // a finger has it, or it is on its way back

    // The game's own clocks, which start again when it is let go.
    std::optional<CircularCounter> counter;
    double checkBoundaryTime = -1, suspectTimer = -1, scaredTimer = 0, scaredTimerDelay = 0;
};

// Shows how many pairs were found, at the right edge of the screen.
struct PairCounter : Text {
    using Text::Text;

    int count = 0;
    void countUp();
};

struct PairDragOptions {
    Ref<Group> garbageGroup;  // takes the pairs that were found
    Ref<PairCounter> counter;
    Callback<SpineAnimation&> removeDancer;  // for each of the two
    std::string animation = "move";
};

// Drags a `Creature`, which wriggles meanwhile. Dropped on a twin in the same group, both vanish and
// are counted; elsewhere it returns into its boundary and goes on as before.
class PairDrag : public Drag {
  public:
    using Options = PairDragOptions;
    PairDrag(DisplayObject& creature, Options options)
        : Drag(creature), creature_(dynamic_cast<Creature&>(creature)), options_(std::move(options)) {}

  private:
    bool touch(TouchEvent& event) override { return creature_.isDead || Drag::touch(event); }
    void begin(TouchEvent& event) override;
    void move(TouchEvent& event) override;
    void end(TouchEvent& event) override;
    Ref<Creature> findTwin() const;
    void discard(Creature& creature) const;
    void returnIntoBoundary();
    void setFree();
    void animate(double timeScale) const;

    Creature& creature_;
    Options options_;
    Vec2 prevSpeed_;
};

}  // namespace ruxi::spare
