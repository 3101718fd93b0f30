/*
 * Draws numbers and ids from one 64-bit engine. Everything advances the same engine, so after
 * seeding, a run repeats only if the draws come in the same order.
 */
#include "engine/base/random.h"

#include <string_view>

namespace ruxi {

namespace {

std::string idOf(Random& random, std::string_view signs, int length) {
    std::string id;
    for (int i = 0; i < length; ++i) id += signs[random.whole(0, static_cast<int>(signs.size()) - 1)];
    return id;
}

}  // namespace

double Random::share() {
    // The upper 53 bits, as many as a double holds exactly, times 2^-53: at most 1 - 2^-53, never
    // 1.
    return static_cast<double>(engine_() >> 11) * 0x1p-53;
}

double Random::between(double low, double high) {
    return low + (high - low) * share();
}

int Random::whole(int low, int high) {
    // The standard distribution is undefined for a reversed range.
    if (high < low)
        throw ProgramError("no whole number lies between " + std::to_string(low) + " and " +
                           std::to_string(high));
    return std::uniform_int_distribution<int>(low, high)(engine_);
}

std::string Random::id(int length) {
    return idOf(*this, "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789", length);
}

std::string Random::hexId() {
    return idOf(*this, "0123456789abcdef", 32);
}

Random& random() {
    static Random generator;
    return generator;
}

}  // namespace ruxi
