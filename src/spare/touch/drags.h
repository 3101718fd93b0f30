#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/display/group.h"
#include "lib/system/callback.h"
#include "lib/ui/component/held.h"

namespace ruxi::spare {

// The base of the drags here: one finger moves the object.
class Drag : public component::Held {
  protected:
    explicit Drag(DisplayObject& target) : Held(target, nullptr) {}

    // How far the finger has come on the screen since this was last asked.
    Vec2 takeWay(const TouchEvent& event);

  private:
    Vec2 place_;
};

struct PlainDragOptions {
    Callback<TouchEvent&> onPress, onMoved, onRelease;
};

// Moves an object by as much as the finger moves. A cancelled touch is no release.
class PlainDrag : public Drag {
  public:
    using Options = PlainDragOptions;
    PlainDrag(DisplayObject& target, Options options) : Drag(target), options_(std::move(options)) {}

    bool lock = false;  // touches pass by

  private:
    bool touch(TouchEvent& event) override { return !lock && Drag::touch(event); }
    void begin(TouchEvent& event) override;
    void move(TouchEvent& event) override;
    void end(TouchEvent& event) override;

    Options options_;
};

// Holds what shows the slots of a puzzle. It is seen only while a piece is dragged.
struct SlotHolder : Group {
    std::map<std::string, Bounds> edgeByName;  // the slot of each piece, in content coordinates
    int count = 0;                             // pieces still to place
    std::set<std::string> heldPieces;          // those that a finger has now
};

struct SlotDragOptions {
    Ref<SlotHolder> holder;
    double originalW = 0, originalH = 0;  // the piece's size on the screen
    Ref<DisplayObject> tiedEdge;          // outlines its slot until it lies there
    Callback<> onAllPlaced;
};

// A piece, known to the holder by its name. Dropped in its slot it snaps in for good; dropped
// elsewhere it falls to the bottom of the screen.
class SlotDrag : public Drag {
  public:
    using Options = SlotDragOptions;
    SlotDrag(DisplayObject& piece, Options options);

    bool isDead() const { return isDead_; }  // it lies in its slot, and can't be dragged any more
    // From the first move of a drag to its release.
    bool isPlaySound() const { return isPlaySound_; }

    void disable() override;

  private:
    bool touch(TouchEvent& event) override { return isDead_ || Drag::touch(event); }
    void begin(TouchEvent& event) override;
    void move(TouchEvent& event) override;
    void end(TouchEvent& event) override;
    void endHold();
    void sendTo(Vec2 contentPlace, Callback<> onArrival = {});
    void settle();

    Options options_;
    bool isDead_ = false, isPlaySound_ = false;
};

}  // namespace ruxi::spare
