/*
 * Holds the settings that level loads fall back on, and turns image names into paths and sizes.
 * The setters change one shared `defaults`, which levelSettings() hands out by reference, so a
 * later setter call shows through a reference already held. Choosing an image goes through
 * sizeForImageFile(), which loads the texture to measure it and remembers the result.
 */
#include "levels/documents/level_settings.h"

#include <map>

#include "engine/draw/texture.h"
#include "engine/files/file.h"
#include "lib/system/path_info.h"

namespace ruxi::levels {

namespace {

VandemapSettings defaults;

}  // namespace

std::string VandemapSettings::imageFileWithFolder(const std::string& name) const {
    return imagesSubfolder.empty() ? name : imagesSubfolder + "/" + name;
}

std::string VandemapSettings::captureFile(const std::string& name) const {
    return pathinfo(imagesSubfolder).dirname + "zcapture/" + name;
}

const VandemapSettings& levelSettings() {
    return defaults;
}

void setLevelPath(const std::string& levelFolder, const LevelPathOptions& options) {
    // Assigns a whole new object, so resourceDir also goes back to its default. A group has to be
    // set after the path.
    defaults = {.levelsSubfolder = levelFolder,
                .imagesSubfolder = options.spritesPath.value_or(levelFolder + "/sprites"),
                .dynamicLoad = options.dynamicLoad};
}

void setDirectorGroup(Ref<Group> group) {
    defaults.directorGroup = std::move(group);
}

void addToDirectorGroup(const Ref<DisplayObject>& object) {
    if (object && defaults.directorGroup) defaults.directorGroup->insert(object);
}

int newSpriteNumber() {
    static int newSpriteCreated = 0;
    return ++newSpriteCreated;
}

Vec2 convertRatio() {
    return {1, 1};
}

std::optional<Vec2> sizeForImageFile(const std::string& file, const VandemapSettings& settings) {
    // Failures are not stored, so a missing file is looked for again at the next call, while a
    // size once read stays for the whole program.
    static std::map<std::pair<Folder, std::string>, Vec2> sizes;
    const std::pair key(settings.resourceDir, file);
    if (const auto known = sizes.find(key); known != sizes.end()) return known->second;
    if (!fileExists(file, settings.resourceDir)) return std::nullopt;
    const Ref<Texture> texture = loadTexture(file, settings.resourceDir);
    if (texture->isBroken()) return std::nullopt;
    return sizes[key] = {static_cast<double>(texture->pixelWidth()),
                         static_cast<double>(texture->pixelHeight())};
}

ImageChoice correctedImageFileAndTextureRect(const std::string& file, bool enableRetina,
                                             const VandemapSettings& settings) {
    const std::string plain = settings.imageFileWithFolder(file);
    if (!enableRetina) return {plain, 1};
    // Without a dot rfind() gives npos, which min() turns into the end: "tree.png" becomes
    // "tree-hd.png", and "tree" becomes "tree-hd".
    const std::string variant = std::string(plain).insert(std::min(plain.rfind('.'), plain.size()), "-hd");
    if (sizeForImageFile(variant, settings)) return {variant, 2};
    // When neither file can be read, the plain path still comes back, with ratio 2.
    return {plain, sizeForImageFile(plain, settings) ? 1 : 2};
}

}  // namespace ruxi::levels
