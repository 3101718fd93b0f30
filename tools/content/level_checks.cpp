#include "level_checks.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "engine/geometry/polygon.h"

using ruxi::Bounds;
using ruxi::Vec2;

namespace content {

namespace {

constexpr int kRoadHeight = 1400, kLevelRun = 200, kShortest = 3000, kLongest = 5000;
constexpr double kRoadTolerance = 0.5, kFar = 1e5, kProbeStep = 10;

// The top of the ground at an x; far below where there is none.
double surfaceAt(const std::vector<PlacedSprite>& sprites, double x) {
    double top = kFar;
    for (const PlacedSprite& sprite : sprites)
        for (const std::vector<Vec2>& outline : sprite.ground)
            for (std::size_t i = 0; i < outline.size(); ++i)
                if (const auto point = ruxi::findIntersection({x, -kFar}, {x, kFar}, outline[i],
                                                              outline[(i + 1) % outline.size()]))
                    top = std::min(top, point->y);
    return top;
}

void checkMark(const std::vector<PlacedSprite>& sprites, int tag, const std::string& owner,
               const std::string& levelName) {
    const bool isThere = std::ranges::count(sprites, tag, &PlacedSprite::tag) > 0;
    if (isThere != (levelName == owner))
        throw std::runtime_error(owner + ", and no other section, has the tag " + std::to_string(tag));
}

}  // namespace

void checkSection(const std::string& levelName, const std::vector<PlacedSprite>& sprites) {
    checkMark(sprites, 1, "levelstart", levelName);
    checkMark(sprites, 2, "levelend", levelName);

    std::optional<Bounds> ground;
    for (const PlacedSprite& sprite : sprites)
        if (!sprite.ground.empty()) ground = sprite.bounds.united(ground.value_or(sprite.bounds));
    if (!ground || ground->width() < kShortest || ground->width() > kLongest)
        throw std::runtime_error("its ground must be " + std::to_string(kShortest) + " to " +
                                 std::to_string(kLongest) + " long");
    for (const PlacedSprite& sprite : sprites)
        if (sprite.bounds.xMin < ground->xMin - kRoadTolerance ||
            sprite.bounds.xMax > ground->xMax + kRoadTolerance)
            throw std::runtime_error("\"" + sprite.name + "\" sticks out beyond the ground");
    for (double inset = 1; inset < kLevelRun; inset += kProbeStep)
        for (const double x : {ground->xMin + inset, ground->xMax - inset})
            if (std::abs(surfaceAt(sprites, x) - kRoadHeight) > kRoadTolerance)
                throw std::runtime_error("at x = " + std::to_string(std::lround(x)) +
                                         " the ground's top is not at y = " + std::to_string(kRoadHeight));
}

}  // namespace content
