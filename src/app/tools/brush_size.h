#pragma once

namespace ruxi {

// How large a brush gets, as a share of its preset's size, where the slider stands at
// 0 to 1. Outlines stay thin; colours and the eraser get thick.
double brushSizeScale(double sliderValue, bool isOutline);

}  // namespace ruxi
