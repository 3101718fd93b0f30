#include "strokes/drawing/calibrate_line.h"

#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr double border = 8;

}  // namespace

CalibrateLine::CalibrateLine()
    : Rect(screen().CX - border, 0, screen().RW + 4 * border, screen().RH - border) {
    setFillColor(Colour::fromHex("#ffffff88"));
    strokeColour = Colour::fromHex("#fc4b3bdd");
    strokeWidth = border;
}

void CalibrateLine::placeUnder(const DisplayObject& picture, Group& parent) {
    parent.insert(this);
    y = picture.contentBounds().yMax + contentHeight() / 2;
}

}  // namespace ruxi
