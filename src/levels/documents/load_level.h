#pragma once

#include "levels/documents/vandemap_loader.h"

namespace ruxi::levels {

struct LoadOptions {
    VandemapSettings settings = levelSettings();
    Vec2 offset;             // for `isPhysics`
    bool isPhysics = false;  // addPhysics() at once
    bool startAllPaths = false;
    // Gravity, background, bodies, joints, parallax, paths and boundaries, in place of the three above.
    bool isFullBuild = false;
};

// Loads "<levelName>.plhs" as a piece on top of the stage: its nodes, and what the options ask for.
// Null, with a console line, for a document that is missing, foreign or without a layer.
Ref<VandemapLoader> loadLevel(const std::string& levelName, const LoadOptions& options = {});
// The nodes alone, after setLevelPath() of that folder.
Ref<VandemapLoader> load(const std::string& levelFolder, const std::string& levelName,
                         const LevelPathOptions& options = {});

// Names one sprite of a sheet document.
struct SheetSprite {
    std::string spriteName, sheetName, sceneName;
};
// A sprite that belongs to no piece. Null, with a console line, when there is none of these names.
Ref<LHSprite> createSpriteFromSHDocument(Group& parent, const SheetSprite& names,
                                         const VandemapSettings& settings = levelSettings());
// The same with animations of that document, played as it says. The first is prepared, and paused.
Ref<LHSprite> createAnimatedSpriteFromSHDocument(Group& parent, const SheetSprite& names,
                                                 const std::vector<std::string>& animationNames,
                                                 const VandemapSettings& settings = levelSettings());

}  // namespace ruxi::levels
