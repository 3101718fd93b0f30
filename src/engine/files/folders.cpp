#include "engine/files/folders.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <vector>

#include "engine/base/error.h"
#include "engine/files/paths.h"

namespace ruxi {

namespace fs = std::filesystem;

namespace {

const char* const programName = "ruxi-pintamo";

std::array<std::string, 4> basePaths;  // by Folder; real paths without links
int homeLock = -1;

// A folder the user's environment names, or its usual place below the home.
fs::path userFolder(const char* variable, const char* usual) {
    const char* named = std::getenv(variable);
    if (named && *named == '/') return named;
    const char* home = std::getenv("HOME");
    return fs::path(home && *home ? home : "/tmp") / usual;
}

// Keeps a folder for this copy of the program until it ends. False when another
// copy has it.
bool lockFolder(const fs::path& folder) {
    int lock = open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (lock < 0) return false;
    if (flock(lock, LOCK_EX | LOCK_NB) != 0) {
        close(lock);
        return false;
    }
    homeLock = lock;
    return true;
}

struct Places {
    fs::path data;
    fs::path caches;
};

// The first copy has the usual places, later ones numbered places beside them.
std::optional<Places> usualPlaces() {
    const fs::path data = userFolder("XDG_DATA_HOME", ".local/share");
    const fs::path caches = userFolder("XDG_CACHE_HOME", ".cache");
    for (int copy = 1; copy <= 100; ++copy) {
        std::string name = programName;
        if (copy > 1) name += "-" + std::to_string(copy);
        std::error_code error;
        fs::create_directories(data / name, error);
        if (error) return std::nullopt;
        if (lockFolder(data / name)) return Places{data / name, caches / name};
    }
    return std::nullopt;
}

// A folder that was asked for has no others beside it.
std::optional<Places> placesIn(const fs::path& home) {
    std::error_code error;
    fs::create_directories(home, error);
    if (!error && lockFolder(home)) return Places{home, home};
    logLine(home.string() +
            (error ? " cannot be made" : " cannot be written, or another copy of the program uses it"));
    return std::nullopt;
}

bool makeBase(Folder folder, const fs::path& path) {
    std::error_code error;
    fs::create_directories(path, error);
    const fs::path real = fs::canonical(path, error);
    if (error) return false;
    basePaths[static_cast<std::size_t>(folder)] = real.string();
    return true;
}

const std::string& basePath(Folder folder) {
    const std::string& path = basePaths[static_cast<std::size_t>(folder)];
    if (path.empty()) throw ProgramError("the base folders are not set, or one of them is missing");
    return path;
}

std::vector<std::string_view> partsOf(std::string_view name) {
    std::vector<std::string_view> parts;
    while (!name.empty()) {
        const std::size_t end = std::min(name.find('/'), name.size());
        const std::string_view part = name.substr(0, end);
        if (!part.empty() && part != ".") parts.push_back(part);
        name.remove_prefix(std::min(end + 1, name.size()));
    }
    return parts;
}

bool liesIn(const std::string& path, const std::string& base) {
    return path == base || path.starts_with(base == "/" ? base : base + "/");
}

void refuseResource(std::string_view name, Folder folder) {
    if (folder != Folder::resource) return;
    throw ProgramError("the resource folder is read-only: " + std::string(name));
}

std::optional<std::string> join(std::string_view name, Folder folder, bool followsLast) {
    const std::string& base = basePath(folder);
    if (!isSafeName(name)) return std::nullopt;
    const auto parts = partsOf(name);
    std::string path = base;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        path.append("/").append(parts[i]);
        if (!followsLast && i + 1 == parts.size()) break;
        std::error_code error;
        if (!fs::is_symlink(fs::symlink_status(path, error))) continue;
        // A link to nothing is refused too: writing through it would make its target.
        path = fs::canonical(path, error).string();
        if (error || !liesIn(path, base)) return std::nullopt;
    }
    return path;
}

}  // namespace

bool setBaseFolders(const std::string& home, const std::string& resourceDir) {
    basePaths.fill({});
    if (homeLock >= 0) close(homeLock);
    homeLock = -1;

    const std::optional<Places> places = home.empty() ? usualPlaces() : placesIn(home);
    if (!places) return false;
    std::error_code error;
    // Emptied below, so by a name that no folder of the user has.
    const fs::path temporary = places->caches / "ruxi-temporary";
    fs::remove_all(temporary, error);
    if (error) return false;
    if (!resourceDir.empty()) basePaths[0] = fs::canonical(resourceDir, error).string();
    return !error && makeBase(Folder::documents, places->data / "documents") &&
           makeBase(Folder::temporary, temporary) && makeBase(Folder::caches, places->caches / "caches");
}

bool isSafeName(std::string_view name) {
    if (name.starts_with('/') || name.find('\0') != std::string_view::npos) return false;
    for (std::string_view part : partsOf(name)) {
        if (part == "..") return false;
    }
    return true;
}

std::optional<std::string> fullPath(std::string_view name, Folder folder) {
    return join(name, folder, true);
}

std::optional<std::string> entryPath(std::string_view name, Folder folder) {
    return join(name, folder, false);
}

std::optional<std::string> writablePath(std::string_view name, Folder folder) {
    refuseResource(name, folder);
    return fullPath(name, folder);
}

std::optional<std::string> writableEntry(std::string_view name, Folder folder) {
    refuseResource(name, folder);
    return entryPath(name, folder);
}

}  // namespace ruxi
