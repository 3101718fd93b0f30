#include "app/ui/scene_mini_game/sliding_card.h"

#include "engine/display/canvas_texture.h"
#include "lib/motion/animation.h"
#include "lib/ui/component/button.h"

namespace ruxi::mini_game {

namespace {
constexpr double topInset = 25, bottomFlare = 10;
}

SlidingCard::SlidingCard(Options options, TransitionManager& transMgr)
    : Rect(0, 0, options.size.x, options.size.y), options_(std::move(options)), transMgr_(transMgr) {}

void SlidingCard::build() {
    name = "card";
    const Ref<CanvasTexture> print = new CanvasTexture(width(), height());
    for (const Ref<DisplayObject>& layer : std::exchange(options_.picture, {})) print->draw(layer);
    print->invalidate();
    fill = Picture(print);
    const double raised = -options_.fold * height();
    corners = {{{topInset, 0}, {-topInset, 0}, {bottomFlare, raised}, {-bottomFlare, raised}}};
}

void SlidingCard::slide(TransitionOptions motion) {
    motion.onComplete = [this, done = std::move(motion.onComplete)] {
        offer();
        if (done) done(*this);
    };
    transMgr_.add(this, std::move(motion));
}

std::vector<Drive> SlidingCard::unfolding() {
    return {{&corners[2].y, 0}, {&corners[3].y, 0}};
}

std::optional<Bounds> SlidingCard::localBounds() const {
    const Bounds flat = anchoredBox(width(), height());
    return Bounds{flat.xMin - bottomFlare, flat.yMin, flat.xMax + bottomFlare, flat.yMax + corners[2].y};
}

void SlidingCard::offer() {
    breath(this, 800, 0.05, transMgr_);
    component::add<component::Button>(*this, {.overScale = 1, .onPress = [this] {
                                                  transMgr_.cancel(this);
                                                  component::disable<component::Button>(*this);
                                                  options_.onPress();
                                              }});
}

}  // namespace ruxi::mini_game
