#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/image.h"

namespace ruxi {

// What the program does with resource pictures beyond showing them.

// Covers a shape with a picture at its recorded size, again and again. A shape
// that shows this picture keeps it as it is, also when its size has changed.
void repeatFill(Shape& shape, const std::string& path);

// What the JSON file beside the picture of a sheet tells.
struct SheetFile {
    std::vector<Frame> frames;
    double width = 0, height = 0;                        // that the frames refer to
    std::map<std::string, int, std::less<>> frameIndex;  // from 0
};
// By the path of the picture, with or without ".png". Nothing when there is no such
// file, or it is invalid.
std::optional<SheetFile> readSheetFile(const std::string& path, Folder folder = Folder::resource);

// A sheet and the names of its frames.
struct SheetInfo {
    Ref<Sheet> sheet;
    std::map<std::string, int, std::less<>> frameIndex;  // from 0
};

std::optional<SheetInfo> getSheetInfo(const std::string& path, Folder folder = Folder::resource);

// An animated sticker: plays all frames of a sheet, over and over.
Ref<Sprite> newSprite(Group& parent, const std::string& path);

}  // namespace ruxi
