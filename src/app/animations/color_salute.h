#pragma once

#include <array>

#include "app/animations/screen_effect.h"
#include "lib/motion/floating.h"

namespace ruxi::animations {

// Three showers of ribbons, one shortly after the other, each with a bang. After a stop all ribbons still
// fall. A second start has only the bangs, since the ribbons are used up.
class ColorSalute : public ScreenEffect {
  public:
    explicit ColorSalute(Context& owner) : ScreenEffect(owner) {}

  private:
    void build() override;
    void onStart() override;

    std::array<Ref<Floating>, 3> showers_;
};

}  // namespace ruxi::animations
