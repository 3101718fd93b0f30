#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/picture_codec.h"
#include "engine/files/early_work.h"
#include "engine/files/folders.h"

// What happens to picture files beside the main thread. Textures belong to that, so workers are given plain
// data.

namespace ruxi {

struct LoadedPicture {
    std::shared_ptr<const RawPicture> pixels;  // premultiplied; nothing when the file is missing or damaged
    bool isMissing = false;
    bool isOpaque = false;
    std::shared_ptr<void> claimOnMemory;  // until somebody takes the picture
};

// On its way into memory.
class PictureFile {
  public:
    PictureFile(const std::string& path, Folder folder);

    // Loads it soon, unless much is in memory already that nobody has needed yet.
    void beginEarly();
    void begin();
    // Returns the picture as soon as it is there. To be called once.
    LoadedPicture take() { return work_.take(); }

  private:
    EarlyWork<LoadedPicture> work_;
};

bool isOpaque(const RawPicture& picture);

Workers& pictureWorkers();

}  // namespace ruxi
