/*
 * Puts checks in front of the engine's folder calls, so that a refused path gives false and never
 * reaches them. Making a folder below a parent and deleting one both go through hasFloder first.
 */
#include "spare/graphics/folder_tools.h"

#include "engine/files/file.h"
#include "engine/files/listing.h"

namespace ruxi::spare {

namespace {

// Not "", "." or "./" either.
bool liesBelowBase(const std::string& path) {
    // At least one character other than a dot or slash is needed, since a path such as "./" would
    // name the base folder itself.
    return isSafeName(path) && path.find_first_not_of("./") != std::string::npos;
}

}  // namespace

bool hasFloder(const std::string& path, Folder baseDir) {
    return liesBelowBase(path) && fileInfo(path, baseDir).value_or(FileInfo()).isFolder;
}

bool newAFloder(const std::string& name, const std::string& parent, Folder baseDir) {
    if (!liesBelowBase(name)) return false;
    if (parent.empty()) return makeFolder(name, baseDir);
    return hasFloder(parent, baseDir) && makeFolder(parent + "/" + name, baseDir);
}

bool deleteTargetDirectory(const std::string& path, Folder baseDir, bool keepRoot) {
    return hasFloder(path, baseDir) && deleteTree(path, baseDir, keepRoot);
}

}  // namespace ruxi::spare
