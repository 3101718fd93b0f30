/*
 * Makes grain that tiles and has evenly spread values. Random numbers are blurred in both
 * directions, with reads that wrap round the edges, and each value then gives way to its rank.
 */
#include "noise.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace content {

namespace {

// Blurs along one direction, round the edge.
void blur(Field& field, double wide, bool down) {
    // The weights are not brought to a sum of one: grain uses only the order of the results, which
    // a common factor leaves alone.
    const double sigma = wide / 2.5;
    const int reach = int(std::ceil(sigma * 3));
    if (reach < 1) return;
    std::vector<double> weights;
    for (int i = -reach; i <= reach; ++i) weights.push_back(std::exp(-i * i / (2 * sigma * sigma)));
    const Field from = field;
    for (int y = 0; y < field.height; ++y) {
        for (int x = 0; x < field.width; ++x) {
            double sum = 0;
            for (int i = -reach; i <= reach; ++i) {
                // % keeps the sign, hence the added width: at width 8, x 0 and i -3 give column 5.
                const int u = down ? x : ((x + i) % field.width + field.width) % field.width;
                const int v = down ? ((y + i) % field.height + field.height) % field.height : y;
                sum += weights[i + reach] * from.at(u, v);
            }
            field.at(x, y) = float(sum);
        }
    }
}

}  // namespace

Field grain(int width, int height, double across, double along, Random& random) {
    Field field(width, height);
    for (float& value : field.values) value = float(random.next());
    blur(field, across, false);
    blur(field, along, true);
    std::vector<int> order(field.values.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::sort(order, {}, [&](int i) { return field.values[i]; });
    // Four values become 0, 0.25, 0.5 and 0.75.
    for (size_t rank = 0; rank < order.size(); ++rank) field.values[order[rank]] = float(rank) / order.size();
    return field;
}

}  // namespace content
