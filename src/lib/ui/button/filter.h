#pragma once

namespace ruxi {

// Decides which of several buttons held at once cancel each other: the first one released wins.
// Two buttons of one group conflict when its number is positive, and never when it is negative;
// all others by their bits, at first each with each.
struct Filter {
    int groupIndex = 0;
    unsigned categoryBits = 1;
    unsigned maskBits = 0xFFFF;

    bool checkConflict(const Filter& other) const {
        if (groupIndex == other.groupIndex && groupIndex != 0) return groupIndex > 0;
        return (maskBits & other.categoryBits) != 0 && (categoryBits & other.maskBits) != 0;
    }
};

}  // namespace ruxi
