/*
 * Draws a skeleton with few meshes by joining slots that follow each other and look alike. On each
 * update batchesOf walks the drawing order and gathers vertices and indices anew, then show
 * matches each batch with the entry of shown_ at the same place. A mesh whose attachments are the
 * same only gets new vertices and colour; otherwise it is replaced. The meshes stand in the group
 * in the order of shown_, which is what keeps the drawing order.
 */
#include "skeleton/view/batched_display.h"

#include <utility>

#include "skeleton/view/skeleton_display.h"

namespace ruxi {

namespace {

// Nothing for an attachment that is never seen.
const std::string* pictureNameOf(const Attachment* attachment) {
    // The cast of a null pointer is null, so an empty slot ends as nothing too.
    if (const auto* region = dynamic_cast<const RegionAttachment*>(attachment)) return &region->path;
    const auto* mesh = dynamic_cast<const MeshAttachment*>(attachment);
    return mesh ? &mesh->path : nullptr;
}

// Draws in the corners of a quad where the atlas has left out an empty border.
void trim(std::vector<MeshVertex>& quad, const AtlasRegion& region) {
    // Counts on the corner order of partVertices: the second lies across from the first, the
    // fourth below it. The axes are taken before the loop, which overwrites the corners.
    const Vec2 origin{quad[0].x, quad[0].y};
    const Vec2 across = Vec2{quad[1].x, quad[1].y} - origin, down = Vec2{quad[3].x, quad[3].y} - origin;
    // The offset counts from the bottom. With 100 as the original height, 80 kept and an offset of
    // 5, the top border is 15, and the corners come to 0.15 and 0.95 of the height.
    const double top = region.orig.y - region.offset.y - region.size.y;
    for (MeshVertex& corner : quad) {
        const Vec2 place = origin + across * ((region.offset.x + corner.u * region.size.x) / region.orig.x) +
                           down * ((top + corner.v * region.size.y) / region.orig.y);
        corner.x = place.x;
        corner.y = place.y;
    }
}

// With texture coordinates over the whole page.
std::vector<MeshVertex> verticesOn(const AtlasFrame& frame, const Skeleton& skeleton, const Slot& slot) {
    std::vector<MeshVertex> vertices = partVertices(skeleton, slot);
    // Has to come before the loop below, since it reads u and v as shares of the picture, not of
    // the page.
    if (slot.attachment->type == AttachmentType::region) trim(vertices, frame.region);
    const TextureArea& area = frame.picture.area;
    for (MeshVertex& vertex : vertices) {
        const Vec2 uv = frame.turned({vertex.u, vertex.v});
        // In an area that starts at 0.5 and is 0.25 wide, a share of 1 becomes 0.75.
        vertex.u = area.x + uv.x * area.width;
        vertex.v = area.y + uv.y * area.height;
    }
    return vertices;
}

}  // namespace

BatchedDisplay::BatchedDisplay(Ref<Group> group, const std::string& atlasPath) : group_(std::move(group)) {
    std::optional<AtlasFrames> frames = loadAtlasFrames(atlasPath);
    if (!frames) throw ProgramError("Atlas not found: " + atlasPath);
    frames_ = std::move(*frames);
}

void BatchedDisplay::update(const Skeleton& skeleton) {
    // Built before any mesh is touched, so a missing region throws while the old picture is still
    // whole.
    const std::vector<Batch> batches = batchesOf(skeleton);
    // Surplus meshes must leave the group before their entries go. After this, resize can only add
    // entries, which have no mesh yet.
    for (; shown_.size() > batches.size(); shown_.pop_back()) shown_.back().mesh->removeSelf();
    shown_.resize(batches.size());
    for (int i = 0; i < std::ssize(batches); ++i) show(batches[i], i);
}

std::vector<BatchedDisplay::Batch> BatchedDisplay::batchesOf(const Skeleton& skeleton) const {
    std::vector<Batch> batches;
    for (const int index : skeleton.drawOrder) {
        const Slot& slot = skeleton.slots[index];
        const std::string* name = pictureNameOf(slot.attachment);
        if (!name) continue;
        const auto found = frames_.find(*name);
        if (found == frames_.end()) throw ProgramError("Region not found in atlas: " + *name);
        const AtlasFrame& frame = found->second;

        const Batch look{frame.picture.texture, skeleton.colourOf(slot), slot.data->blendMode};
        const auto fits = [&look](const Batch& batch) {
            return batch.page == look.page && batch.colour == look.colour &&
                   batch.blendMode == look.blendMode;
        };
        // Only the last batch may be joined; adding to an earlier one would draw the slot behind
        // those in between.
        if (batches.empty() || !fits(batches.back())) batches.push_back(look);
        Batch& batch = batches.back();
        batch.attachments.push_back(slot.attachment);
        // Indices of a part start at 0 and are shifted by the vertices already there: after one
        // quad, 0, 1, 2, 2, 3, 0 becomes 4, 5, 6, 6, 7, 4.
        const auto first = static_cast<std::uint32_t>(batch.vertices.size());
        for (const std::uint32_t vertex : partTriangles(slot)) batch.indices.push_back(first + vertex);
        for (const MeshVertex& vertex : verticesOn(frame, skeleton, slot)) batch.vertices.push_back(vertex);
    }
    return batches;
}

void BatchedDisplay::show(const Batch& batch, int place) {
    Shown& shown = shown_[place];
    // The same attachments in the same order mean the same triangles, so the indices can stay. A
    // new entry never matches, because its list is empty and a batch holds at least one
    // attachment; so there is a mesh here.
    if (shown.attachments == batch.attachments) {
        shown.mesh->setVertices(batch.vertices);
    } else {
        if (shown.mesh) shown.mesh->removeSelf();
        shown = {batch.attachments, createIn<Mesh>(*group_, batch.vertices, batch.indices, true)};
        shown.mesh->fill = Picture(batch.page);
        shown.mesh->fill.blendMode = batch.blendMode;
        group_->insert(place, shown.mesh);
    }
    // Set each time, as the colour can change while the attachments stay.
    shown.mesh->setFillColor(batch.colour.r, batch.colour.g, batch.colour.b);
    shown.mesh->alpha = batch.colour.a;
}

}  // namespace ruxi
