/*
 * Turns an atlas into a factory that makes the display object for a slot of a skeleton. The frames
 * are loaded once and move into the returned function, which looks them up by the name of the
 * slot's attachment. A region becomes a rectangle and other attachments a mesh; without a matching
 * frame the object is still made, but has no fill.
 */
#include "spare/skeletons/atlas_loader.h"

#include "lib/system/path_info.h"
#include "skeleton/view/atlas_frames.h"

namespace ruxi::spare {

namespace {

Ref<DisplayObject> createImage(Group& group, const RegionAttachment& attachment, const AtlasFrame* frame) {
    const Ref<Rect> image = createIn<Rect>(group, 0, 0, attachment.width, attachment.height);
    image->name = attachment.name;
    image->fill = frame ? Fill(frame->picture) : Fill::none();
    // The rectangle keeps the attachment's size; only the fill is turned for a region stored on
    // its side.
    if (frame && frame->region.rotate) image->fill.rotation = 90;
    return image;
}

Ref<DisplayObject> createMesh(Group& group, const Skeleton& skeleton, const Slot& slot,
                              const AtlasFrame* frame) {
    const Ref<Mesh> mesh = createPartMesh(group, skeleton, slot, frame ? Fill(frame->picture) : Fill::none());
    for (int i = 0; frame && i < std::ssize(mesh->vertices()); ++i) {
        const MeshVertex vertex = mesh->vertices()[i];
        // For a mesh the texture coordinates are turned instead, and the positions stay. Without a
        // frame the loop does not run.
        const Vec2 uv = frame->turned({vertex.u, vertex.v});
        mesh->setVertex(i, {vertex.x, vertex.y, uv.x, uv.y});
    }
    return mesh;
}

}  // namespace

std::optional<PartFactory> loadAtlasParts(const std::string& atlasName, std::string folder) {
    // An empty folder stays empty, since a slash alone would point to the root.
    if (!folder.empty() && !folder.ends_with('/')) folder += '/';
    std::optional<AtlasFrames> frames = loadAtlasFrames(folder + atlasName);
    if (!frames) {
        logLine("Error: " + pathinfo(atlasName).basename + ".atlas doesn't exist!");
        return std::nullopt;
    }
    return [frames = std::move(*frames)](Group& group, const Skeleton& skeleton, const Slot& slot) {
        // The slot must have an attachment. The frame pointer below leads into the map that this
        // function owns.
        const auto found = frames.find(slot.attachment->name);
        const AtlasFrame* frame = found == frames.end() ? nullptr : &found->second;
        const auto* region = dynamic_cast<const RegionAttachment*>(slot.attachment);
        return region ? createImage(group, *region, frame) : createMesh(group, skeleton, slot, frame);
    };
}

}  // namespace ruxi::spare
