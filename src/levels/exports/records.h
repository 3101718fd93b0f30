#pragma once

#include <cstdint>
#include <variant>

#include "engine/base/colour.h"
#include "engine/display/image.h"
#include "engine/display/mesh.h"
#include "engine/physics/joint.h"
#include "levels/level_object.h"

// A scene export as the reader has checked it. Whatever the file does, angles are
// degrees here, indices count from 0, and paths lead from the resource folder to
// pictures that exist.
namespace ruxi::levels {

struct CurvePoint {
    Vec2 place, in, out;  // the handles are relative to the place
};

struct Placement {
    double x = 0, y = 0, xScale = 1, yScale = 1, rotation = 0;
    std::optional<bool> isVisible;
};

struct FramePicture {
    std::string path;
    double width = 0, height = 0;
};

struct AnimationRecord {
    bool isSheet = false;
    std::vector<Frame> sheetFrames;      // parts of the sprite's picture …
    std::vector<FramePicture> pictures;  // … or pictures of their own
    std::vector<Sequence> sequences;     // at least one, each with a list of frames
    std::string current;                 // one of them
    int frame = 0;                       // within that one
    double speedScale = 1;
    bool isPlaying = false;
};

struct SpriteRecord {
    std::string name;
    std::string path;
    bool isLevelTag = false;  // only marks a place, and has no picture
    double width = 0, height = 0;
    std::optional<Vec2> region;  // top left corner of its part of the picture
    PictureSize atlas;           // the size that region and sheet frames refer to
    Placement placement;
    double anchorX = 0.5, anchorY = 0.5;
    std::optional<double> localRotation;
    int tag = 0;
    Colour colour;
    bool flipH = false, flipV = false;
    CustomInfo customInfo;
    std::optional<PhysicProperties> physicProperties;
    std::optional<AnimationRecord> animation;
};

struct MeshRecord {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    FramePicture texture;  // no path: plain colour
    Colour colour;
};

struct TrackRecord {
    std::string name;
    Placement placement;
    CustomInfo customInfo;
    std::vector<CurvePoint> curve;
    std::optional<std::vector<Vec2>> edgePoints;
    double spacing = 512;
    bool isClosed = false;
    std::optional<PhysicProperties> physicProperties;
    std::optional<MeshRecord> ground;
    std::optional<std::vector<MeshRecord>> track;
    double trackHeight = 0;
};

struct JointRecord {
    std::string name;
    std::optional<physics::JointKind> kind;  // none for a type that is unknown
    std::string a, b, jointA, jointB;
    Vec2 anchorA, anchorB, ropeAnchorA, ropeAnchorB;  // offsets from the two objects
    Vec2 axis;
    physics::JointProperties properties;
};

// How something moves along a curve.
struct PathMotion {
    std::string name;
    CustomInfo customInfo;
    std::vector<CurvePoint> curve;
    double spacing = 32;
    double time = 0;  // seconds for one pass
    double lookahead = 0;
    bool startAtLaunch = false;
    bool relativeMove = false;  // the target keeps its offset from the path's start
    bool startAtEndPoint = false;
    bool cyclicMotion = false;
    bool restartAtOtherEnd = false;     // goes back and forth
    bool flipX = false, flipY = false;  // mirrors the target after each pass
    bool rotate = false;                // turns the target's top the way it goes
    bool cubicInterp = false;
};

struct Record;

struct GroupRecord {
    std::string name;
    CustomInfo customInfo;
    Vec2 place;
    std::vector<Record> children;
};

struct PathRecord {
    PathMotion motion;
    std::vector<Record> children;  // sprites and groups only
};

struct Record {
    std::variant<GroupRecord, PathRecord, TrackRecord, JointRecord, SpriteRecord> value;
};

}  // namespace ruxi::levels
