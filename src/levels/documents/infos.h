#pragma once

#include <map>
#include <memory>
#include <variant>

#include "engine/base/colour.h"
#include "engine/draw/sheet.h"
#include "engine/physics/joint.h"
#include "levels/level_object.h"

// Level and sheet documents as checked types. All numbers are finite. document_reader.h makes them.

namespace ruxi::levels {

// What every kind of node has.
struct NodeIdentity {
    std::optional<std::string> uniqueName;
    int tag = 0, zOrder = 0;
    std::string className;  // empty without a known custom class
    CustomInfo customInfo;
};

// A named part of a body. It stands for the body's fixtures from `first` to `last`, counted from 0.
struct LHFixture {
    std::string lhFixtureName;
    int lhFixtureID = 0;
    int first = 0, last = 0;
};

struct BodyInfo {
    bool isHandledBySH = false;  // the sheet document's entry for the sprite holds instead
    PhysicProperties properties;
    std::vector<LHFixture> fixtures;
};

struct Playback {
    int repetitions = 0;
    bool loops = false, restoresOriginalFrame = false, startsAtLaunch = false;
    double delayPerUnit = 0;  // seconds
};

// An animation of a sheet document, as a sprite wants it played.
struct AnimationUse {
    std::string name, sceneName;
    Playback playback;
};

struct PathDefaults {
    std::optional<std::string> name;  // of a track
    bool flipX = false, flipY = false, isCyclic = false, isRelative = false;
    bool restartsAtOtherEnd = false, startsAtLaunch = false;
    int orientation = 0, startPoint = 0;
    double speed = 0.2;  // seconds for the whole track
};

struct SpriteInfo : NodeIdentity {
    std::string sceneName, sheetName, spriteName, sheetImage;
    Vec2 position, scale;  // the scale is negative along a flipped axis
    double angle = 0, opacity = 0;
    bool isDrawable = false;
    Colour colour;
    std::optional<AnimationUse> animation;
    std::vector<AnimationUse> otherAnimations;
    PathDefaults path;
    std::optional<BodyInfo> body;
};

struct TrackInfo : NodeIdentity {
    bool isPath = false, isLine = false, isClosed = false, isTile = false;
    Colour colour, lineColour;
    double lineWidth = 0;
    std::vector<Vec2> pathPoints;
    std::optional<PhysicProperties> body;
};

// A layer, or a batch, which holds sprites only.
struct LayerInfo : NodeIdentity {
    using Child = std::variant<SpriteInfo, TrackInfo, LayerInfo>;

    bool isBatch = false;
    std::string imagePath;
    std::vector<Child> children;
};

struct JointInfo {
    std::string uniqueName, objectA, objectB;
    int tag = 0, type = 0;
    std::optional<physics::JointKind> kind;  // none for a type that is refused
    Vec2 anchorA, anchorB, axis, groundAnchorA, groundAnchorB;
    physics::JointProperties properties;  // in the engine's signs and units
};

struct ParallaxInfo {
    struct Member {
        std::string spriteName;
        Vec2 ratio;
    };
    std::string uniqueName;
    bool isContinuous = false;
    int direction = 0;
    double speed = 0;
    std::vector<Member> sprites;
};

struct BoundariesInfo {
    Frame rect;
    int tagTop = 0, tagLeft = 0, tagRight = 0, tagBottom = 0;
    physics::Fixture material;
};

struct LevelDocument {
    Vec2 safeFrame, gravity;  // gravity with y up
    Frame gameWorld;
    Colour backgroundColour;
    std::optional<BoundariesInfo> boundaries;  // none without an area
    std::vector<LayerInfo> layers;
    std::vector<JointInfo> joints;
    std::vector<ParallaxInfo> parallaxes;
};

using UserInfo = std::map<std::string, std::variant<double, bool, std::string>>;

struct AnimationInfo {
    struct Step {
        std::string frameName;
        double delay = 0;  // in units of the playback
        UserInfo notifications;
    };
    std::string sheetName, sheetImage;
    Playback playback;
    std::vector<Step> frames;
};

template <class T>
using ByName = std::map<std::string, T, std::less<>>;

struct SheetEntry {
    Vec2 size;
    std::vector<Frame> frames;  // all lie inside the size
    std::vector<std::string> frameNames;
    ByName<int> frameIndex;  // from 0; of two frames with one name the later
    ByName<SpriteInfo> sprites;
};

struct SheetDocument {
    ByName<SheetEntry> sheets;
    ByName<AnimationInfo> animations;
};

}  // namespace ruxi::levels
