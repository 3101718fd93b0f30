#include "engine/files/listing.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/files/archive.h"
#include "engine/files/paths.h"

namespace ruxi {

namespace fs = std::filesystem;

namespace {

char smallLetter(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}

bool endsWith(std::string_view name, std::string_view ending) {
    return name.size() >= ending.size() &&
           std::equal(ending.rbegin(), ending.rend(), name.rbegin(),
                      [](char a, char b) { return smallLetter(a) == smallLetter(b); });
}

bool isRealFolder(const fs::path& path) {
    std::error_code error;
    return fs::is_directory(fs::symlink_status(path, error));
}

std::optional<std::vector<std::string>> namesIn(const fs::path& path) {
    std::error_code error;
    std::vector<std::string> names;
    for (fs::directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error)) {
        names.push_back(entry->path().filename().string());
    }
    if (error) return std::nullopt;
    std::sort(names.begin(), names.end());
    return names;
}

// An archive knows a folder only by the files in it.
std::optional<std::vector<std::string>> namesIn(const Archive& archive, std::string folder) {
    if (!folder.empty() && !folder.ends_with('/')) folder += '/';
    std::set<std::string> names;
    for (const std::string& path : archive.names())
        if (path.starts_with(folder))
            names.insert(path.substr(folder.size(), path.find('/', folder.size()) - folder.size()));
    if (names.empty()) return std::nullopt;
    return std::vector(names.begin(), names.end());
}

bool collect(const std::string& name, const fs::path& path, FolderTree& tree) {
    const auto entries = namesIn(path);
    if (!entries) return false;
    tree.folders.push_back(name);
    for (const std::string& entry : *entries) {
        const std::string below = name.empty() ? entry : name + "/" + entry;
        if (!isRealFolder(path / entry)) {
            tree.files.push_back(below);
        } else if (!collect(below, path / entry, tree)) {
            return false;
        }
    }
    return true;
}

}  // namespace

bool makeFolder(std::string_view name, Folder folder) {
    const auto path = writablePath(name, folder);
    if (!path) return false;
    std::error_code error;
    fs::create_directories(*path, error);
    return fs::is_directory(*path, error);
}

std::optional<std::vector<std::string>> listFolder(std::string_view name, Folder folder,
                                                   std::string_view ending) {
    const auto path = fullPath(name, folder);
    if (!path) return std::nullopt;
    const Archive* archive = folder == Folder::resource ? resourceArchive() : nullptr;
    auto names = archive ? namesIn(*archive, std::string(name)) : namesIn(*path);
    const auto isLeftOut = [&](const std::string& entry) {
        return entry == ".DS_Store" || !endsWith(entry, ending);
    };
    if (names) std::erase_if(*names, isLeftOut);
    return names;
}

std::optional<FolderTree> listTree(std::string_view name, Folder folder) {
    while (name.ends_with('/')) name.remove_suffix(1);
    const auto path = fullPath(name, folder);
    FolderTree tree;
    if (!path || !collect(std::string(name), *path, tree)) return std::nullopt;
    return tree;
}

bool deleteTree(std::string_view name, Folder folder, bool keepsTop) {
    const auto path = writableEntry(name, folder);
    if (!path) return false;
    std::error_code error;
    if (!isRealFolder(*path) || !keepsTop) {
        if (path == fullPath("", folder)) return false;
        fs::remove_all(*path, error);
        return !error;
    }
    const auto names = namesIn(*path);
    if (!names) return false;
    bool isEmpty = true;
    for (const std::string& entry : *names) {
        fs::remove_all(fs::path(*path) / entry, error);
        if (error) isEmpty = false;
    }
    return isEmpty;
}

}  // namespace ruxi
