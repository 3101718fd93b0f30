#include "lib/graphics/pictures.h"

#include "engine/base/error.h"
#include "engine/display/group.h"
#include "lib/collections/data_manager.h"

namespace ruxi {

namespace {

constexpr double frameTime = 100;  // ms of an animated sticker

// The JSON file of a sheet, checked.
SheetInfo readSheet(const Json& json, const Ref<Texture>& texture) {
    const Json& sheet = json.at("sheet");
    std::vector<Frame> frames;
    for (const Json& frame : sheet.at("frames"))
        frames.push_back({frame.at("x"), frame.at("y"), frame.at("width"), frame.at("height")});
    const int count = static_cast<int>(frames.size());
    SheetInfo info{
        new Sheet(texture, std::move(frames), sheet.at("sheetContentWidth"), sheet.at("sheetContentHeight")),
        {}};
    if (!json.contains("frameIndex")) return info;
    for (const auto& [name, number] : json["frameIndex"].items())
        if (const int index = number.get<int>() - 1; index >= 0 && index < count)
            info.frameIndex[name] = index;
    return info;
}

}  // namespace

void repeatFill(Shape& shape, const std::string& path) {
    const std::optional<PictureSize> size = recordedSize(path);
    if (!size) throw ProgramError("cannot find [" + path + "] in image info data");
    const Picture picture = path;
    if (shape.fill.picture == picture && shape.fill.effect.name() == "tiling") return;
    shape.fill = picture;
    shape.fill.effect = "tiling";
    shape.fill.effect.set("tilingX", shape.width() / size->width);
    shape.fill.effect.set("tilingY", shape.height() / size->height);
}

std::optional<SheetInfo> getSheetInfo(const std::string& path, Folder folder) {
    const std::string bare = path.ends_with(".png") ? path.substr(0, path.size() - 4) : path;
    const std::optional<Json> json = Data.loadJson(bare + ".json", folder);
    if (!json) return std::nullopt;
    try {
        return readSheet(*json, loadTexture(bare + ".png", folder));
    } catch (const Json::exception&) {
        reportError("the sheet " + bare + ".json makes no sense");
        return std::nullopt;
    }
}

Ref<Sprite> newSprite(Group& parent, const std::string& path) {
    const std::optional<SheetInfo> info = getSheetInfo(path);
    if (!info) throw ProgramError("cannot find the sprite " + path);
    const int count = info->sheet->count();
    return createIn<Sprite>(parent, info->sheet,
                            std::vector<Sequence>{{.count = count, .time = count * frameTime}});
}

}  // namespace ruxi
