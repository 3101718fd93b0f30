#pragma once

#include "lib/ui/axis.h"
#include "lib/ui/component/component.h"

namespace ruxi::component {

struct EndlessMovingOptions {
    Direction direction = Direction::horizontal;
    double speed = 0;              // content units a frame; negative: to the left, or up
    std::optional<double> offset;  // the gap between pieces; else that between the first two
    std::optional<Span> limit;     // where pieces wrap around, in content units; else the usable area
    bool wrapsOne = false;         // puts over one piece a frame at most
};

// Makes a group of pieces an endless strip: a piece that has left at one end is
// put to the other, whether the strip moves by itself or something else moves it.
class EndlessMoving : public Behaviour {
  public:
    using Options = EndlessMovingOptions;
    // Throws when the target is no group.
    EndlessMoving(DisplayObject& target, EndlessMovingOptions options);

    double speed;
    Span limit;

    void enable() override;
    void disable() override;
    void step();  // one frame; for an owner that has disabled it

  private:
    Span spanOf(const DisplayObject& object) const { return along(object.contentBounds(), direction_); }
    void moveCentreTo(DisplayObject& piece, double centre) const;

    Ref<Group> group_;
    Direction direction_;
    double gap_;
    bool wrapsOne_;
    Subscription everyTick_;
};

}  // namespace ruxi::component
