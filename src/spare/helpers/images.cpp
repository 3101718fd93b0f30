/*
 * Shows resource pictures as a background, a touch target or one frame of a sheet, and saves
 * copies of them. The first three leave their object in the given group, while the copy needs an
 * image only until it is saved.
 */
#include "spare/helpers/images.h"

#include "engine/base/error.h"
#include "engine/display/capture.h"
#include "lib/graphics/pictures.h"
#include "lib/system/screen.h"

namespace ruxi::spare {

Ref<Image> addFullScreenBackground(Group& group, const std::string& path) {
    const Screen area = screen();
    const Ref<Image> background = createIn<Image>(group, path, area.CX, area.CY);
    // Each side is set by itself, so a picture of other proportions is distorted.
    background->setSize(area.RW, area.RH);
    return background;
}

Ref<DisplayObject> newTouchableImage(Group& parent, const std::string& path) {
    constexpr double smallestSide = 170;
    const Ref<Image> image = createIn<Image>(parent, path);
    if (std::min(image->width(), image->height()) >= smallestSide) return image;
    // A picture of 200 by 40 gets an area of 200 by 170. Inserting the image moves it from
    // `parent` into the group, after the rectangle and so in front of it.
    const Ref<Group> group = createIn<Group>(parent);
    const Ref<Rect> area = createIn<Rect>(*group, 0, 0, std::max(image->width(), smallestSide),
                                          std::max(image->height(), smallestSide));
    area->isVisible = false;
    area->isHitTestable = true;
    group->insert(image);
    return group;
}

Ref<Image> createImageFrame(Group& parent, const std::string& frameName, std::string sheetPath,
                            Folder folder) {
    if (sheetPath.ends_with(".json")) sheetPath.erase(sheetPath.rfind('.'));
    const std::optional<SheetInfo> info = getSheetInfo(sheetPath, folder);
    if (!info || !info->frameIndex.contains(frameName))
        throw ProgramError("cannot find the frame " + frameName + " in " + sheetPath);
    const int index = info->frameIndex.at(frameName);
    const Frame& frame = info->sheet->frame(index);
    const Ref<Image> image = createIn<Image>(parent, info->sheet->picture(index), frame.width, frame.height);
    image->name = frameName;
    return image;
}

bool copyResourceImageFile(const std::string& path, const std::string& to, Folder toFolder) {
    const Ref<Image> image = create<Image>(path);
    const bool isSaved = saveObject(*image, to, toFolder);
    // Runs whether or not the file was written, so the helper image does not stay behind.
    image->removeSelf();
    return isSaved;
}

}  // namespace ruxi::spare
