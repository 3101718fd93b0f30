/*
 * Turns a level document into a piece, and single entries of a sheet document into sprites.
 * loadLevel() reads the document, refuses one without layers, and then either builds everything or
 * creates the nodes followed by the paths and physics asked for. The sprite functions look the
 * names up in the scene node and hand a SpriteInfo to LHSprite::spriteWithInfo().
 */
#include "levels/documents/load_level.h"

#include "levels/documents/sheet_cache.h"

namespace ruxi::levels {

Ref<VandemapLoader> loadLevel(const std::string& levelName, const LoadOptions& options) {
    const Ref<VandemapLoader> piece =
        VandemapLoader::initWithContentOfFile(levelName + ".plhs", options.settings);
    if (!piece) return {};
    if (piece->document.layers.empty()) {
        logLine("The level " + piece->levelFile() + " has no layer.");
        return {};
    }
    if (options.isFullBuild) {
        piece->instantiateObjects();
        return piece;
    }
    piece->createAllNodes();
    if (options.startAllPaths) piece->startAllPaths();
    if (options.isPhysics) piece->addPhysics(options.offset.x, options.offset.y);
    return piece;
}

Ref<VandemapLoader> load(const std::string& levelFolder, const std::string& levelName,
                         const LevelPathOptions& options) {
    // The path has to be set before loadLevel(), which gets only the level's name.
    setLevelPath(levelFolder, options);
    return loadLevel(levelName);
}

Ref<LHSprite> createSpriteFromSHDocument(Group& parent, const SheetSprite& names,
                                         const VandemapSettings& settings) {
    return createAnimatedSpriteFromSHDocument(parent, names, {}, settings);
}

Ref<LHSprite> createAnimatedSpriteFromSHDocument(Group& parent, const SheetSprite& names,
                                                 const std::vector<std::string>& animationNames,
                                                 const VandemapSettings& settings) {
    const SHSceneNode& scene = sceneNodeForSHDocument(names.sceneName, settings);
    const SpriteInfo* entry = scene.infoForSpriteNamed(names.spriteName, names.sheetName);
    if (!entry) return {};
    // A copy, because the entry belongs to the scene node and the animations below are meant for
    // this sprite alone.
    SpriteInfo info = *entry;
    for (const std::string& name : animationNames) {
        const AnimationInfo* animation = scene.infoForAnimationNamed(name);
        if (!animation) continue;
        const AnimationUse use{name, names.sceneName, animation->playback};
        // The addresses are compared, not the texts, so only the first list element becomes the
        // main animation, even if its name occurs again. Names that the document lacks are
        // skipped, and no later name moves up to be the main one.
        if (&name == &animationNames.front())
            info.animation = use;
        else
            info.otherAnimations.push_back(use);
    }
    const Ref<LHSprite> sprite = LHSprite::spriteWithInfo(parent, info, settings);
    if (sprite && !animationNames.empty()) sprite->prepareAnimationNamed(animationNames.front());
    return sprite;
}

}  // namespace ruxi::levels
