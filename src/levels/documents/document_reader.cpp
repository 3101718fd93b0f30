/*
 * Builds level and sheet documents out of property list text. The two public functions parse the
 * text into a tree, wrap its dictionaries in DocumentFields and hand each section to a reader
 * below, which fills one info struct; layers call themselves for nested layers. Both kinds of
 * document share the readers for sprites and playback. The results own their data, so the tree can
 * go when the function returns.
 */
#include "levels/documents/document_reader.h"

#include "engine/files/property_list.h"
#include "engine/geometry/curve.h"
#include "levels/documents/physics_reader.h"
#include "levels/documents/trigger_keys.h"

namespace ruxi::levels {

namespace {

constexpr int curveSteps = 25;

// Besides "Default", which has all trigger keys.
constexpr std::pair<std::string_view, std::string_view> classesOfOneKey[] = {
    {"IronElevatorDown", "onRoleCollied"}, {"MoveLeftRightCLass", "onLoad"},
    {"MoveUpDownClass", "onLoad"},         {"PhysicToDynamicClass", "onRoleCollied"},
    {"RockDown", "onRoleCollied"},         {"RotateClass", "onLoad"},
    {"Touchwoodupdown", "onRoleCollied"},  {"normalwood", "onRoleCollied"}};

// The class name is stored by add() alone. A class that is neither "Default" nor in the table
// therefore leaves className and customInfo empty, and the node counts as one without a custom
// class.
void readCustomClass(NodeIdentity& node, const DocumentFields& fields) {
    const std::optional<DocumentFields> custom = fields.dictForKey("CustomClassInfo");
    if (!custom) return;
    const std::string name = custom->stringForKey("ClassName");
    const DocumentFields values = custom->dictOrEmpty("ClassRepresentation");
    const auto add = [&](std::string_view key) {
        node.className = name;
        if (values.has(key))
            node.customInfo.emplace_back(key, values.stringForKey(key));
        else if (key != "onRoleCollied1" && key != "onRepeatableCollided1")
            node.customInfo.emplace_back(key, "");
    };
    if (name == "Default") std::ranges::for_each(triggerKeys, add);
    for (const auto& [className, key] : classesOfOneKey)
        if (name == className) add(key);
}

// Keeps a missing key apart from an empty text, and asks has() first so that a missing one gives
// no console line.
std::optional<std::string> optionalText(const DocumentFields& fields, std::string_view key) {
    return fields.has(key) ? std::optional(fields.stringForKey(key)) : std::nullopt;
}

// Sprites and sheet documents name the same five values differently.
Playback readPlayback(const DocumentFields& fields) {
    // If neither name is there, either() returns the second, so the console line names the sheet
    // document's key.
    return {.repetitions = fields.intForKey(fields.either("AnimRepetitions", "Repetitions")),
            .loops = fields.boolForKey(fields.either("AnimLoop", "Loop")),
            .restoresOriginalFrame =
                fields.boolForKey(fields.either("AnimRestoreOriginalFrame", "RestoreOriginalFrame")),
            .startsAtLaunch = fields.boolForKey(fields.either("AnimAtStart", "StartAtLaunch")),
            .delayPerUnit = fields.floatForKey(fields.either("AnimSpeed", "DelayPerUnit"))};
}

std::optional<AnimationUse> readAnimationUse(const DocumentFields& fields,
                                             const std::optional<std::string>& sceneName) {
    const std::optional<std::string> name = optionalText(fields, fields.either("AnimName", "UniqueName"));
    // An animation can be found only by its name and its scene together, so one without the other
    // is no use at all.
    if (!name || !sceneName) return std::nullopt;
    return AnimationUse{*name, *sceneName, readPlayback(fields)};
}

void readAnimations(SpriteInfo& sprite, const DocumentFields& fields) {
    // The main animation is looked up in the sprite's own scene, so sceneName must be set before
    // this call. The other animations each name their scene themselves.
    sprite.animation = readAnimationUse(fields, sprite.sceneName);
    if (!fields.has("OtherAnimations")) return;
    for (const DocumentFields& other : fields.dictsForKey("OtherAnimations"))
        if (const std::optional<AnimationUse> use = readAnimationUse(other, optionalText(other, "SHScene")))
            sprite.otherAnimations.push_back(*use);
}

PathDefaults readPath(const DocumentFields& fields) {
    // Without this, a sprite with no path would get an empty name and speed 0 instead of no name
    // and the default speed of 0.2, along with a console line for every key.
    if (fields.isEmpty()) return {};
    return {.name = fields.stringForKey("PathName"),
            .flipX = fields.boolForKey("PathFlipX"),
            .flipY = fields.boolForKey("PathFlipY"),
            .isCyclic = fields.boolForKey("PathIsCyclic"),
            .isRelative = fields.boolForKey("PathMoveDelta"),
            .restartsAtOtherEnd = fields.boolForKey("PathOtherEnd"),
            .startsAtLaunch = fields.boolForKey("PathStartAtLaunch"),
            .orientation = fields.intForKey("PathOrientation"),
            .startPoint = fields.intForKey("PathStartPoint"),
            .speed = fields.floatForKey("PathSpeed")};
}

// Serves sprites in a level and sprites in a sheet document. The caller gives the scene name,
// since it comes from the sprite's entry in the first case and from the document's name in the
// second.
SpriteInfo readSprite(const DocumentFields& fields, std::string sceneName) {
    SpriteInfo sprite;
    sprite.uniqueName = optionalText(fields, "UniqueName");
    sprite.sceneName = std::move(sceneName);
    sprite.sheetName = fields.stringForKey("SHSheetName");
    sprite.spriteName = fields.stringForKey("SHSpriteName");
    sprite.sheetImage = fields.stringForKey("SheetImage");

    const DocumentFields texture = fields.dictOrEmpty("TextureProperties");
    sprite.position = texture.pointForKey("Position");
    sprite.scale = texture.sizeForKey("Scale");
    // The flips become the sign of the scale and have no field of their own: the scale "{2, 1}"
    // with FlipX gives (-2, 1). The scale must therefore be read first.
    if (texture.boolForKey("FlipX")) sprite.scale.x *= -1;
    if (texture.boolForKey("FlipY")) sprite.scale.y *= -1;
    sprite.angle = texture.floatForKey("Angle");
    sprite.opacity = std::clamp(texture.floatForKey("Opacity"), 0.0, 1.0);
    sprite.isDrawable = texture.boolForKey("IsDrawable");
    sprite.colour = texture.colourForKey("Color");
    sprite.zOrder = texture.intForKey("ZOrder");
    sprite.tag = texture.intForKey("Tag");

    readCustomClass(sprite, fields);
    readAnimations(sprite, fields.dictOrEmpty("AnimationsProperties"));
    sprite.path = readPath(fields.dictOrEmpty("PathProperties"));
    // No entry means no body, without a console line. An entry that is there gives a body even if
    // its values are missing.
    if (const std::optional<DocumentFields> body = fields.dictForKey("PhysicProperties"))
        sprite.body = readSpriteBody(*body);
    return sprite;
}

// The result must hold at least one point, because readTrack() takes the last one off.
std::vector<Vec2> flatten(const DocumentFields& curve, bool isLine) {
    const Vec2 start = curve.pointForKey("StartPoint"), end = curve.pointForKey("EndPoint");
    if (isLine) return {start, end};
    return cubicCurve(start, curve.pointForKey("StartControlPoint"), curve.pointForKey("EndControlPoint"),
                      end, curveSteps);
}

TrackInfo readTrack(const DocumentFields& fields) {
    // Name, tag and shape of a track lie in this inner dictionary, while its custom class and its
    // body lie beside it in the outer one.
    const DocumentFields texture = fields.dictOrEmpty("TextureProperties");
    TrackInfo track;
    track.uniqueName = texture.stringForKey("UniqueName");
    track.tag = texture.intForKey("Tag");
    track.zOrder = texture.intForKey("ZOrder");
    track.isPath = texture.boolForKey("IsPath");
    track.isLine = texture.boolForKey("IsSimpleLine");
    track.isClosed = texture.boolForKey("IsClosed");
    track.isTile = texture.boolForKey("IsTile");
    track.colour = texture.colourForKey("Color");
    track.lineColour = texture.colourForKey("LineColor");
    track.lineWidth = texture.floatForKey("LineWidth");
    readCustomClass(track, fields);

    // Collected for tracks that are no path too, since the body is made from the same lines.
    std::vector<std::vector<Vec2>> lines;
    for (const DocumentFields& curve : texture.dictsForKey("Curves"))
        lines.push_back(flatten(curve, track.isLine));
    if (track.isPath && !lines.empty()) {
        // The last point of each curve is dropped because the next curve begins there. Lines from
        // (0, 0) to (10, 0) and on to (10, 10) give (0, 0) and (10, 0) here, and the step below
        // adds (10, 10).
        for (const std::vector<Vec2>& line : lines)
            track.pathPoints.insert(track.pathPoints.end(), line.begin(), line.end() - 1);
        // A curved path ends one step short of its last point.
        if (track.isLine) track.pathPoints.push_back(lines.back().back());
    }
    // This key has an s that the sprites' "PhysicProperties" lacks; the two must not be swapped.
    if (const std::optional<DocumentFields> body = fields.dictForKey("PhysicsProperties"))
        track.body = readTrackBody(*body, lines);
    return track;
}

// The property list's own limit bounds the depth.
LayerInfo readLayer(const DocumentFields& fields, bool isBatch) {
    LayerInfo layer;
    layer.isBatch = isBatch;
    // A batch without a name of its own goes by the name of its sheet. A layer has no such
    // substitute and may stay unnamed.
    layer.uniqueName =
        optionalText(fields, isBatch ? fields.either("UniqueName", "SheetName") : "UniqueName");
    layer.zOrder = fields.intForKey("ZOrder");
    if (isBatch) layer.imagePath = fields.stringForKey("SheetImage");
    readCustomClass(layer, fields);
    const std::vector<DocumentFields> children = fields.dictsForKey("Children");
    layer.children.reserve(children.size());
    for (const DocumentFields& child : children) {
        const std::string type = child.stringForKey("NodeType");
        // Sprites come first because layers and batches both accept them. Unknown types are
        // skipped without a line, and the other known types are refused with one inside a batch.
        // So nesting ends at a batch, and just layers go deeper.
        if (type == "LHSprite")
            layer.children.push_back(readSprite(child, child.stringForKey("SHSceneName")));
        else if (type != "LHBezier" && type != "LHBatch" && type != "LHLayer")
            continue;
        else if (isBatch)
            logLine("ERROR: Batch nodes should not have " + type + " as children.");
        else if (type == "LHBezier")
            layer.children.push_back(readTrack(child));
        else
            layer.children.push_back(readLayer(child, type == "LHBatch"));
    }
    return layer;
}

// The sprites are known here by name alone; each brings its own ratio for x and y.
ParallaxInfo readParallax(const DocumentFields& fields) {
    ParallaxInfo parallax{.uniqueName = fields.stringForKey("UniqueName"),
                          .isContinuous = fields.boolForKey("ContinuousScrolling"),
                          .direction = fields.intForKey("Direction"),
                          .speed = fields.floatForKey("Speed")};
    for (const DocumentFields& sprite : fields.dictsForKey("Sprites"))
        parallax.sprites.push_back({sprite.stringForKey("SpriteName"),
                                    {sprite.floatForKey("RatioX"), sprite.floatForKey("RatioY")}});
    return parallax;
}

bool liesInside(const Frame& frame, Vec2 size) {
    // Touching the edge is allowed: in a sheet of 64 by 64 a frame at (0, 0) of that same size
    // passes, but at (1, 0) it reaches 65 and fails. A frame without width or height fails as
    // well.
    return frame.x >= 0 && frame.y >= 0 && frame.width > 0 && frame.height > 0 &&
           frame.x + frame.width <= size.x && frame.y + frame.height <= size.y;
}

SheetEntry readSheet(const DocumentFields& fields, const std::string& sceneName) {
    SheetEntry sheet{.size = fields.sizeForKey("NpotSize")};
    const DocumentFields sprites = fields.dictOrEmpty("Sheet_Sprites_Info");
    for (const auto& [key, value] : sprites.entries()) {
        const DocumentFields sprite(value);
        // Stored before the frame is checked, so a sprite whose frame is missing or refused can
        // still be looked up for its other values.
        sheet.sprites[key] = readSprite(sprite, sceneName);
        const std::optional<DocumentFields> texture = sprite.dictForKey("TextureProperties");
        if (!texture) continue;
        const Frame frame = texture->rectForKey("Frame");
        const std::string name = texture->stringForKey("Name");
        if (!liesInside(frame, sheet.size)) {
            logLine("The frame " + name + " lies outside its sheet in document named " + sceneName);
            continue;
        }
        // The size before the frame is added is the frame's index, so this must come before
        // push_back: the third frame gets 2. Frames and names grow together and share that index.
        // If a name comes twice, it points to the later frame, and the earlier one keeps its
        // place.
        sheet.frameIndex[name] = static_cast<int>(sheet.frames.size());
        sheet.frames.push_back(frame);
        sheet.frameNames.push_back(name);
    }
    return sheet;
}

UserInfo readUserInfo(const DocumentFields& fields) {
    UserInfo info;
    // A value is of one kind at most, so one of the three tests applies. Integers are stored as
    // double, and lists, dictionaries and null are left out.
    for (const auto& [key, value] : fields.entries()) {
        if (value.is_number()) info[key] = value.get<double>();
        if (value.is_boolean()) info[key] = value.get<bool>();
        if (value.is_string()) info[key] = value.get<std::string>();
    }
    return info;
}

AnimationInfo readAnimation(const DocumentFields& fields) {
    AnimationInfo animation{fields.stringForKey("SheetName"), fields.stringForKey("SheetImage"),
                            readPlayback(fields)};
    for (const DocumentFields& frame : fields.dictsForKey("Frames"))
        animation.frames.push_back({frame.stringForKey("spriteframe"), frame.floatForKey("delayPerUnit"),
                                    readUserInfo(frame.dictOrEmpty("notifications"))});
    return animation;
}

}  // namespace

std::optional<LevelDocument> readLevelDocument(std::string_view text) {
    // The tree needs a name of its own, since root and all readers made from it refer into it
    // until the function ends.
    const Json tree = readPropertyList(text);
    const DocumentFields root(tree);
    // A tree that is no dictionary has neither of the two texts and is turned away here as well,
    // before anything else is read.
    if (root.stringForKey("Author") != "Temis Arkenor" || root.stringForKey("CreatedWith") != "Vandemap") {
        logLine("This file was not created with Vandemap or file is damaged.");
        return std::nullopt;
    }
    const DocumentFields scene = root.dictOrEmpty("ScenePreference");
    // Gravity stands at the root of the document, the other three values in the scene's
    // dictionary.
    LevelDocument level{.safeFrame = scene.pointForKey("SafeFrame"),
                        .gravity = root.pointForKey("Gravity"),
                        .gameWorld = scene.rectForKey("GameWorld"),
                        .backgroundColour = scene.colourForKey("BackgroundColor")};
    if (const std::optional<DocumentFields> boundaries = root.dictForKey("WBInfo"))
        level.boundaries = readBoundaries(*boundaries);
    // At the top level a node must be a layer; others are skipped without a line. Sprites, tracks
    // and batches come in as children of layers.
    for (const DocumentFields& node : root.dictsForKey("NODES_INFO"))
        if (node.stringForKey("NodeType") == "LHLayer") level.layers.push_back(readLayer(node, false));
    for (const DocumentFields& joint : root.dictsForKey("JOINTS_INFO"))
        level.joints.push_back(readJoint(joint));
    for (const DocumentFields& parallax : root.dictsForKey("PARALLAX_INFO"))
        level.parallaxes.push_back(readParallax(parallax));
    return level;
}

SheetDocument readSheetDocument(std::string_view text, const std::string& name) {
    const Json tree = readPropertyList(text);
    const DocumentFields root(tree);
    SheetDocument document;
    // Unlike a level, a sheet document is not checked for its origin, so one without these lists
    // gives empty maps. If two sheets or two animations share a name, the later replaces the
    // earlier.
    for (const DocumentFields& sheet : root.dictsForKey("SHEETS_INFO"))
        document.sheets[sheet.stringForKey("SheetName")] = readSheet(sheet, name);
    for (const DocumentFields& animation : root.dictsForKey("SH_ANIMATIONS_LIST"))
        document.animations[animation.stringForKey("UniqueName")] = readAnimation(animation);
    return document;
}

}  // namespace ruxi::levels
