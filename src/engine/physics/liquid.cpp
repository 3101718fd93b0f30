/*
 * Forwards a display object's calls to the state that simulates its drops, and paints each drop as
 * a box with the shared picture and its own colour.
 */
#include "engine/physics/liquid.h"

#include "engine/draw/painter.h"
#include "engine/physics/inner/liquid_state.h"

namespace ruxi::physics {

Liquid::Liquid(const LiquidOptions& options)
    : look_(options.picture), state_(std::make_unique<detail::LiquidState>(*this, options)) {}

Liquid::~Liquid() = default;

void Liquid::fill(const Bounds& box, const DropStyle& style) {
    // A removed liquid takes no new drops, so what onRemove() cleared isn't filled again.
    if (!isRemoved()) state_->fill(box, style);
}

void Liquid::drop(Vec2 place, Vec2 velocity, const DropStyle& style) {
    if (!isRemoved()) state_->drop(place, velocity, style);
}

std::span<const Vec2> Liquid::drops() const {
    return state_->places();
}

bool Liquid::isAsleep() const {
    return state_->isAsleep();
}

long Liquid::version() const {
    return state_->version();
}

std::optional<Bounds> Liquid::localBounds() const {
    if (drops().empty()) return {};
    // The margin is the drawn radius, the same that draw() uses, so the box holds whole pictures
    // and not just centres.
    return liquid::widened(state_->bounds(), state_->imageRadius());
}

void Liquid::draw(Painter& painter) {
    const double radius = state_->imageRadius();
    // The index runs along with the places, so colourOf() must count the drops in the same order.
    for (std::size_t i = 0; const auto [x, y] : drops())
        painter.box(look_, state_->colourOf(i++), {x - radius, y - radius, x + radius, y + radius});
}

void Liquid::onRemove() {
    state_->clear();
    look_ = {};
}

}  // namespace ruxi::physics
