#pragma once

#include <functional>
#include <vector>

#include "engine/display/group.h"
#include "engine/display/mesh.h"
#include "lib/graphics/mesh_group.h"
#include "skeleton/pose/skeleton.h"

namespace ruxi {

// Makes what shows a slot's attachment, in the given group. Nothing: the slot
// shows nothing until its attachment changes. An object that lies in another group
// stays there, whatever the drawing order.
using PartFactory =
    std::function<Ref<DisplayObject>(Group& group, const Skeleton& skeleton, const Slot& slot)>;

enum class SkeletonMode {
    normal,         // pictures are placed whole; they can't be slanted
    seperatedMesh,  // pictures are meshes that follow all four corners
    batchedMesh,    // all parts in one mesh, from the atlas beside the skeleton's file
};

// Keeps the display objects of a skeleton: one for each slot, made by a factory and moved with the pose. A
// change that code makes to an object by hand is kept, and added to the pose.
class SkeletonDisplay {
  public:
    SkeletonDisplay(Ref<Group> group, PartFactory factory)
        : group_(std::move(group)), factory_(std::move(factory)) {}

    // Shows the skeleton as it is posed now.
    void update(const Skeleton& skeleton);
    // Removes what shows a slot; the next update makes it anew.
    void refresh(int slot);
    const Ref<Group>& group() const { return group_; }
    // What shows a slot, or nothing.
    Ref<DisplayObject> object(int slot) const;

  private:
    struct Place {
        double x = 0, y = 0, rotation = 0, xScale = 1, yScale = 1;
    };
    struct Part {
        const Attachment* attachment = nullptr;
        Ref<DisplayObject> object;
        Shape* shape = nullptr;          // the object, when it can be tinted
        Mesh* mesh = nullptr;            // the object, when it follows vertices
        MeshGroup* meshGroup = nullptr;  // the same for a group around a mesh
        Place target;                    // where the bone wants it
        Place applied;                   // where it was put last
        Place byHand;                    // what code did to it since
        std::optional<Colour> colour;
    };
    static Place placeOf(const Slot& slot);
    void change(Part& part, const Skeleton& skeleton, const Slot& slot);
    static void move(Part& part, const Place& target);
    static void moveVertices(Part& part, const std::vector<Vec2>& vertices);
    static void paint(Part& part, const Colour& colour);
    void sort(const Skeleton& skeleton);

    Ref<Group> group_;
    PartFactory factory_;
    std::vector<Part> parts_;  // by slot
};

// A slot's attachment as it is posed now. A region counts as a mesh of two triangles.
std::vector<MeshVertex> partVertices(const Skeleton& skeleton, const Slot& slot);
std::vector<std::uint32_t> partTriangles(const Slot& slot);
// A mesh for a slot's attachment, region or mesh, that follows its vertices.
Ref<Mesh> createPartMesh(Group& group, const Skeleton& skeleton, const Slot& slot, Fill fill);
// The same inside a group that stays in its middle.
Ref<MeshGroup> createPartMeshGroup(Group& group, const Skeleton& skeleton, const Slot& slot);

}  // namespace ruxi
