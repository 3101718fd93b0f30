#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/folders.h"

namespace ruxi {

// Makes a folder with all its missing parents; true when it is there afterwards.
bool makeFolder(std::string_view name, Folder folder = Folder::documents);

// The names of the files and folders in a folder, sorted; with an `ending` only
// those that end with it, in small or capital letters. Nothing when there is no
// such folder.
std::optional<std::vector<std::string>> listFolder(std::string_view name, Folder folder = Folder::documents,
                                                   std::string_view ending = "");

// All there is below a folder, by names relative to the base folder. Links count
// as files and are not followed.
struct FolderTree {
    std::vector<std::string> files;
    std::vector<std::string> folders;  // the folder itself first, each before what lies in it
};
std::optional<FolderTree> listTree(std::string_view name, Folder folder = Folder::documents);

// Deletes a folder with all it holds, or a single file. Links are removed, not
// followed. With `keepsTop` the folder itself stays, empty. Only the top of a base
// folder can't go. True when nothing of it is left.
bool deleteTree(std::string_view name, Folder folder = Folder::documents, bool keepsTop = false);

}  // namespace ruxi
