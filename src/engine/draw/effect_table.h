#pragma once

#include <string_view>
#include <vector>

namespace ruxi {

// A value of an effect: one number or up to four, side by side.
struct EffectValue {
    std::string_view name;
    std::vector<double> start;
};

// An effect as its author writes it: the body of a function of (u, v) that gives
// a premultiplied colour. At hand are
//   S(p), S2(p)  the picture and the second picture at a point
//   R(p)         the picture repeated without end; needs `repeats`
//   texel        the size of one texel of the picture
//   T            the engine's clock in seconds
// and the values by their names.
struct EffectDefinition {
    std::string_view name;
    std::vector<EffectValue> values;
    std::string_view source;
    bool readsTime = false;  // all the time: while it is shown, every tick repaints the screen
    int repeats = -1;        // the place among the values of how often the picture repeats across and down
};

// Nothing when there is no effect of that name.
const EffectDefinition* findEffect(std::string_view name);
const std::vector<EffectDefinition>& allEffects();

// Shows the picture alone, and nothing from beside it.
const EffectDefinition& framedPicture();

}  // namespace ruxi
