#pragma once

#include "engine/display/shape.h"
#include "lib/system/callback.h"
#include "lib/ui/component/component.h"

namespace ruxi::component {

struct ScaleRange {
    double smallest, largest;
};

struct MultitouchOptions {
    std::function<bool(Vec2)> shape;  // where on the screen the first finger must land
    std::optional<ScaleRange> scaleRange;
    bool zoom = true, rotate = true, move = true;
    Callback<int> onFingers;  // how many there are now
    Callback<> onBegan, onMoved, onEnded, onCancelled, onScaled, onScaleEnded;
};

// One finger drags an object; two or more turn it and pinch it larger or smaller. In the simulator
// each leaves a dot where it was lifted, which still counts as a finger: so a mouse can pinch, too. It
// takes hold of a dot again, and a double tap on one drops all.
class Multitouch : public Behaviour {
  public:
    using Options = MultitouchOptions;
    Multitouch(DisplayObject& target, MultitouchOptions options)
        : Behaviour(target), options_(std::move(options)) {}

    void cancel();  // lets go of all fingers
    void disable() override;

  private:
    struct Finger {
        TouchId id;
        Vec2 place;
        Ref<Circle> dot;  // in the simulator
    };
    bool touch(TouchEvent& event) override;
    bool begin(const TouchEvent& event);
    void move(Finger& finger, Vec2 place);
    void turnAndScale(Vec2 centre, const std::vector<Finger>& before);
    Vec2 centre() const;
    Ref<Circle> createDot(Vec2 place);

    MultitouchOptions options_;
    std::vector<Finger> fingers_;
};

}  // namespace ruxi::component
