#pragma once

#include "engine/display/group.h"

namespace ruxi::spare {

struct EndlessStripOptions {
    std::string filename;
    double speed = 0;  // in a tick
    int dir = 1;       // -1: to the left
};

// Three tiles side by side about its origin that scroll without end. A tile that leaves the width they began
// with goes to the other end, one in a tick at most.
class EndlessStrip : public Group {
  public:
    using Options = EndlessStripOptions;
    explicit EndlessStrip(EndlessStripOptions options) : options_(std::move(options)) {}

    bool pause = false;

  protected:
    void build() override;
    void onRemove() override { everyTick_.reset(); }
    // A subclass may lay other tiles of one width, from left to right.
    virtual void init(Group& tiles);
    virtual void onUpdate() {}

  private:
    void step();

    EndlessStripOptions options_;
    Ref<Group> tiles_;
    Bounds home_;  // of the tiles at the start, in the strip's frame
    Subscription everyTick_;
};

}  // namespace ruxi::spare
