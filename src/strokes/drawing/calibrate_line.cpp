#include "strokes/drawing/calibrate_line.h"

#include "lib/system/screen.h"

namespace ruxi {

namespace {

constexpr double edgeWidth = 8;

}  // namespace

CalibrateLine::CalibrateLine()
    : Rect(screen().CX - edgeWidth, 0, screen().RW + 4 * edgeWidth, screen().RH - edgeWidth) {
    setFillColor(Colour::fromHex("#ffffff88"));
    strokeColour = Colour::fromHex("#fc4b3bdd");
    strokeWidth = edgeWidth;
}

void CalibrateLine::placeUnder(const DisplayObject& picture, Group& parent) {
    parent.insert(this);
    y = picture.contentBounds().yMax + contentHeight() / 2;
}

}  // namespace ruxi
