#include "strokes/line/stamping.h"

#include <cmath>

namespace ruxi {

namespace {

// Angles as stamps have them.
constexpr double fullTurn = 65536, aDegree = fullTurn / 360;

double drawn(const StepRange& range, Random& random) {
    return random.whole(range.low, range.high) * range.step;
}

int frameCount(const StampBatch& batch) {
    return batch.sheet ? batch.sheet->count() : 1;
}

int randomFrame(const StampBatch& batch, Random& random) {
    const int count = frameCount(batch);
    return count > 1 ? random.whole(0, count - 1) : 0;
}

// Both of these run for every dab; as calls they would take half as long again.

// From a sample to the next one; at the end of the line from the one before.
inline Vec2 direction(std::span<const Vec2> samples, std::size_t index, Vec2 centre) {
    if (index + 1 < samples.size()) return samples[index + 1] - centre;
    return index > 0 ? centre - samples[index - 1] : Vec2{};
}

// atan2 would take most of the time of a dab; this is quick, and right to a
// thousandth of a degree.
inline double turnOf(Vec2 way) {
    const double x = std::abs(way.x), y = std::abs(way.y), longer = std::max(x, y);
    if (longer == 0) return 0;
    const double z = std::min(x, y) / longer, z2 = z * z;
    const double angle =
        z * (0.999866 + z2 * (-0.3302995 + z2 * (0.180141 + z2 * (-0.085133 + z2 * 0.0208351)))) *
        (fullTurn / (2 * pi));
    const double upright = y > x ? fullTurn / 4 - angle : angle;
    const double right = way.x < 0 ? fullTurn / 2 - upright : upright;
    return way.y < 0 ? -right : right;
}

// Pushes a dab across the line, `reach` units at most for each step of jitter.
Vec2 spread(std::span<const Vec2> samples, std::size_t index, int reach, const StepRange& jitter,
            Random& random) {
    const Vec2 centre = samples[index], way = direction(samples, index, centre);
    const double offset = random.whole(-reach, reach) * drawn(jitter, random);
    const double length = std::sqrt(dot(way, way));
    if (length == 0) return centre;
    return {centre.x + way.y / length * offset, centre.y - way.x / length * offset};
}

}  // namespace

StampBatch stampsAlong(const BaseBrush& brush, std::span<const Vec2> samples, Random& random) {
    StampBatch batch = brush.newStamps(random);
    const double half = brush.dabSize() * 0.5;
    const RandomSpread beside = brush.randomSpread.value_or(RandomSpread{});
    const int rounds = std::max(beside.amount, 0);
    const int reach = static_cast<int>(roundHalfUp(beside.size.value_or(half) * beside.percentage));
    Stamp dab = Stamp::make({}, half, 0, 0, brush.colorChange ? Colour() : brush.dabColour());
    const int commonFrame = brush.colorChange ? randomFrame(batch, random) : 0;

    batch.stamps.reserve(samples.size() * static_cast<std::size_t>(rounds));
    for (int round = 0; round < rounds; ++round) {
        for (std::size_t i = 0; i < samples.size(); ++i) {
            if (brush.randomSize || brush.colorChange) {
                const double size = brush.randomSize ? half * drawn(*brush.randomSize, random) : half;
                dab = Stamp::make({}, size, 0, 0, brush.dabColour());
            }
            const Vec2 centre =
                brush.randomSpread ? spread(samples, i, reach, beside.jitter, random) : samples[i];
            double angle = 0;
            if (brush.trackDirection) {
                angle = turnOf(direction(samples, i, centre));
            } else if (brush.randomDirection) {
                angle = random.whole(-180, 180) * aDegree;
            }
            dab.x = static_cast<float>(centre.x);
            dab.y = static_cast<float>(centre.y);
            dab.angle = static_cast<std::uint16_t>(static_cast<int>(angle + fullTurn + 0.5));
            dab.frame =
                static_cast<std::uint16_t>(brush.colorChange ? commonFrame : randomFrame(batch, random));
            batch.stamps.push_back(dab);
        }
    }
    return batch;
}

StampBatch stampAt(const BaseBrush& brush, Vec2 place, Random& random) {
    StampBatch batch = brush.newStamps(random);
    const double angle = brush.randomDirection ? random.between(-180, 181) : 0;
    batch.stamps.push_back(
        Stamp::make(place, brush.dabSize() * 0.5, angle, randomFrame(batch, random), brush.dabColour()));
    return batch;
}

}  // namespace ruxi
