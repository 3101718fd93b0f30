/*
 * Moves both pictures into a new fill; colour, shift and scale keep their defaults.
 */
#include "engine/draw/fill.h"

namespace ruxi {

Fill Fill::composite(Picture first, Picture second, Effect effect) {
    Fill fill(std::move(first));
    fill.second = std::move(second);
    fill.effect = effect;
    return fill;
}

}  // namespace ruxi
