#pragma once

#include <string>

#include "engine/files/folders.h"

// Stricter forms of `engine/files/listing.h`: they work on folders below a base folder only, never on
// a file or on the base folder itself.
namespace ruxi::spare {

bool hasFloder(const std::string& path, Folder baseDir = Folder::documents);
// Makes no missing parent. An empty `parent` is the base folder.
bool newAFloder(const std::string& name, const std::string& parent = "", Folder baseDir = Folder::documents);
// With `keepRoot` the folder itself stays, empty. False when there is none, or something is left.
bool deleteTargetDirectory(const std::string& path, Folder baseDir = Folder::documents,
                           bool keepRoot = false);

}  // namespace ruxi::spare
