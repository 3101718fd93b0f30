#pragma once

#include <map>

#include "engine/base/geometry.h"
#include "lib/system/callback.h"
#include "lib/ui/component/component.h"

namespace ruxi::spare {

struct MTouchDraggerOptions {
    double share = 1;                                 // of the fingers' way; -1 moves the object against them
    Callback<TouchEvent&> onBegan, onMoved, onEnded;  // for each finger; a cancel counts as an end
};

// Lets any number of fingers drag an object: the ways of all add up.
class MTouchDragger : public component::Behaviour {
  public:
    using Options = MTouchDraggerOptions;
    MTouchDragger(DisplayObject& target, Options options) : Behaviour(target), options_(std::move(options)) {}

  private:
    bool touch(TouchEvent& event) override;

    Options options_;
    std::map<TouchId, Vec2> places_;  // where each finger was last
};

}  // namespace ruxi::spare
