#pragma once

#include <deque>

#include "engine/display/group.h"

namespace ruxi::levels {

struct WavesOptions {
    Vec2 place;  // of the second strip
    Vec2 scale{1, 1};
    int count = 3;      // of strips in each layer
    int direction = 1;  // 1 flows to the right, -1 to the left, 0 stands
};

// Endless water of two layers of strips, the front one twice as fast. A strip that leaves one end of its
// row joins the other.
class Waves : public Group {
  public:
    using Options = WavesOptions;
    using Row = std::deque<Ref<DisplayObject>>;  // from left to right
    explicit Waves(const WavesOptions& options) : options_(options) {}

    // One tick. Off the screen nothing moves.
    void flow();
    const Row& back() const { return back_; }
    const Row& front() const { return front_; }

  private:
    void build() override;
    Row addRow(const char* picture);
    void shift(Row& row, double speed);

    WavesOptions options_;
    double stripWidth_ = 0, left_ = 0, right_ = 0;
    Bounds area_;  // that the strips never leave
    Row back_, front_;
};

}  // namespace ruxi::levels
