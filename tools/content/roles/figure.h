#pragma once

#include <map>
#include <string>
#include <vector>

#include "../pictures.h"
#include "crayon.h"
#include "role.h"

namespace content {

// A character as it is put together: its parts, each with a picture about its middle.
struct Figure {
    struct Piece {
        Point middle;         // in the drawing; y points down
        Size size;            // of the picture
        Recording recording;  // of drawn parts
    };
    int number = 0;
    std::map<std::string, Piece> pieces;  // by bone
    Point root;                           // the figure's middle

    const Piece& at(const std::string& bone) const { return pieces.at(bone); }
};
Figure buildFigure(const Role& role, const Character& character, const HouseStyle& style);

struct Placement {
    std::string attachment;
    Point middle;  // from the root
    Size size;
};
// A mixture, back to front: part i comes from figure choice[i]. Everything lies where the program puts it
// when it exchanges the parts of the first figure one by one.
std::vector<Placement> mix(const Role& role, const std::vector<Figure>& figures,
                           const std::vector<int>& choice);

// The box around all pictures, from the root.
struct Extent {
    double left = 0, top = 0, right = 0, bottom = 0;
    double width() const { return right - left; }
    double height() const { return bottom - top; }
};
Extent extentOf(const std::vector<Placement>& placements);

}  // namespace content
