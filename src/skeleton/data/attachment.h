#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/colour.h"
#include "engine/base/geometry.h"

namespace ruxi {

enum class AttachmentType { region, boundingBox, mesh, linkedMesh, path };

// What a slot can hold. Each belongs to one slot of one skin.
struct Attachment {
    Attachment(AttachmentType type, std::string name) : type(type), name(std::move(name)) {}
    virtual ~Attachment() = default;

    AttachmentType type;
    std::string name;
    Colour colour;
};

// A picture that goes with a bone.
struct RegionAttachment : Attachment {
    RegionAttachment(std::string name, std::string path)
        : Attachment(AttachmentType::region, std::move(name)), path(std::move(path)) {}

    std::string path;  // the name of its picture
    double x = 0, y = 0;
    double scaleX = 1, scaleY = 1;
    double rotation = 0;  // degrees, counter-clockwise
    double width = 0, height = 0;

    // From its own frame, y up, to the bone's.
    Transform transform() const { return Transform::place(x, y, rotation, scaleX, scaleY); }
};

// One bone's weighted influence on a vertex.
struct HeldPlace {
    int bone = -1;  // -1: the slot's own
    Vec2 place;
    double weight = 1;
};

// Points that go with the slot's bone, or with several bones each.
struct VertexAttachment : Attachment {
    using Attachment::Attachment;

    std::vector<HeldPlace> places;    // of all vertices, one after the other
    std::vector<int> placesOfVertex;  // how many each has; empty: one each
    int vertexCount() const {
        return static_cast<int>(placesOfVertex.empty() ? places.size() : placesOfVertex.size());
    }
};

// A picture on triangles.
struct MeshAttachment : VertexAttachment {
    MeshAttachment(std::string name, std::string path)
        : VertexAttachment(AttachmentType::mesh, std::move(name)), path(std::move(path)) {}

    std::string path;
    double width = 0, height = 0;
    std::vector<Vec2> uvs;  // over the whole picture
    std::vector<std::uint32_t> triangles;
    // A linked mesh that shares the deforming of its parent names it here.
    const Attachment* deformsWith = nullptr;
};

// A chain of cubic curves. Each point has a handle before and one behind it.
struct PathAttachment : VertexAttachment {
    explicit PathAttachment(std::string name) : VertexAttachment(AttachmentType::path, std::move(name)) {}

    bool closed = false;
    bool constantSpeed = true;
    std::vector<double> lengths;  // where each curve ends, from the start of the path
};

}  // namespace ruxi
