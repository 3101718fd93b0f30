#include "engine/files/file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>

#include "engine/files/archive.h"
#include "engine/files/descriptor.h"
#include "engine/files/paths.h"

namespace ruxi {

namespace {

bool write(const std::optional<std::string>& path, std::string_view bytes, int flags) {
    if (!path) return false;
    Descriptor file(*path, O_WRONLY | O_CREAT | flags);
    const bool isWritten = file.size() && file.write(bytes);  // only into a plain file
    return file.close() && isWritten;
}

bool syncFolderOf(const std::string& path) {
    Descriptor folder(path.substr(0, path.rfind('/') + 1), O_RDONLY | O_DIRECTORY);
    return folder.isOpen() &&
           (folder.sync() || errno == EINVAL);  // some file systems need and know no such sync
}

const Archive* archiveFor(Folder folder) {
    return folder == Folder::resource ? resourceArchive() : nullptr;
}

enum class Lasting { no, yes };

bool writeCompared(const std::string& path, std::string_view bytes, Lasting lasting) {
    Descriptor file(path, O_RDWR | O_CREAT | O_EXCL);
    if (!file.isOpen() || !file.write(bytes)) return false;
    if (lasting == Lasting::yes && !file.sync()) return false;
    return file.holds(bytes) && file.close();
}

// Puts new bytes in the place of a file in one step.
bool replace(const std::optional<std::string>& path, std::string_view bytes, Lasting lasting) {
    if (!path) return false;
    const std::string temporary = *path + "@tmp";
    ::unlink(temporary.c_str());
    if (writeCompared(temporary, bytes, lasting) && std::rename(temporary.c_str(), path->c_str()) == 0) {
        return lasting == Lasting::no || syncFolderOf(*path);
    }
    ::unlink(temporary.c_str());
    return false;
}

}  // namespace

bool fileExists(std::string_view name, Folder folder) {
    if (const Archive* archive = archiveFor(folder)) return archive->has(name);
    const auto path = fullPath(name, folder);
    return path && ::access(path->c_str(), F_OK) == 0;
}

std::optional<std::string> readFile(std::string_view name, Folder folder) {
    if (const Archive* archive = archiveFor(folder)) return archive->read(name);
    const auto path = fullPath(name, folder);
    if (!path) return std::nullopt;
    const Descriptor file(*path, O_RDONLY);
    const auto size = file.size();
    return size ? file.read(0, *size) : std::nullopt;
}

std::optional<std::vector<std::string>> readLines(std::string_view name, Folder folder) {
    const auto bytes = readFile(name, folder);
    if (!bytes) return std::nullopt;
    std::vector<std::string> lines;
    for (std::size_t start = 0; start < bytes->size();) {
        const std::size_t end = std::min(bytes->find('\n', start), bytes->size());
        lines.push_back(bytes->substr(start, end - start));
        if (lines.back().ends_with('\r')) lines.back().pop_back();
        start = end + 1;
    }
    return lines;
}

bool writeFile(std::string_view name, std::string_view bytes, Folder folder) {
    return write(writablePath(name, folder), bytes, O_TRUNC);
}

bool appendFile(std::string_view name, std::string_view bytes, Folder folder) {
    return write(writablePath(name, folder), bytes, O_APPEND);
}

bool saveFile(std::string_view name, std::string_view bytes, Folder folder) {
    return replace(writablePath(name, folder), bytes, Lasting::yes);
}

bool copyFile(std::string_view from, Folder fromFolder, std::string_view to, Folder toFolder) {
    const auto bytes = readFile(from, fromFolder);
    return bytes && replace(writablePath(to, toFolder), *bytes, Lasting::no);
}

bool moveFile(std::string_view from, Folder fromFolder, std::string_view to, Folder toFolder) {
    const auto source = writableEntry(from, fromFolder);
    const auto target = writableEntry(to, toFolder);
    if (!source || !target) return false;
    if (std::rename(source->c_str(), target->c_str()) == 0) return true;
    if (errno != EXDEV) return false;
    // Another disk: the copy must be safe there before the source may go.
    const auto bytes = readFile(from, fromFolder);
    return bytes && saveFile(to, *bytes, toFolder) && deleteFile(from, fromFolder);
}

bool renameFile(std::string_view from, std::string_view to, Folder folder) {
    return moveFile(from, folder, to, folder);
}

bool deleteFile(std::string_view name, Folder folder) {
    const auto path = writableEntry(name, folder);
    return path && path != fullPath("", folder) && std::remove(path->c_str()) == 0;
}

std::optional<FileInfo> fileInfo(std::string_view name, Folder folder) {
    const auto path = fullPath(name, folder);
    struct stat facts;
    if (!path || ::stat(path->c_str(), &facts) != 0) return std::nullopt;
    return FileInfo{.size = static_cast<std::uint64_t>(facts.st_size),
                    .isFolder = S_ISDIR(facts.st_mode),
                    .changed = facts.st_mtim.tv_sec * 1000 + facts.st_mtim.tv_nsec / 1000000};
}

}  // namespace ruxi
