#pragma once

#include <array>
#include <optional>

#include "engine/display/container.h"
#include "lib/layout/layout_node.h"
#include "lib/system/callback.h"
#include "lib/system/transition_manager.h"

namespace ruxi::two_device {

using Scores = std::array<std::optional<double>, 2>;  // nothing for an empty drawing

// How full the two bars get, from 0 to 1. They always differ visibly, and a tie goes to the first.
std::array<double, 2> starShares(const Scores& scores);

// The stars under the contest's drawings, and the cup for the better one.
class StarBars {
  public:
    StarBars(LayoutNode& card, const std::string& picture, const Scores& scores);

    // Fills the bars, brings the cup, and calls `done`: at once without any bar.
    void play(TransitionManager& transMgr, Callback<> done) const;

  private:
    std::array<double, 2> shares_;
    std::array<Ref<Container>, 2> bars_;
    double fullWidth_;
    Ref<DisplayObject> reward_;
};

}  // namespace ruxi::two_device
