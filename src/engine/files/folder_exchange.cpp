#include "engine/files/folder_exchange.h"

#include <fcntl.h>
#include <stdio.h>

#include "engine/files/descriptor.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "engine/files/paths.h"

namespace ruxi {

namespace {

constexpr std::string_view newEnding = "@new", oldEnding = "@old";

std::string with(std::string_view name, std::string_view ending) {
    return std::string(name).append(ending);
}

bool swap(const std::string& one, const std::string& other) {
    return ::renameat2(AT_FDCWD, one.c_str(), AT_FDCWD, other.c_str(), RENAME_EXCHANGE) == 0;
}

// Where the file system can't exchange: for a moment there is only the one aside.
bool replaceInSteps(std::string_view name, Folder folder) {
    const std::string aside = with(name, oldEnding);
    deleteTree(aside, folder);
    if (!renameFile(name, aside, folder)) return false;
    if (renameFile(besideFolder(name), name, folder)) return true;
    renameFile(aside, name, folder);
    return false;
}

}  // namespace

std::string besideFolder(std::string_view name) {
    return with(name, newEnding);
}

bool exchangeFolder(std::string_view name, Folder folder) {
    const std::string beside = besideFolder(name);
    const auto path = writableEntry(name, folder), besidePath = writableEntry(beside, folder);
    if (!path || !besidePath) return false;
    const bool isDone = !fileExists(name, folder) ? renameFile(beside, name, folder)
                                                  : swap(*besidePath, *path) || replaceInSteps(name, folder);
    if (!isDone) return false;
    Descriptor(path->substr(0, path->rfind('/') + 1), O_RDONLY | O_DIRECTORY).sync();
    deleteTree(beside, folder);
    deleteTree(with(name, oldEnding), folder);
    return true;
}

void restoreFolders(std::string_view parent, Folder folder) {
    for (const std::string& entry : listFolder(parent, folder).value_or(std::vector<std::string>())) {
        const std::string path = with(parent, "/") + entry;
        if (entry.ends_with(oldEnding)) {
            const std::string name = path.substr(0, path.size() - oldEnding.size());
            fileExists(name, folder) ? deleteTree(path, folder) : renameFile(path, name, folder);
        } else if (entry.ends_with(newEnding)) {
            deleteTree(path, folder);
        }
    }
}

}  // namespace ruxi
