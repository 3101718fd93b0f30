#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/folders.h"

// Files by name in a base folder, the documents folder unless another is given. Bytes are held in
// strings. A name that is not safe (see folders.h) counts as missing for reads and fails for
// writes. Writing to the resource folder throws a ProgramError. Folders on the way are not made:
// see makeFolder().

namespace ruxi {

// A file or a folder, or an entry of the archive that serves the resource folder.
bool fileExists(std::string_view name, Folder folder = Folder::documents);

// All bytes of a file; nothing when there is none, or it cannot be read. What is not a
// plain file, such as a named pipe, cannot.
std::optional<std::string> readFile(std::string_view name, Folder folder = Folder::documents);

// The lines of a text file, without their ends.
std::optional<std::vector<std::string>> readLines(std::string_view name, Folder folder = Folder::documents);

// Writes a file that may be lost or made again. For what must survive a crash
// there is saveFile().
bool writeFile(std::string_view name, std::string_view bytes, Folder folder = Folder::documents);
bool appendFile(std::string_view name, std::string_view bytes, Folder folder = Folder::documents);

// Saves so that a crash at any moment leaves the old or the new file whole. True
// once the new one is in place and on the disk.
bool saveFile(std::string_view name, std::string_view bytes, Folder folder = Folder::documents);

bool copyFile(std::string_view from, Folder fromFolder, std::string_view to, Folder toFolder);

// Deletes the source only after the copy was compared with it.
bool moveFile(std::string_view from, Folder fromFolder, std::string_view to, Folder toFolder);

// Renames a file or folder; a file already under the new name is replaced.
bool renameFile(std::string_view from, std::string_view to, Folder folder = Folder::documents);

// Deletes a file or a link, or an empty folder. False when there was none.
bool deleteFile(std::string_view name, Folder folder = Folder::documents);

struct FileInfo {
    std::uint64_t size = 0;
    bool isFolder = false;
    std::int64_t changed = 0;  // ms since 1970
};
std::optional<FileInfo> fileInfo(std::string_view name, Folder folder = Folder::documents);

}  // namespace ruxi
