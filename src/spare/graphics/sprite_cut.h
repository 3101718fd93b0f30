#pragma once

#include <optional>
#include <string>

#include "engine/display/image.h"

namespace ruxi::spare {

// An image of the one frame of a sheet.
class SpriteCut : public Image {
  public:
    explicit SpriteCut(const Ref<Sheet>& sheet)
        : Image(sheet->picture(0), sheet->frame(0).width, sheet->frame(0).height), sheetInfo(sheet) {}

    const Ref<Sheet> sheetInfo;

    Ref<SpriteCut> clone(Group& parent) const { return createIn<SpriteCut>(parent, sheetInfo); }
};

struct CutRect {
    double x = 0, y = 0;
    std::optional<double> width, height;  // those of the frame's own picture
};

// Cuts a rectangle out of a resource picture. `framePath` is the picture of that frame alone: a
// sheet that is smaller counts as being that large. Throws when either has no recorded size.
Ref<SpriteCut> createSpriteCut(Group& parent, const std::string& sheetPath, const std::string& framePath,
                               const CutRect& rect);

}  // namespace ruxi::spare
