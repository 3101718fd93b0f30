#pragma once

#include <memory>
#include <span>

#include "engine/display/object.h"
#include "engine/draw/fill.h"

namespace ruxi::physics {

namespace detail {
class LiquidState;
}

inline constexpr int dropBudget = 6000;  // of all liquids together

struct LiquidOptions {
    Picture picture;          // of every drop
    double radius = 5;        // physical; at least 2
    double imageRadius = 11;  // drawn
    double gravityScale = 1;
    double density = 1;  // kg per square metre
    double viscousStrength = 0.25, dampingStrength = 1, pressureStrength = 0.05;
    double powderStrength = 0.5;  // without effect: all liquids are water with surface tension
};

struct DropStyle {
    Colour colour;
    double lifetime = 0;  // seconds; 0 is endless
};

// Drops that flow, in the frame of the bodies. They collide with every solid fixture, whatever its filter,
// and push dynamic bodies. They move in the world's step, and are drawn in one call. A dynamic body with
// joints, such as a car, holds back only a low wave: the rest passes beside it.
//
// At rest the liquid falls asleep, together with what floats in it, until a body moves in it. A drop that
// has fallen 4000 units below its birth is gone.
class Liquid : public DisplayObject {
  public:
    using Options = LiquidOptions;
    explicit Liquid(const LiquidOptions& options = {});
    ~Liquid() override;

    // Freezes the drops and what floats in them.
    bool isPaused = false;

    // Fills a box with drops at rest, 0.75 diameters apart, except where a solid is. A box that is too
    // large for the budget gets a coarser grid, and an empty liquid larger drops to match.
    void fill(const Bounds& box, const DropStyle& style = {});
    // With the budget full, the oldest drop that was made this way makes room. Without one nothing happens.
    void drop(Vec2 place, Vec2 velocity, const DropStyle& style = {});

    std::span<const Vec2> drops() const;  // the oldest first
    bool isAsleep() const;
    // Changes whenever the drops do.
    long version() const;

    // Around the pictures of the drops; nothing without any.
    std::optional<Bounds> localBounds() const override;
    bool covers(Vec2) const override { return false; }
    const char* kind() const override { return "liquid"; }

  private:
    void draw(Painter& painter) override;
    void onRemove() override;

    Fill look_;
    std::unique_ptr<detail::LiquidState> state_;
};

int dropCount();  // of all liquids

}  // namespace ruxi::physics
