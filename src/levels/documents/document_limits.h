#pragma once

namespace ruxi::levels {

// In a level document a number beyond this, either way, counts as damaged and is read as 0.
inline constexpr double largestNumber = 1e6;

}  // namespace ruxi::levels
