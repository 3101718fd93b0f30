#include "app/tools/brush_size.h"

#include <algorithm>

#include "lib/config/app.h"

namespace ruxi {

double brushSizeScale(double sliderValue, bool isOutline) {
    constexpr BrushSizeTable outline{0.25, 0.25, 0.25, 0.4, 0.5, 0.6}, color{0.5, 0.7, 1, 1.25, 1.5, 1.7};
    return brushSizeScale(sliderValue, isOutline ? outline : color);
}

double brushSizeScale(double sliderValue, const BrushSizeTable& table) {
    constexpr std::array limits{0.3, 0.6, 0.9, 1.2, 1.5};  // the last stretch has none
    constexpr double smallest = 0.025;
    const double place = sliderValue * 1.75 + 0.025;
    const auto stretch = std::ranges::lower_bound(limits, place) - limits.begin();
    return std::max(smallest, table[stretch] * app().config.max_brush_scale);
}

}  // namespace ruxi
