#pragma once

#include <filesystem>

namespace ruxi {

// Where the photo library lies (see `setPhotosHome`). The folder need not exist.
std::filesystem::path photosFolder();

}  // namespace ruxi
