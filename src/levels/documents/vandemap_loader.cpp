/*
 * Turns a parsed level document into live display objects, bodies, joints and parallax nodes, and
 * answers lookups by name or tag afterwards. initWithContentOfFile only reads and parses;
 * instantiateObjects then runs the building steps, of which createAllNodes must come first among
 * those that need nodes. Each top layer is stored with its own NodeList, and most lookups go to
 * the last of them. A list of built loaders lets findTrack search across levels, so a loader has
 * to leave that list before it is gone.
 */
#include "levels/documents/vandemap_loader.h"

#include <ranges>

#include "engine/files/file.h"
#include "engine/physics/world.h"
#include "levels/documents/document_reader.h"
#include "levels/documents/lh_joint.h"
#include "levels/documents/sheet_cache.h"

namespace ruxi::levels {

namespace {

// Those that have built their nodes, the oldest first.
std::vector<const VandemapLoader*> builtLoaders;

// Looks into batches, but not into nested layers.
const SpriteInfo* findSpriteInfo(const LayerInfo& layer, std::string_view name) {
    // Depth first, in document order, and the first match wins. The result points into the
    // document, so it lives as long as the loader that owns it.
    for (const LayerInfo::Child& child : layer.children) {
        const auto* sprite = std::get_if<SpriteInfo>(&child);
        if (const auto* batch = std::get_if<LayerInfo>(&child); batch && batch->isBatch)
            sprite = findSpriteInfo(*batch, name);
        if (sprite && sprite->uniqueName == name) return sprite;
    }
    return nullptr;
}

bool requireBoundaries(const LevelDocument& document, const std::string& caller) {
    if (!document.boundaries)
        logLine("Vandemap ERROR: Please create physic boundaries inside Vandemap in order to call \"" +
                caller + "\" method.");
    return document.boundaries.has_value();
}

}  // namespace

Ref<VandemapLoader> VandemapLoader::initWithContentOfFile(const std::string& fileName,
                                                          const VandemapSettings& settings) {
    // An empty name gets this extra line and still goes through the reads below.
    if (fileName.empty()) logLine("Invalid level file given!");
    std::optional<std::string> text;
    if (isSafeName(fileName))
        text = readFile(settings.levelsSubfolder + "/" + fileName, settings.resourceDir);
    if (!text) text = readFile(fileName, settings.resourceDir);
    if (!text) {
        logLine("VANDEMAP ERROR: Level file not found.");
        return {};
    }
    // A text that cannot be understood as a level gives no document, and the caller gets null just
    // as for a missing file.
    std::optional<LevelDocument> document = readLevelDocument(*text);
    return document ? new VandemapLoader(std::move(*document), fileName, settings) : nullptr;
}

// In the initialisers the bare names in brackets are the parameters, which hide the members of the
// same name. levelFile_ belongs to the base class, so it can only be assigned in the body.
VandemapLoader::VandemapLoader(LevelDocument document, std::string fileName, VandemapSettings settings)
    : document(std::move(document)), settings(std::move(settings)) {
    levelFile_ = std::move(fileName);
}

// --- Building

void VandemapLoader::instantiateObjects() {
    // Reports a share from 0 to 1 after each group of steps. The numbers are fixed marks and not
    // measured: nodes and bodies together take it from 0.05 to 0.6.
    const auto progress = [this](double share) { levelEvents().loadingProgress.emit(*this, share); };
    progress(0);
    createGravity();
    progress(0.05);
    createAllNodes();
    translateSprite(0, 0);
    createPhysics();
    progress(0.6);
    createBackgroundColor();
    progress(0.65);
    // Has to follow createPhysics(), because a joint connects bodies that already exist.
    createJoints();
    progress(0.7);
    createParallaxes();
    progress(0.8);
    startAllPaths();
    progress(0.9);
    if (document.boundaries) createPhysicBoundaries();
    progress(1);
}

void VandemapLoader::createGravity() const {
    // The document's y axis points up and the engine's points down, so (0, -10) becomes (0, 10). A
    // zero vector leaves the gravity that the world already has.
    if (document.gravity != Vec2{}) physics::setGravity({document.gravity.x, -document.gravity.y});
}

void VandemapLoader::createAllNodes() {
    // view_ doubles as the mark that the nodes exist, so a second call adds nothing. A document
    // without layers leaves layers_ empty, which the other methods check for.
    if (view_ || document.layers.empty()) return;
    for (const LayerInfo& info : document.layers) {
        const Ref<LHLayer> layer = createLayer(stage(), info);
        layer->lhIsMainLayer = true;
        // The directory is made after createLayer() has returned, when the layer has all its
        // children.
        layers_.push_back({layer, NodeList(*layer)});
    }
    view_ = layers_.back().layer;
    // Only the main layer's directory feeds sprites_, the list that the base class works with.
    for (const Ref<LHSprite>& sprite : nodes().allSprites()) sprites_.push_back(sprite);
    builtLoaders.push_back(this);
}

// Calls itself for nested layers and batches, and creates children in document order. With
// dynamicLoad on, sprites are only noted in deferred_ together with their parent, while layers and
// tracks are still made.
Ref<LHLayer> VandemapLoader::createLayer(Group& parent, const LayerInfo& info) {
    const Ref<LHLayer> layer = createIn<LHLayer>(parent, info);
    for (const LayerInfo::Child& child : info.children) {
        if (const auto* inner = std::get_if<LayerInfo>(&child))
            createLayer(*layer, *inner);
        else if (const auto* track = std::get_if<TrackInfo>(&child))
            createIn<LHBezier>(*layer, *track);
        else if (settings.dynamicLoad)
            deferred_.push_back({std::get<SpriteInfo>(child), layer});
        else
            createSprite(*layer, std::get<SpriteInfo>(child));
    }
    return layer;
}

Ref<LHSprite> VandemapLoader::createSprite(Group& parent, const SpriteInfo& info) {
    const Ref<LHSprite> sprite = LHSprite::spriteWithInfo(parent, info, settings);
    if (!sprite) return {};
    // A plain pointer that does not keep the loader alive. Each sprite that gets one must also go
    // into madeSprites_, or unregister() could not reset it and it would dangle once the loader is
    // gone.
    sprite->lhParentLoader = this;
    return madeSprites_.emplace_back(sprite);
}

void VandemapLoader::createBackgroundColor() {
    // Drops an earlier rectangle first, so repeated calls do not stack them.
    removeBackgroundColor();
    if (layers_.empty()) return;
    const auto [left, top, width, height] = document.gameWorld;
    // The document gives the left top corner, but a Rect is placed by its centre: a world at (0,
    // 0) of 480 by 320 gets its rectangle at (240, 160).
    background_ = createIn<Rect>(*view_, left + width / 2, top + height / 2, width, height);
    background_->tint = document.backgroundColour;
    view_->sendToBack(background_);
}

void VandemapLoader::removeBackgroundColor() {
    if (background_) std::exchange(background_, {})->removeSelf();
}

// A name is unique in joints_, and the later joint takes it. The earlier one still works in the
// physics world, so it moves to hiddenJoints_, where removeSelf() can find it. An entry may hold
// no joint, and such an entry is simply replaced.
void VandemapLoader::createJoints() {
    for (const JointInfo& info : document.joints) {
        const auto earlier = std::ranges::find(joints_, info.uniqueName, &LevelJoint::name);
        if (earlier != joints_.end()) {
            if (earlier->joint) hiddenJoints_.push_back(earlier->joint);
            joints_.erase(earlier);
        }
        joints_.push_back(createDocumentJoint(info, nodes()));
    }
}

void VandemapLoader::createParallaxes() {
    for (const ParallaxInfo& info : document.parallaxes)
        parallaxes_.push_back(new LHParallaxNode(info, nodes()));
}

// The boundaries are tested first, so their absence is reported even when there is no layer or
// world. instantiateObjects() asks beforehand and thus stays silent for a document without them.
void VandemapLoader::createPhysicBoundaries() {
    if (requireBoundaries(document, "createPhysicBoundaries") && !layers_.empty() && physics::hasWorld())
        createBoundaryEdges(*view_, *document.boundaries);
}

std::optional<Frame> VandemapLoader::getPhysicBoundariesRect() const {
    if (!requireBoundaries(document, "getPhysicBoundariesRect")) return std::nullopt;
    return document.boundaries->rect;
}

// Needs the main layer, so it gives null before createAllNodes(). The new sprite goes into both
// the directory and sprites_; without the first, lookups by name or tag would miss it.
Ref<LHSprite> VandemapLoader::addSprite(const SpriteInfo& info) {
    const Ref<LHSprite> sprite = layers_.empty() ? nullptr : createSprite(*view_, info);
    if (!sprite) return {};
    layers_.back().nodes.add(sprite);
    sprites_.push_back(sprite);
    return sprite;
}

Ref<LHSprite> VandemapLoader::createSpriteWithUniqueName(std::string_view name) {
    for (const LayerInfo& layer : document.layers)
        if (const SpriteInfo* info = findSpriteInfo(layer, name)) return addSprite(*info);
    // Reached when the document's layers and their batches have no such name, as for a sprite that
    // addSprite() put in under a name of its own. The copy is then made from the entry in the
    // sheet document that the loaded sprite came from, not from that sprite's own info.
    const Ref<LHSprite> loaded = nodes().spriteWithUniqueName(name);
    if (!loaded) return {};
    const SpriteInfo& origin = loaded->spriteInfo;
    const SpriteInfo* entry = sceneNodeForSHDocument(origin.sceneName, settings)
                                  .infoForSpriteNamed(origin.spriteName, origin.sheetName);
    return entry ? addSprite(*entry) : nullptr;
}

// --- Living

void VandemapLoader::translateSprite(double dx, double dy) {
    LevelPiece::translateSprite(dx, dy);
    // Goes through every top layer, whereas sprites_ holds sprites of the main one only.
    for (const TopLayer& top : layers_)
        for (const Ref<LHBezier>& track : top.nodes.allBeziersAtAnyDepth()) track->translate(dx, dy);
}

void VandemapLoader::createPhysics() {
    LevelPiece::createPhysics();
    for (const TopLayer& top : layers_)
        for (const Ref<LHBezier>& track : top.nodes.allBeziersAtAnyDepth())
            if (track->physicProperties) track->createPhysicObjectForSprite(*track->physicProperties);
}

void VandemapLoader::setPaused(bool isPaused) {
    LevelPiece::setPaused(isPaused);
    for (const Ref<LHParallaxNode>& parallax : parallaxes_) parallax->setPausedByLoader(isPaused);
}

// Drops the entry without removing the joint itself, which the caller says has already gone.
void VandemapLoader::forgetJoint(const Ref<physics::Joint>& joint) {
    // Captured as a copy: the argument may be the handle in the very entry that is erased.
    std::erase_if(joints_, [joint](const LevelJoint& entry) { return entry.joint == joint; });
}

// The local reference keeps the loader from being destroyed halfway, should one of these steps
// release the last outside one. Unregistering comes first, so that findTrack() no longer reaches
// this loader and sprites no longer point to it during the teardown. Each list is emptied before
// its items are removed, so a call back into the loader finds nothing half removed, and a second
// call has none of them to remove again.
void VandemapLoader::removeSelf() {
    const Ref<VandemapLoader> alive = this;
    unregister();
    collisions.clear();
    for (const Ref<LHParallaxNode>& parallax : std::exchange(parallaxes_, {})) parallax->removeSelf();
    for (const Ref<physics::Joint>& joint : std::exchange(hiddenJoints_, {})) joint->removeSelf();
    removeBackgroundColor();
    LevelPiece::removeSelf();
    for (const TopLayer& top : std::exchange(layers_, {})) top.layer->removeSelf();
    // These entries hold references to their parent layers, which would otherwise be kept alive.
    deferred_.clear();
}

// Runs from both removeSelf() and the destructor. The second run finds nothing to erase and an
// empty list. The destructor needs it for a loader that was never removed, since builtLoaders
// holds plain pointers.
void VandemapLoader::unregister() {
    std::erase(builtLoaders, this);
    for (const Ref<LHSprite>& sprite : std::exchange(madeSprites_, {})) sprite->lhParentLoader = nullptr;
}

// --- Finding

const NodeList& VandemapLoader::nodes() const {
    if (!layers_.empty()) return layers_.back().nodes;
    logLine(
        "Vandemap Error: Main Layer has not been created yet. Call this method after you have loaded the "
        "level");
    // A shared empty list lets callers search without a check: before the nodes exist they get a
    // console line and no match.
    static const NodeList none;
    return none;
}

Ref<LHLayer> VandemapLoader::layerWithUniqueName(std::string_view name) const {
    // The directory covers what lies below the main layer, so that layer itself has to be compared
    // separately.
    if (!layers_.empty() && layers_.back().layer->lhUniqueName == name) return layers_.back().layer;
    return nodes().layerWithUniqueName(name);
}

std::vector<Ref<LHLayer>> VandemapLoader::allLayers() const {
    std::vector<Ref<LHLayer>> layers = nodes().allLayers();
    if (!layers_.empty()) layers.push_back(layers_.back().layer);
    return layers;
}

Ref<Group> VandemapLoader::batchWithUniqueName(std::string_view name) const {
    return nodes().batchWithUniqueName(name);
}

std::vector<Ref<LHLayer>> VandemapLoader::getBatchesByName(std::string_view name) const {
    // Collects every batch of that name, where batchWithUniqueName() gives a single one.
    std::vector<Ref<LHLayer>> batches = nodes().allBatches();
    std::erase_if(batches, [&](const Ref<LHLayer>& batch) { return batch->lhUniqueName != name; });
    return batches;
}

std::vector<Ref<DisplayObject>> VandemapLoader::spritesWithTag(int tag) const {
    const std::vector<Ref<LHSprite>> sprites = nodes().spritesWithTag(tag);
    // Copies into a new vector because a vector of sprite references does not convert to one of
    // the base type.
    return {sprites.begin(), sprites.end()};
}

Ref<LHParallaxNode> VandemapLoader::parallaxWithUniqueName(std::string_view name) const {
    // Searched from the back, so of two nodes with the same name the later one answers, as with
    // joints.
    for (const Ref<LHParallaxNode>& parallax : parallaxes_ | std::views::reverse)
        if (parallax->lhUniqueName == name) return parallax;
    return {};
}

Ref<LHBezier> VandemapLoader::ownTrack(std::string_view name) const {
    // Covers every top layer, in document order, so a track outside the main layer is found too.
    for (const TopLayer& top : layers_)
        if (const Ref<LHBezier> track = top.nodes.bezierWithUniqueName(name)) return track;
    return {};
}

// `own` may be null. It is asked first so that a level prefers its own track when another loaded
// level has one of the same name. It may be asked again in the loop, which changes nothing, as it
// had no match.
Ref<LHBezier> VandemapLoader::findTrack(std::string_view name, const VandemapLoader* own) {
    if (const Ref<LHBezier> track = own ? own->ownTrack(name) : nullptr) return track;
    for (const VandemapLoader* loader : builtLoaders)
        if (const Ref<LHBezier> track = loader->ownTrack(name)) return track;
    return {};
}

}  // namespace ruxi::levels
