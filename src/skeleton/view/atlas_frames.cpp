/*
 * Turns the text of an atlas into pictures that are found by region name. Each page becomes one
 * sheet with a frame for each of its regions, in the same order, so that frame i and region i
 * belong together.
 */
#include "skeleton/view/atlas_frames.h"

#include <utility>

#include "engine/display/image.h"
#include "engine/files/file.h"
#include "lib/system/path_info.h"

namespace ruxi {

namespace {

Ref<Sheet> sheetOf(const AtlasPage& page, const std::string& folder) {
    const std::string path = folder + page.name;
    const std::optional<PictureSize> recorded = recordedSize(path);
    if (!recorded) throw ProgramError("the atlas has no page " + path);
    std::vector<Frame> frames;
    for (const AtlasRegion& region : page.regions) {
        Frame& frame = frames.emplace_back(Frame{region.xy.x, region.xy.y, region.size.x, region.size.y});
        // A turned region lies on its side: 30 by 50 upright takes up 50 by 30 on the page.
        if (region.rotate) std::swap(frame.width, frame.height);
    }
    // The size that the atlas states goes before the recorded one, as the frames are measured in
    // the atlas's units.
    const bool hasSize = page.size && page.size->x > 0 && page.size->y > 0;
    const Vec2 size = hasSize ? *page.size : Vec2{recorded->width, recorded->height};
    return new Sheet(loadTexture(path), std::move(frames), size.x, size.y);
}

}  // namespace

std::optional<AtlasFrames> loadAtlasFrames(const std::string& path) {
    const std::optional<std::string> text = readFile(path, Folder::resource);
    if (!text) return std::nullopt;
    AtlasFrames frames;
    for (const AtlasPage& page : readAtlas(*text)) {
        const Ref<Sheet> sheet = sheetOf(page, pathinfo(path).dirname);
        // Of several regions with one name, the first is kept.
        for (int i = 0; i < sheet->count(); ++i)
            frames.try_emplace(page.regions[i].name, AtlasFrame{page.regions[i], sheet->picture(i)});
    }
    return frames;
}

}  // namespace ruxi
