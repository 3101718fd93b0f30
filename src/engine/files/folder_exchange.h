#pragma once

#include <string>
#include <string_view>

#include "engine/files/folders.h"

// Saves a folder of files so that a crash at any moment leaves the old or the new one
// whole: the new one is made beside it, and then the two change places.

namespace ruxi {

// Where to make the new folder.
std::string besideFolder(std::string_view name);

// Puts what was made there in the place of the folder, if there was one. False when
// the old one is still there, or still missing.
bool exchangeFolder(std::string_view name, Folder folder = Folder::documents);

// For the start of the program: what a crash left half-way among the folders in
// `parent` is put back or cleared away.
void restoreFolders(std::string_view parent, Folder folder = Folder::documents);

}  // namespace ruxi
