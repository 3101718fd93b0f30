#pragma once

#include <memory>
#include <string>

#include "engine/files/folders.h"
#include "skeleton/data/skeleton_data.h"

namespace ruxi {

// Makes attachments while a skeleton is read. One that returns nothing leaves
// the attachment out.
class AttachmentLoader {
  public:
    virtual ~AttachmentLoader() = default;
    virtual std::shared_ptr<RegionAttachment> newRegionAttachment(const Skin& skin, const std::string& name,
                                                                  const std::string& path);
    virtual std::shared_ptr<MeshAttachment> newMeshAttachment(const Skin& skin, const std::string& name,
                                                              const std::string& path);
    virtual std::shared_ptr<VertexAttachment> newBoundingBoxAttachment(const Skin& skin,
                                                                       const std::string& name);
    virtual std::shared_ptr<PathAttachment> newPathAttachment(const Skin& skin, const std::string& name);
};

// Reads skeletons, JSON of version 3.5. Invalid data throws ProgramError
// with a message that names it.
class SkeletonJson {
  public:
    explicit SkeletonJson(std::shared_ptr<AttachmentLoader> loader = nullptr);

    double scale = 1;  // multiplies all lengths

    // A document, or its text. The same value can be read again, at another scale.
    std::shared_ptr<SkeletonData> readSkeletonData(const Json& document) const;
    std::shared_ptr<SkeletonData> readSkeletonDataFile(const std::string& path,
                                                       Folder folder = Folder::resource) const;

  private:
    std::shared_ptr<AttachmentLoader> loader_;
};

// A decoded skeleton file. Throws when there is none or it is damaged.
Json loadSkeletonDocument(const std::string& path, Folder folder = Folder::resource);

}  // namespace ruxi
