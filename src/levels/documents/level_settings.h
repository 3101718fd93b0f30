#pragma once

#include <optional>
#include <string>

#include "engine/base/geometry.h"
#include "engine/display/group.h"
#include "engine/files/folders.h"

namespace ruxi::levels {

// Where one load finds its files, and how it makes its sprites.
struct VandemapSettings {
    std::string levelsSubfolder = "assets/levels";
    std::string imagesSubfolder = "assets/levels/sprites";  // images and sheet documents
    Folder resourceDir = Folder::resource;
    // Layers record their sprites instead of making them.
    bool dynamicLoad = false;
    Ref<Group> directorGroup;  // where addToDirectorGroup() puts objects; setLevelPath() takes it away

    std::string imageFileWithFolder(const std::string& name) const;
    // Where a captured sheet document of this name would lie: in "zcapture" beside the images folder.
    std::string captureFile(const std::string& name) const;
};

// What a load takes unless it is given others.
const VandemapSettings& levelSettings();

struct LevelPathOptions {
    std::optional<std::string> spritesPath;  // default: "sprites" in the level folder
    bool dynamicLoad = false;
};
void setLevelPath(const std::string& levelFolder, const LevelPathOptions& options = {});

void setDirectorGroup(Ref<Group> group);
// Does nothing without an object or a group.
void addToDirectorGroup(const Ref<DisplayObject>& object);

// Counts the sprites that ask for a number, from 1.
int newSpriteNumber();
// Pixels for one unit: always 1.
Vec2 convertRatio();

// The size of an image in pixels; nothing when it cannot be read.
std::optional<Vec2> sizeForImageFile(const std::string& file,
                                     const VandemapSettings& settings = levelSettings());

struct ImageChoice {
    std::string path;
    int ratio = 1;  // pixels for one unit
};
// Chooses between "name.png" and its variant "name-hd.png" in the images folder.
ImageChoice correctedImageFileAndTextureRect(const std::string& file, bool enableRetina = true,
                                             const VandemapSettings& settings = levelSettings());

}  // namespace ruxi::levels
