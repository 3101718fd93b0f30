#include "spare/game/endless_strip.h"

#include "engine/display/helpers.h"
#include "engine/display/image.h"
#include "engine/time/frames.h"
#include "lib/ui/component/endless_moving.h"

namespace ruxi::spare {

void EndlessStrip::init(Group& tiles) {
    for (int i = 0; i < 3; ++i) {
        const Ref<Image> tile = createIn<Image>(tiles, options_.filename);
        tile->x = i * tile->width();
    }
}

void EndlessStrip::build() {
    tiles_ = createIn<Group>(*this);
    init(*tiles_);
    centeringDisplayGroup(*tiles_);
    home_ = tiles_->localBounds().value_or(Bounds{});
    component::add<component::EndlessMoving>(*tiles_, {.offset = 0, .wrapsOne = true})->disable();
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { step(); });
}

// The component counts in content units and wraps what has left wholly, so its limit is set one tile
// inside the strip's end, wherever the strip lies now.
void EndlessStrip::step() {
    if (pause || tiles_->count() == 0) return;
    constexpr double never = 1e12, rounding = 1e-6;
    const Ref<component::EndlessMoving> mover = component::get<component::EndlessMoving>(*tiles_);
    const double inset = tiles_->child(0)->contentWidth() - rounding;
    mover->limit = options_.dir < 0 ? Span{localToContent({home_.xMin, 0}).x + inset, never}
                                    : Span{-never, localToContent({home_.xMax, 0}).x - inset};
    tiles_->x += options_.speed * options_.dir;
    mover->step();
    onUpdate();
}

}  // namespace ruxi::spare
