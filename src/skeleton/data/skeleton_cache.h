#pragma once

#include <memory>
#include <string>

#include "skeleton/data/skeleton_data.h"

namespace ruxi {

// A skeleton by its path. One that was made in memory has a path too, but no
// file: it is there as long as someone holds this, or its data.
struct SkeletonFile {
    std::string path;
    std::shared_ptr<const Json> document;  // empty for a file
};
SkeletonFile registerSkeleton(std::string path, Json document);

// The data of a skeleton file, or of a registered one. It is shared by all who
// ask for the same path and scale, and goes with the last who holds it.
std::shared_ptr<const SkeletonData> loadSkeletonData(const std::string& path, double scale = 1);
// The next request reads it again.
void clearSkeletonDataCache(const std::string& path);

}  // namespace ruxi
