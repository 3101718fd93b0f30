/*
 * Keeps drawings as numbered folders on disk, and turns an uploaded zip into the map of files that
 * add() stores. The folders are the whole record, so a new SharedDrawings on the same folder goes
 * on counting from them. Nothing here locks: callers on several threads must take turns.
 */
#include "server/shared_drawings.h"

#include <zip.h>

#include <fstream>
#include <memory>
#include <sstream>

#include "engine/files/folders.h"

namespace ruxi::stand_in {

namespace fs = std::filesystem;

// Counts up from 1 until a number is missing: folders 1, 2 and 4 give 2.
SharedDrawings::SharedDrawings(fs::path folder) : folder_(std::move(folder)) {
    fs::create_directories(folder_);
    while (fs::exists(folder_ / std::to_string(count_ + 1))) ++count_;
}

int SharedDrawings::add(const Files& files) {
    const fs::path own = folder_ / std::to_string(++count_);
    fs::create_directories(own);
    for (const auto& [name, bytes] : files) std::ofstream(own / name, std::ios::binary) << bytes;
    return count_;
}

std::optional<std::string> SharedDrawings::file(const std::string& id, const std::string& name) const {
    const std::string path = id + "/" + name;
    if (!isSafeName(path) || !fs::is_regular_file(folder_ / path)) return std::nullopt;
    std::ostringstream bytes;
    bytes << std::ifstream(folder_ / path, std::ios::binary).rdbuf();
    return bytes.str();
}

std::optional<Files> unpack(const std::string& zip) {
    constexpr zip_uint64_t mostBytes = 64 << 20;
    // The source doesn't copy the bytes, so zip must outlive the archive.
    zip_source_t* const source = zip_source_buffer_create(zip.data(), zip.size(), 0, nullptr);
    const std::unique_ptr<zip_t, void (*)(zip_t*)> archive(zip_open_from_source(source, ZIP_RDONLY, nullptr),
                                                           zip_discard);
    if (!archive) {
        // Only a successful open takes over the source; after a failure it is still ours to free.
        zip_source_free(source);
        return std::nullopt;
    }
    Files files;
    zip_uint64_t total = 0;
    for (zip_int64_t index = 0; index < zip_get_num_entries(archive.get(), 0); ++index) {
        zip_stat_t entry;
        // Compared by subtraction, as a sum could overflow: after 60 MiB, an entry of 5 MiB
        // exceeds the 4 that are left, and is turned down before memory is taken for it.
        if (zip_stat_index(archive.get(), index, 0, &entry) != 0 || entry.size > mostBytes - total)
            return std::nullopt;
        total += entry.size;
        const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(archive.get(), index, 0),
                                                                     zip_fclose);
        std::string bytes(entry.size, '\0');
        if (!file ||
            zip_fread(file.get(), bytes.data(), bytes.size()) != static_cast<zip_int64_t>(bytes.size()))
            return std::nullopt;
        // "a/data.json" becomes "data.json", a folder entry such as "a/" becomes empty and is
        // dropped, and of two equal names the later stays.
        const std::string name = fs::path(entry.name).filename();
        if (!name.empty() && isSafeName(name)) files[name] = std::move(bytes);
    }
    return files;
}

}  // namespace ruxi::stand_in
