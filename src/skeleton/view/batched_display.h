#pragma once

#include <string>
#include <vector>

#include "engine/display/group.h"
#include "engine/display/mesh.h"
#include "skeleton/pose/skeleton.h"
#include "skeleton/view/atlas_frames.h"

namespace ruxi {

// Shows a skeleton from its atlas in as few meshes as can be: one for each run of slots that
// agree in page, colour and blend mode. A mesh is made anew when its attachments change.
class BatchedDisplay {
  public:
    // Throws when the atlas is missing or damaged.
    BatchedDisplay(Ref<Group> group, const std::string& atlasPath);

    // Throws for an attachment that the atlas has no region for.
    void update(const Skeleton& skeleton);

  private:
    struct Batch {
        Ref<Texture> page;
        Colour colour;
        BlendMode blendMode = BlendMode::normal;
        std::vector<const Attachment*> attachments;
        std::vector<MeshVertex> vertices;
        std::vector<std::uint32_t> indices;
    };
    struct Shown {
        std::vector<const Attachment*> attachments;
        Ref<Mesh> mesh;
    };
    std::vector<Batch> batchesOf(const Skeleton& skeleton) const;
    void show(const Batch& batch, int place);

    Ref<Group> group_;
    AtlasFrames frames_;
    std::vector<Shown> shown_;  // back to front
};

}  // namespace ruxi
