/*
 * Keeps an effect's values in one flat array of sixteen numbers, in the order its definition lists
 * them, and finds a value's place by name at each access.
 */
#include "engine/draw/effect.h"

#include <algorithm>
#include <span>

#include "engine/draw/effect_table.h"

namespace ruxi {

namespace {

struct Slot {
    std::size_t first = 0, count = 0;
};

// Adds up the lengths before the name: in rounded_rect, stroke_corner follows three values of four
// numbers, so it starts at 12 and counts 2. An unknown name counts 0.
Slot slotOf(const EffectDefinition* definition, std::string_view name) {
    std::size_t first = 0;
    if (!definition) return {};
    for (const EffectValue& value : definition->values) {
        if (value.name == name) return {first, value.start.size()};
        first += value.start.size();
    }
    return {};
}

}  // namespace

Effect::Effect(std::string_view name) : definition_(findEffect(name)) {
    if (!definition_) return;
    auto place = values_.begin();
    for (const EffectValue& value : definition_->values) place = std::ranges::copy(value.start, place).out;
}

std::string Effect::name() const {
    return definition_ ? std::string(definition_->name) : std::string();
}

void Effect::set(std::string_view value, double number) {
    set(value, {number});
}

void Effect::set(std::string_view value, std::initializer_list<double> numbers) {
    const Slot slot = slotOf(definition_, value);
    // Surplus numbers are dropped; too few leave the rest as they were.
    std::copy_n(numbers.begin(), std::min(slot.count, numbers.size()), values_.begin() + slot.first);
}

double& Effect::value(std::string_view value) {
    // Shared by all unknown names, so what is read from it means nothing.
    static double unused;
    const Slot slot = slotOf(definition_, value);
    return slot.count ? values_[slot.first] : unused;
}

}  // namespace ruxi
