#pragma once

#include <array>

namespace ruxi {

// How large a brush gets, as a share of its preset's size, where the slider stands at
// 0 to 1. Outlines stay thin; colours and the eraser get thick.
double brushSizeScale(double sliderValue, bool isOutline);
// The same from any table: a scale for each of the six stretches of the slider.
using BrushSizeTable = std::array<double, 6>;
double brushSizeScale(double sliderValue, const BrushSizeTable& table);

}  // namespace ruxi
