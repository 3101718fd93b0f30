#include "app/tools/brush_size.h"

#include <algorithm>
#include <iterator>

#include "lib/config/app.h"

namespace ruxi {

double brushSizeScale(double sliderValue, bool isOutline) {
    struct Step {
        double upTo, outline, color;
    };
    static constexpr Step steps[] = {{0.3, 0.25, 0.5}, {0.6, 0.25, 0.7}, {0.9, 0.25, 1},
                                     {1.2, 0.4, 1.25}, {1.5, 0.5, 1.5},  {1.875, 0.6, 1.7}};
    constexpr double smallest = 0.025;
    const double place = sliderValue * 1.75 + 0.025;
    const Step* step = std::ranges::find_if(steps, [place](const Step& each) { return place <= each.upTo; });
    if (step == std::end(steps)) --step;
    return std::max(smallest, (isOutline ? step->outline : step->color) * app().config.max_brush_scale);
}

}  // namespace ruxi
