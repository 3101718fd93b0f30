#pragma once

#include "levels/documents/infos.h"
#include "levels/documents/level_settings.h"

namespace ruxi::levels {

// A sheet document with the image sheets made from it. A lookup that fails writes a console line and
// returns null. A document that was not found is an empty one.
class SHSceneNode {
  public:
    SHSceneNode(std::string name, VandemapSettings settings);

    const SheetEntry* infoForSheetNamed(const std::string& sheetName) const;
    // The same for those who need its frames: a sheet without any counts as missing.
    const SheetEntry* sheetOptionsForImageNamed(const std::string& sheetName) const;
    const SpriteInfo* infoForSpriteNamed(const std::string& spriteName, const std::string& sheetName) const;
    const AnimationInfo* infoForAnimationNamed(const std::string& animationName) const;
    // The frames of a sheet over an image of the images folder, made once. An image that cannot be
    // loaded is not tried again.
    Ref<Sheet> getSheet(const std::string& sheetName, const std::string& image);
    // The level was captured as a whole, so single pictures of this document are not shown.
    bool isCaptured() const { return isCaptured_; }

  private:
    Ref<Sheet> makeSheet(const SheetEntry& entry, const std::string& image) const;

    std::string name_;
    VandemapSettings settings_;
    bool isCaptured_;
    SheetDocument document_;
    std::map<std::pair<std::string, std::string>, Ref<Sheet>> sheets_;
};

// Reads a document at the first request. It and all that it returns stay until clearSheets().
SHSceneNode& sceneNodeForSHDocument(const std::string& name,
                                    const VandemapSettings& settings = levelSettings());
// Sprites that exist keep their pictures.
void clearSheets();
// The same, and all that lib/graphics/texture_cache.h keeps.
void clearTextures();

}  // namespace ruxi::levels
