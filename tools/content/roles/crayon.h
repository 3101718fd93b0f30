#pragma once

#include <string>
#include <vector>

#include "role.h"

namespace content {

// One movement of a crayon, as recordings keep it.
struct CrayonStroke {
    struct Place {
        int x = 0, y = 0;
    };
    std::vector<Place> places;
    int width = 0;
    double red = 0, green = 0, blue = 0;
    const char* brush = "";
};

// A body part as a hand draws it. Places count from the middle of all strokes.
struct Recording {
    std::vector<std::vector<CrayonStroke>> outline;  // a list for each step of the lesson
    std::vector<CrayonStroke> colour;
    Point middle;                       // in the drawing
    int halfWidth = 0, halfHeight = 0;  // of the box around all places

    int width() const { return 2 * halfWidth + 16; }  // of its picture
    int height() const { return 2 * halfHeight + 16; }
    std::string toJson() const;
};

// Draws a part with crayons: lines tremble a little, areas are coloured to and fro. `name` seeds
// the randomness.
Recording drawWithCrayons(const BoneArt& art, const std::string& name, const HouseStyle& style);

}  // namespace content
