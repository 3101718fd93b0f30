#pragma once

#include "levels/exports/godot_node.h"

namespace ruxi::levels {

struct Material {
    double width = 0, height = 0;
    std::string filename;
};

// A mesh whose picture repeats where its texture coordinates exceed 1.
class TrackMesh : public Mesh {
  public:
    explicit TrackMesh(const MeshRecord& record);

    const Material& material() const { return material_; }
    // Nothing happens when it shows that file already. A file that is no recorded picture throws a
    // ProgramError.
    void changeMaterial(const Material& material);

  private:
    Material material_;
};

// Points of a body, in the frame of the object that shows them.
struct FixtureData {
    Ref<DisplayObject> coordinate;
    std::vector<Vec2> vertices;
    std::vector<std::uint32_t> indices;  // of triangles, where there are any
};

struct TrackOptions {
    bool nophysic = false;  // is only drawn
    // Of an open track's ground only a top band shows: as high as the curve, and this much more.
    std::optional<double> groundHeightOffset;
};

// A road, slope or wall: a filled ground, a strip along a curve, or both. Its
// origin is the middle of what it shows.
class GodotBezierTrack : public Group, public GodotObject {
  public:
    explicit GodotBezierTrack(TrackRecord record, TrackOptions options = {})
        : godotData(std::move(record)), options_(options) {}

    const TrackRecord godotData;
    Ref<TrackMesh> ground;               // either may be empty
    Ref<Group> track;                    // of TrackMeshes
    std::vector<FixtureData> lhFixture;  // empty without a body
    Vec2 anchorOffset;                   // of the origin from the record's place

    std::optional<FixtureType> getPhysicsFixtureType() const;
    void createPhysicObjectForSprite(const PhysicProperties& properties) override;
    // The same with other shapes than its own, which are taken as they are.
    void createBody(const PhysicProperties& properties, std::vector<physics::FixtureShape> shapes);

  private:
    void build() override;
    void createGround();
    void createTrack();
    void createFixturesData();
    void addFixtureData(DisplayObject& coordinate, std::vector<Vec2> points,
                        std::vector<std::uint32_t> indices = {});
    Transform frameOf(const DisplayObject& part) const;
    std::vector<physics::FixtureShape> shapes() const;

    TrackOptions options_;
};

}  // namespace ruxi::levels
