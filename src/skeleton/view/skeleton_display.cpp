/*
 * Keeps one display object for each slot and fits it to the skeleton's pose on every update. When
 * a slot's attachment changes, the factory makes a new object; from then on meshes get new
 * vertices, while other objects get a place, a turn and a scale. Colour follows, and at the end
 * the group is put in drawing order. What other code does to a placed object is found by comparing
 * it with the values written last, and is kept on top of the pose.
 */
#include "skeleton/view/skeleton_display.h"

#include <utility>

namespace ruxi {

namespace {

bool isSeen(const Attachment* attachment) {
    return attachment &&
           (attachment->type == AttachmentType::region || attachment->type == AttachmentType::mesh);
}

// Keeps a scale that code has set, as a factor of the bone's own. Unknown where that is 0.
void keepFactor(double now, double applied, double target, double& byHand) {
    // With a target of 2, a scale set to 3 gives the factor 1.5. An untouched scale is passed
    // over, which spares the factor a needless rounding.
    if (now != applied && target != 0) byHand = now / target;
}

}  // namespace

std::vector<MeshVertex> partVertices(const Skeleton& skeleton, const Slot& slot) {
    // The triangles 0, 1, 2 and 2, 3, 0 count on this order, and so does the trimming of atlas
    // quads.
    static const std::vector<Vec2> corners = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    const auto* attachment = dynamic_cast<const MeshAttachment*>(slot.attachment);
    const std::vector<Vec2>& uvs = attachment ? attachment->uvs : corners;
    const std::vector<Vec2> places = skeleton.worldVertices(slot);
    std::vector<MeshVertex> vertices;
    for (std::size_t i = 0; i < places.size(); ++i)
        vertices.push_back({places[i].x, places[i].y, uvs[i].x, uvs[i].y});
    return vertices;
}

std::vector<std::uint32_t> partTriangles(const Slot& slot) {
    const auto* attachment = dynamic_cast<const MeshAttachment*>(slot.attachment);
    return attachment ? attachment->triangles : std::vector<std::uint32_t>{0, 1, 2, 2, 3, 0};
}

void SkeletonDisplay::update(const Skeleton& skeleton) {
    // Parts are numbered like the slots, not by drawing order, so an entry stays with its slot
    // when the order changes.
    parts_.resize(skeleton.slots.size());
    for (std::size_t i = 0; i < parts_.size(); ++i) {
        const Slot& slot = skeleton.slots[i];
        Part& part = parts_[i];
        if (part.attachment != slot.attachment) change(part, skeleton, slot);
        if (!part.object) continue;
        if (part.mesh)
            moveVertices(part, skeleton.worldVertices(slot));
        else if (part.meshGroup)
            part.meshGroup->setVertices(skeleton.worldVertices(slot));
        else
            move(part, placeOf(slot));
        paint(part, skeleton.colourOf(slot));
    }
    sort(skeleton);
}

Ref<DisplayObject> SkeletonDisplay::object(int slot) const {
    return slot >= 0 && slot < static_cast<int>(parts_.size()) ? parts_[slot].object : nullptr;
}

void SkeletonDisplay::refresh(int slot) {
    if (slot < 0 || slot >= static_cast<int>(parts_.size())) return;
    // The empty part left behind differs from a slot that has an attachment, so the next update
    // makes the object anew.
    if (const Part old = std::exchange(parts_[slot], Part()); old.object) old.object->removeSelf();
}

void SkeletonDisplay::change(Part& part, const Skeleton& skeleton, const Slot& slot) {
    if (part.object) part.object->removeSelf();
    // Everything else goes back to its defaults, so what code had added by hand to the old object
    // ends with it.
    part = {.attachment = slot.attachment};
    if (!isSeen(slot.attachment)) return;
    part.object = factory_(*group_, skeleton, slot);
    part.shape = dynamic_cast<Shape*>(part.object.get());
    // The factory may give a mesh of another shape. Only one with as many vertices as the
    // attachment can follow it vertex by vertex; any other is placed as a whole.
    if (auto* mesh = dynamic_cast<Mesh*>(part.object.get()))
        if (mesh->vertices().size() == skeleton.worldVertices(slot).size()) part.mesh = mesh;
    part.meshGroup = dynamic_cast<MeshGroup*>(part.object.get());
    if (part.meshGroup) part.shape = &part.meshGroup->mesh();
    if (part.shape) part.shape->fill.blendMode = slot.data->blendMode;
    if (!part.object || part.mesh) return;
    const DisplayObject& object = *part.object;
    // Starts with what the factory set, so that its own values don't count as changes by hand in
    // the first move.
    part.applied = {object.x, object.y, object.rotation, object.xScale, object.yScale};
}

// Pictures have y down, attachments up: their own y axis is turned round first.
SkeletonDisplay::Place SkeletonDisplay::placeOf(const Slot& slot) {
    Transform world = slot.bone->world;
    if (const auto* region = dynamic_cast<const RegionAttachment*>(slot.attachment))
        world = world * region->transform();
    // With a = 2 and d = -3 and the rest 0, the result is no turn and scales of 2 and 3. With d =
    // 3 the picture is mirrored: half a turn, and scales of -2 and 3. Only the x scale is ever
    // negative.
    const bool isMirrored = world.determinant() > 0;
    const double xLength = std::hypot(world.a, world.b), yLength = std::hypot(world.c, world.d);
    const double sign = isMirrored ? -1 : 1;
    // When the x axis has shrunk to nothing it has no direction, so the turn is taken from the y
    // axis.
    const double turn =
        xLength > 0 ? std::atan2(world.b * sign, world.a * sign) : std::atan2(world.c, -world.d);
    return {world.x0, world.y0, degrees(turn), xLength * sign, yLength};
}

void SkeletonDisplay::move(Part& part, const Place& target) {
    DisplayObject& object = *part.object;
    Place& byHand = part.byHand;
    // If x was written as 100 and is now 110, code has moved the object by 10; a new target of 120
    // then gives 130. Offsets add up over the updates.
    byHand.x += object.x - part.applied.x;
    byHand.y += object.y - part.applied.y;
    byHand.rotation += object.rotation - part.applied.rotation;
    keepFactor(object.xScale, part.applied.xScale, part.target.xScale, byHand.xScale);
    keepFactor(object.yScale, part.applied.yScale, part.target.yScale, byHand.yScale);

    // The steps above compare with the last update's target and result, so these may be
    // overwritten only now.
    part.target = target;
    part.applied = {target.x + byHand.x, target.y + byHand.y, target.rotation + byHand.rotation,
                    target.xScale * byHand.xScale, target.yScale * byHand.yScale};
    object.x = part.applied.x;
    object.y = part.applied.y;
    object.rotation = part.applied.rotation;
    object.xScale = part.applied.xScale;
    object.yScale = part.applied.yScale;
}

void SkeletonDisplay::moveVertices(Part& part, const std::vector<Vec2>& vertices) {
    for (int i = 0; i < static_cast<int>(vertices.size()); ++i) {
        const MeshVertex& old = part.mesh->vertices()[i];
        // Texture coordinates are kept as the mesh has them. The index fits both lists because
        // change accepts only a mesh with an equal count.
        if (old.x != vertices[i].x || old.y != vertices[i].y)
            part.mesh->setVertex(i, {vertices[i].x, vertices[i].y, old.u, old.v});
    }
}

void SkeletonDisplay::paint(Part& part, const Colour& colour) {
    // A colour or alpha that code has set on the object therefore stays until the slot's own
    // colour changes.
    if (part.colour == colour) return;
    part.colour = colour;
    if (part.shape) part.shape->setFillColor(colour.r, colour.g, colour.b);
    part.object->alpha = colour.a;
}

void SkeletonDisplay::sort(const Skeleton& skeleton) {
    std::vector<const Ref<DisplayObject>*> inOrder;
    // Objects that code has moved into another group are passed over, so they are not pulled back.
    for (const int slot : skeleton.drawOrder)
        if (const Part& part = parts_[slot]; part.object && part.object->parent() == group_.get())
            inOrder.push_back(&part.object);
    // Most often nothing changed.
    int place = group_->count() - static_cast<int>(inOrder.size());
    // The parts belong at the end of the group: with 10 children and 4 parts, places 6 to 9 are
    // compared.
    bool isSorted = true;
    for (const Ref<DisplayObject>* object : inOrder) isSorted = isSorted && group_->child(place++) == *object;
    if (isSorted) return;
    // Each one goes to the end in turn, which leaves them in drawing order, in front of any other
    // children.
    for (const Ref<DisplayObject>* object : inOrder) group_->insert(*object);
}

Ref<Mesh> createPartMesh(Group& group, const Skeleton& skeleton, const Slot& slot, Fill fill) {
    // Has one vertex for each that worldVertices gives, so change lets it follow the pose vertex
    // by vertex.
    const Ref<Mesh> mesh = createIn<Mesh>(group, partVertices(skeleton, slot), partTriangles(slot), true);
    mesh->fill = std::move(fill);
    mesh->name = slot.attachment->name;
    return mesh;
}

Ref<MeshGroup> createPartMeshGroup(Group& group, const Skeleton& skeleton, const Slot& slot) {
    const Ref<MeshGroup> mesh = createIn<MeshGroup>(group, partVertices(skeleton, slot), partTriangles(slot));
    // The slot must show an attachment, as its name is read here.
    mesh->name = slot.attachment->name;
    return mesh;
}

}  // namespace ruxi
