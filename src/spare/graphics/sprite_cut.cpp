/*
 * Makes a sheet of one frame from a rectangle of a picture, and an image that shows it. Both
 * pictures need a recorded size, which is checked before the texture is loaded.
 */
#include "spare/graphics/sprite_cut.h"

#include "lib/system/logger.h"

namespace ruxi::spare {

Ref<SpriteCut> createSpriteCut(Group& parent, const std::string& sheetPath, const std::string& framePath,
                               const CutRect& rect) {
    const std::optional<PictureSize> sheet = recordedSize(sheetPath), own = recordedSize(framePath);
    if (!sheet || !own) throw ProgramError("cannot find the picture " + (sheet ? framePath : sheetPath));
    const auto raised = [&](double sheetSide, double frameSide) {
        // A frame 300 wide on a sheet of 256 is logged, and the sheet then counts as 300 wide.
        if (frameSide > sheetSide)
            Log.debug("SPRITE_CUT Error! " + framePath + " is bigger than " + sheetPath);
        return std::max(sheetSide, frameSide);
    };
    const Frame frame{rect.x, rect.y, rect.width.value_or(own->width), rect.height.value_or(own->height)};
    const Ref<Sheet> cut = new Sheet(loadTexture(sheetPath), {frame}, raised(sheet->width, own->width),
                                     raised(sheet->height, own->height));
    return createIn<SpriteCut>(parent, cut);
}

}  // namespace ruxi::spare
