/*
 * Keeps parsed sheet documents and the image sheets cut from them, so that a document is read and
 * an image is framed once and then shared. sceneNodeForSHDocument looks in a process-wide map and
 * builds a SHSceneNode on a miss; its constructor finds the text and parses it. The lookups then
 * answer from that parsed document, and getSheet joins an entry's frames with a texture and stores
 * the result in the node. Clearing the map destroys the nodes, and with them the entries that the
 * lookups pointed to.
 */
#include "levels/documents/sheet_cache.h"

#include "engine/files/file.h"
#include "levels/documents/document_reader.h"
#include "lib/graphics/texture_cache.h"
#include "lib/system/path_info.h"

namespace ruxi::levels {

namespace {

// By base folder, images folder and name.
using Scenes = std::map<std::tuple<Folder, std::string, std::string>, SHSceneNode>;

Scenes& cachedScenes() {
    // Never destroyed: at exit there is no graphics context to free textures in.
    static auto* all = new Scenes;
    return *all;
}

// Points into the map itself, so the result is good only as long as the map keeps that entry. Null
// stands for a missing name.
template <class T>
const T* entryOf(const ByName<T>& entries, const std::string& name) {
    const auto found = entries.find(name);
    return found == entries.end() ? nullptr : &found->second;
}

// The first path that can be read wins: the images folder, then a "zcapture" folder beside it,
// then the bare name. An empty or unsafe name is turned down before any path is built from it.
std::optional<std::string> findDocument(const std::string& name, const VandemapSettings& settings) {
    if (name.empty() || !isSafeName(name)) return std::nullopt;
    const std::string inImages = settings.imageFileWithFolder(name);
    const std::size_t slash = inImages.rfind('/');
    // Cuts off the file name and then the last folder, which leaves the parent of the images
    // folder. A path without a slash has no such parent, so the prefix stays empty.
    const std::string beside = slash == inImages.npos ? "" : pathinfo(inImages.substr(0, slash)).dirname;
    for (const std::string& path : {inImages, beside + "zcapture/" + pathinfo(name).filename, name})
        if (std::optional<std::string> text = readFile(path, settings.resourceDir)) return text;
    return std::nullopt;
}

}  // namespace

// The capture test reads the members and not the parameters, which have been moved from by then.
// It relies on name_ and settings_ being declared before isCaptured_. When no text is found,
// document_ stays empty and each later lookup fails with its own console line.
SHSceneNode::SHSceneNode(std::string name, VandemapSettings settings)
    : name_(std::move(name)),
      settings_(std::move(settings)),
      isCaptured_(fileExists(settings_.captureFile(name_), settings_.resourceDir)) {
    if (const std::optional<std::string> text = findDocument(name_, settings_))
        document_ = readSheetDocument(*text, name_);
    else
        logLine("VANDEMAP ERROR: Quiltsheet Document " + name_ + " was not found.");
}

const SheetEntry* SHSceneNode::infoForSheetNamed(const std::string& sheetName) const {
    const SheetEntry* sheet = entryOf(document_.sheets, sheetName);
    if (!sheet) logLine("Could not find info for sheet named " + sheetName + " in document named " + name_);
    return sheet;
}

const SheetEntry* SHSceneNode::sheetOptionsForImageNamed(const std::string& sheetName) const {
    const SheetEntry* sheet = entryOf(document_.sheets, sheetName);
    // An entry without frames falls through to the same failure as a missing one, since no Sheet
    // can be cut from it.
    if (sheet && !sheet->frames.empty()) return sheet;
    logLine("Could not find sheet named " + sheetName);
    logLine("Could not find option table for sheet named " + sheetName + " in document named " + name_);
    return nullptr;
}

const SpriteInfo* SHSceneNode::infoForSpriteNamed(const std::string& spriteName,
                                                  const std::string& sheetName) const {
    // Searches in two stages, sheet and then sprite, so that the first console line can tell which
    // of the two was missing.
    const SheetEntry* sheet = entryOf(document_.sheets, sheetName);
    if (const SpriteInfo* sprite = sheet ? entryOf(sheet->sprites, spriteName) : nullptr) return sprite;
    logLine(sheet ? "Info for sprite named " + spriteName + " could not be found in sheet named " + sheetName
                  : "Could not find sheet named " + sheetName);
    logLine("Could not find info for sprite named " + spriteName + " in sheet name " + sheetName +
            " in document name " + name_);
    return nullptr;
}

const AnimationInfo* SHSceneNode::infoForAnimationNamed(const std::string& animationName) const {
    const AnimationInfo* animation = entryOf(document_.animations, animationName);
    if (!animation)
        logLine("Could not find info for animation named " + animationName + " in document named " + name_);
    return animation;
}

Ref<Sheet> SHSceneNode::getSheet(const std::string& sheetName, const std::string& image) {
    const SheetEntry* entry = sheetOptionsForImageNamed(sheetName);
    if (!entry) return {};
    // try_emplace puts an empty Ref under a new pair of sheet and image. If makeSheet fails, that
    // empty Ref stays, so a second request finds isNew false, skips the load and only writes the
    // console line again.
    const auto [cached, isNew] = sheets_.try_emplace({sheetName, image});
    Ref<Sheet>& sheet = cached->second;
    if (isNew) sheet = makeSheet(*entry, image);
    if (!sheet)
        logLine("Could not load the image " + settings_.imageFileWithFolder(image) + " of sheet named " +
                sheetName);
    return sheet;
}

Ref<Sheet> SHSceneNode::makeSheet(const SheetEntry& entry, const std::string& image) const {
    if (!isSafeName(image)) return {};
    const Ref<Texture> texture = loadTexture(settings_.imageFileWithFolder(image), settings_.resourceDir);
    // loadTexture hands back an object even for a failed load, so failure shows in isBroken() and
    // not in a null.
    if (texture->isBroken()) return {};
    return new Sheet(texture, entry.frames, entry.size.x, entry.size.y);
}

// The node is constructed only when the key is new. Map entries do not move when others are added,
// so the reference outlives later requests. Folders are part of the key because the same name can
// mean another file under other settings.
SHSceneNode& sceneNodeForSHDocument(const std::string& name, const VandemapSettings& settings) {
    return cachedScenes()
        .try_emplace({settings.resourceDir, settings.imagesSubfolder, name}, name, settings)
        .first->second;
}

void clearSheets() {
    cachedScenes().clear();
}

void clearTextures() {
    clearSheets();
    clearCachedTextures();
}

}  // namespace ruxi::levels
