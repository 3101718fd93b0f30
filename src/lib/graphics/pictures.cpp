#include "lib/graphics/pictures.h"

#include "engine/base/error.h"
#include "engine/display/group.h"
#include "lib/storage/data_manager.h"

namespace ruxi {

namespace {

constexpr double frameTime = 100;  // ms of an animated sticker

std::string withoutEnding(const std::string& path) {
    return path.ends_with(".png") ? path.substr(0, path.size() - 4) : path;
}

SheetFile readSheet(const Json& json) {
    const Json& sheet = json.at("sheet");
    SheetFile file{{}, sheet.at("sheetContentWidth"), sheet.at("sheetContentHeight"), {}};
    for (const Json& frame : sheet.at("frames"))
        file.frames.push_back({frame.at("x"), frame.at("y"), frame.at("width"), frame.at("height")});
    if (!json.contains("frameIndex")) return file;
    const int count = static_cast<int>(file.frames.size());
    for (const auto& [name, number] : json["frameIndex"].items())
        if (const int index = number.get<int>() - 1; index >= 0 && index < count)
            file.frameIndex[name] = index;
    return file;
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

std::optional<SheetFile> readSheetFile(const std::string& path, Folder folder) {
    const std::string file = withoutEnding(path) + ".json";
    const std::optional<Json> json = Data.loadJson(file, folder);
    if (!json) return std::nullopt;
    try {
        return readSheet(*json);
    } catch (const Json::exception&) {
        reportError("the sheet " + file + " makes no sense");
        return std::nullopt;
    }
}

std::optional<SheetInfo> getSheetInfo(const std::string& path, Folder folder) {
    std::optional<SheetFile> file = readSheetFile(path, folder);
    if (!file) return std::nullopt;
    const Ref<Texture> texture = loadTexture(withoutEnding(path) + ".png", folder);
    return SheetInfo{new Sheet(texture, std::move(file->frames), file->width, file->height),
                     std::move(file->frameIndex)};
}

Ref<Sprite> newSprite(Group& parent, const std::string& path) {
    const std::optional<SheetInfo> info = getSheetInfo(path);
    if (!info) throw ProgramError("cannot find the sprite " + path);
    const int count = info->sheet->count();
    return createIn<Sprite>(parent, info->sheet,
                            std::vector<Sequence>{{.count = count, .time = count * frameTime}});
}

}  // namespace ruxi
