#include "engine/files/folders.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/start_failure.h"
#include "engine/files/paths.h"

namespace ruxi {

namespace fs = std::filesystem;

namespace {

const char* const programName = "ruxi-pintamo";

std::array<std::string, 4> basePaths;  // by Folder; real paths without links
int homeLock = -1;
fs::path besideHome;  // where the numbered folders of further copies lie
OtherCopy other = OtherCopy::none;

// A folder the user's environment names, or its usual place below the home. Empty without a home:
// a place that all users share would hand one child's drawings to the next.
fs::path userFolder(const char* variable, const char* usual) {
    const char* named = std::getenv(variable);
    if (named && *named == '/') return named;
    const char* home = std::getenv("HOME");
    if (home && *home) return fs::path(home) / usual;
    const passwd* account = getpwuid(geteuid());
    return account && *account->pw_dir == '/' ? fs::path(account->pw_dir) / usual : fs::path();
}

bool refuseFolder(const fs::path& folder, const char* action, const std::error_code& error) {
    return refuseStart(std::string("cannot ") + action + " the folder " + folder.string() + ": " +
                       error.message());
}

bool makeFolders(const fs::path& folder) {
    std::error_code error;
    fs::create_directories(folder, error);
    return !error || refuseFolder(folder, "make", error);
}

// A lock file that a start under another user left may be read-only for this one, or
// not even that: then the folder itself serves.
int openLock(const fs::path& folder) {
    const fs::path file = folder / "lock";
    constexpr int flags = O_CLOEXEC | O_NONBLOCK;
    int lock = open(file.c_str(), O_RDWR | O_CREAT | flags, 0644);
    if (lock < 0) lock = open(file.c_str(), O_RDONLY | flags);
    return lock >= 0 ? lock : open(folder.c_str(), O_RDONLY | flags);
}

bool isHeldByOther(int lock) {
    return lock >= 0 && flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

// A byte in the lock file calls the copy that holds it. That changes the byte when it hears of the call, and
// again once its window is in front.
constexpr char noCall = ' ', newCall = '!', heardCall = '.';
// Behind it stands the process of a second window, or 0.
constexpr off_t signaturePlace = 4;

char callIn(int lock) {
    char call = noCall;
    return pread(lock, &call, 1, 0) == 1 ? call : noCall;
}

bool writeCall(int lock, char call) {
    return pwrite(lock, &call, 1, 0) == 1;
}

// A disk that refuses it only keeps copiesBeside() from finding this copy.
void signLock(pid_t process) {
    [[maybe_unused]] const ssize_t written = pwrite(homeLock, &process, sizeof process, signaturePlace);
}

// The holder may only be starting, since children click twice; or be about to end, and then the lock is free.
// Once it has heard, it comes soon or never.
void callHolder(int lock) {
    constexpr std::chrono::milliseconds pause{50}, longestStart{10'000}, longestWay{2000};
    if (!writeCall(lock, newCall)) return;
    auto waited = pause * 0, onItsWay = pause * 0;
    for (; waited < longestStart && onItsWay < longestWay && isHeldByOther(lock); waited += pause) {
        const char call = callIn(lock);
        if (call == noCall) {
            other = OtherCopy::called;
            return;
        }
        if (call == heardCall) onItsWay += pause;
        if (usleep(std::chrono::microseconds(pause).count()) != 0) return;  // a signal: this start is to end
    }
}

// Keeps a folder for this copy of the program until it ends. False only when another
// copy holds it: a file system without locks is no reason to hide the drawings.
bool lockFolder(const fs::path& folder, CopyKind kind) {
    const int lock = openLock(folder);
    if (isHeldByOther(lock)) {
        if (kind == CopyKind::only) callHolder(lock);
        if (other == OtherCopy::called || isHeldByOther(lock)) {
            if (kind == CopyKind::only && other == OtherCopy::none) other = OtherCopy::silent;
            close(lock);
            return false;
        }
    }
    homeLock = lock;
    answerCallToFront();  // meant for a copy that has gone
    signLock(0);
    return true;
}

struct Places {
    fs::path data;
    fs::path caches;
};

constexpr int mostCopies = 100;

fs::path folderOf(int copy, const fs::path& data) {
    return data / (copy > 1 ? programName + ("-" + std::to_string(copy)) : std::string(programName));
}

std::nullopt_t refuseTaken(const std::string& reason) {
    if (other != OtherCopy::called) refuseStart(reason);
    return std::nullopt;
}

// The first copy has the usual places, later ones numbered places beside them, or in the home.
std::optional<Places> freePlaces(const fs::path& home, CopyKind kind) {
    const fs::path data = home.empty() ? userFolder("XDG_DATA_HOME", ".local/share") : home;
    const fs::path caches = home.empty() ? userFolder("XDG_CACHE_HOME", ".cache") : home;
    if (data.empty() || caches.empty()) {
        refuseStart("this user has no home folder: name one with --home");
        return std::nullopt;
    }
    for (int copy = kind == CopyKind::further ? 2 : 1; copy <= mostCopies; ++copy) {
        const fs::path folder = folderOf(copy, data);
        if (!makeFolders(folder)) return std::nullopt;
        if (lockFolder(folder, kind)) return Places{folder, folderOf(copy, caches)};
        if (kind != CopyKind::only) continue;
        return refuseTaken("Ruxi Pintamo is open already.");
    }
    refuseStart("too many copies of the program use the folders in " + data.string());
    return std::nullopt;
}

// A folder that was asked for has no others beside it.
std::optional<Places> placesIn(const fs::path& home, CopyKind kind) {
    if (!makeFolders(home)) return std::nullopt;
    if (lockFolder(home, kind)) return Places{home, home};
    return refuseTaken("another copy of the program uses the folder " + home.string());
}

bool setBase(Folder folder, const fs::path& path) {
    std::error_code error;
    basePaths[static_cast<std::size_t>(folder)] = fs::canonical(path, error).string();
    return !error || refuseFolder(path, "open", error);
}

bool makeBase(Folder folder, const fs::path& path) {
    return makeFolders(path) && setBase(folder, path);
}

// A start under another user may have left files that this one cannot delete. A folder named after the
// user, beside the documents, then serves. Both are emptied, so they have names that no folder of the
// user has.
bool makeTemporary(const Places& places) {
    const fs::path usual = places.caches / "ruxi-temporary";
    const fs::path own = places.data / ("ruxi-temporary-" + std::to_string(geteuid()));
    std::error_code usualError, ownError;
    fs::remove_all(usual, usualError);
    fs::remove_all(own, ownError);
    if (!usualError) return makeBase(Folder::temporary, usual);
    return ownError ? refuseFolder(own, "empty", ownError) : makeBase(Folder::temporary, own);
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

bool setBaseFolders(const std::string& home, const std::string& resourceDir, CopyKind kind) {
    basePaths.fill({});
    if (homeLock >= 0) close(homeLock);
    homeLock = -1;
    other = OtherCopy::none;

    const std::optional<Places> places =
        home.empty() || kind == CopyKind::further ? freePlaces(home, kind) : placesIn(home, kind);
    if (!places) return false;
    const bool isFurther = kind == CopyKind::further;
    besideHome = isFurther ? fs::path() : home.empty() ? places->data.parent_path() : fs::path(home);
    if (!resourceDir.empty() && !setBase(Folder::resource, resourceDir)) return false;
    return makeBase(Folder::documents, places->data / "documents") && makeTemporary(*places) &&
           makeBase(Folder::caches, places->caches / "caches");
}

OtherCopy otherCopy() {
    return other;
}

bool hearCallToFront() {
    return homeLock >= 0 && callIn(homeLock) == newCall && writeCall(homeLock, heardCall);
}

bool answerCallToFront() {
    return homeLock >= 0 && callIn(homeLock) != noCall && writeCall(homeLock, noCall);
}

void signFolders() {
    signLock(getpid());
}

std::vector<int> copiesBeside() {
    std::vector<int> holders;
    std::error_code error;
    for (int copy = 2; copy <= mostCopies && !besideHome.empty(); ++copy) {
        const fs::path folder = folderOf(copy, besideHome);
        if (!fs::exists(folder / "lock", error)) break;
        const int lock = openLock(folder);
        pid_t process = 0;
        if (isHeldByOther(lock) && pread(lock, &process, sizeof process, signaturePlace) == sizeof process &&
            process > 0)
            holders.push_back(process);
        if (lock >= 0) close(lock);
    }
    return holders;
}

std::optional<std::string> findResources(const std::string& programPath) {
    const fs::path beside = fs::path(programPath).parent_path();
    std::vector<fs::path> places = {beside / "resources"};
    std::error_code error;
    // Tests and measurements lie one folder further down in a build.
    for (const fs::path& build : {beside, beside.parent_path()})
        if (fs::exists(build / "CMakeCache.txt", error)) places.push_back(build.parent_path() / "resources");
    places.push_back(beside.parent_path() / "share" / programName);

    std::string tried;
    for (const fs::path& place : places) {
        if (fs::is_directory(place, error)) return place.string();
        tried += "\n  " + place.string() + ": " + (error ? error.message() : "not a folder");
    }
    refuseStart("cannot find the resources in" + tried);
    return std::nullopt;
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
