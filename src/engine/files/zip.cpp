/*
 * Packs files into a zip and unpacks zips, both as file work that reports through a callback. The
 * target path is worked out before the work is queued; the work fills a shared answer, which the
 * callback then reads. Packing collects all files in memory and writes the zip when it is closed.
 * Unpacking has three stages that build on each other: every entry is checked, all are unpacked
 * into a temporary folder, and the files are moved to their place.
 */
#include "engine/files/zip.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <zip.h>

#include <filesystem>
#include <memory>
#include <utility>

#include "engine/files/descriptor.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/paths.h"

namespace ruxi {

namespace fs = std::filesystem;

namespace {

// An open zip. What was added and not closed is thrown away.
using Zip = std::unique_ptr<zip_t, void (*)(zip_t*)>;

Zip openZip(const std::string& path, int flags) {
    std::error_code error;
    const bool isPipe = fs::is_fifo(path, error);  // reading it would wait for ever
    return {isPipe ? nullptr : zip_open(path.c_str(), flags, nullptr), zip_discard};
}

bool pack(const ZipPacking& packing, const std::string& path) {
    std::vector<std::string> contents;  // in use until the zip is closed
    // The zip's sources point into these strings. Growth would move them, and a short string may
    // keep its bytes inside the object itself, so room is made first.
    contents.reserve(packing.files.size());
    Zip zip = openZip(path, ZIP_CREATE | ZIP_TRUNCATE);
    if (!zip || packing.files.empty()) return false;
    for (const std::string& name : packing.files) {
        auto bytes = readFile(name, packing.filesFolder);
        if (!bytes) return false;
        const std::string& kept = contents.emplace_back(std::move(*bytes));
        zip_source_t* source = zip_source_buffer(zip.get(), kept.data(), kept.size(), 0);
        if (zip_file_add(zip.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8) < 0) {
            // A successful add hands the source to the zip; after a failed one it still belongs to
            // this function.
            zip_source_free(source);
            return false;
        }
    }
    if (zip_close(zip.get()) != 0) return false;
    // A successful close has freed the handle already. After a failed one it still exists, and the
    // deleter discards it.
    zip.release();
    return true;
}

struct Entry {
    zip_uint64_t index;
    std::string name;
    std::uint64_t size;
    bool isFolder() const { return name.ends_with('/'); }
};

// Unix zips keep the file mode in the upper 16 bits: 0xA1FF0000 gives the type 0xA000, a symbolic
// link, and is refused. Entries of other systems or without type bits count as plain.
bool isPlain(zip_t* zip, zip_uint64_t index) {
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    if (zip_file_get_external_attributes(zip, index, 0, &system, &attributes) != 0) return false;
    const auto kind = system == ZIP_OPSYS_UNIX ? (attributes >> 16) & S_IFMT : 0;
    return kind == 0 || kind == S_IFREG || kind == S_IFDIR;
}

// All entries, when every one may be unpacked.
std::optional<std::vector<Entry>> checkedEntries(zip_t* zip, const ZipUnpacking& unpacking) {
    const auto count = static_cast<std::uint64_t>(zip_get_num_entries(zip, 0));
    if (count > unpacking.mostFiles) return std::nullopt;
    std::vector<Entry> entries;
    std::uint64_t bytesLeft = unpacking.mostBytes;
    std::error_code tooLong;  // a name, perhaps: it will not be written either
    for (zip_uint64_t index = 0; index < count; ++index) {
        zip_stat_t facts;
        if (zip_stat_index(zip, index, 0, &facts) != 0 || !isPlain(zip, index)) return std::nullopt;
        if (!(facts.valid & ZIP_STAT_NAME) || !(facts.valid & ZIP_STAT_SIZE)) return std::nullopt;
        const Entry entry{index, facts.name, facts.size};
        // Counting down can't overflow as a sum could: with 100 bytes allowed and entries of 60
        // and 50, 40 are left and the second is refused.
        if (entry.name.empty() || entry.size > bytesLeft) return std::nullopt;
        const auto target =
            isSafeName(entry.name)
                ? fullPath((fs::path(unpacking.into) / entry.name).string(), unpacking.intoFolder)
                : std::nullopt;
        // A file can't replace a folder; found here, this fails before anything is written.
        if (!target || (!entry.isFolder() && fs::is_directory(*target, tooLong))) return std::nullopt;
        bytesLeft -= entry.size;
        entries.push_back(entry);
    }
    return entries;
}

// An entry's declared size can't be trusted until it has been read to the end.
bool unpackEntry(zip_t* zip, const Entry& entry, const fs::path& path) {
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> source(zip_fopen_index(zip, entry.index, 0),
                                                                   zip_fclose);
    // O_EXCL refuses a path that exists, so a zip holding the same file twice fails.
    Descriptor file(path, O_WRONLY | O_CREAT | O_EXCL);
    if (!source || !file.isOpen()) return false;
    std::vector<char> piece(1 << 16);
    std::uint64_t left = entry.size;
    while (true) {
        const zip_int64_t length = zip_fread(source.get(), piece.data(), piece.size());
        // The end is good only when exactly the declared size has come. Longer contents fail below
        // before the surplus is written.
        if (length == 0) return left == 0 && file.close();
        if (length < 0 || static_cast<std::uint64_t>(length) > left) return false;
        left -= static_cast<std::uint64_t>(length);
        if (!file.write({piece.data(), static_cast<std::size_t>(length)})) return false;
    }
}

bool unpackAll(zip_t* zip, const std::vector<Entry>& entries, const fs::path& into) {
    std::error_code error;
    fs::create_directories(into, error);
    for (const Entry& entry : entries) {
        const fs::path path = into / entry.name;
        // For a folder entry such as "a/" the parent path is "a" itself, so this makes empty
        // folders too.
        fs::create_directories(path.parent_path(), error);
        if (error || (!entry.isFolder() && !unpackEntry(zip, entry, path))) return false;
    }
    return !error;
}

bool moveAll(const std::vector<Entry>& entries, const fs::path& from, const fs::path& into) {
    std::error_code error;
    for (const Entry& entry : entries) {
        // All folders come first, so one that can't be made is found before any file is replaced.
        fs::create_directories((into / entry.name).parent_path(), error);
        if (error) return false;
    }
    for (const Entry& entry : entries) {
        if (entry.isFolder()) continue;
        fs::rename(from / entry.name, into / entry.name, error);
        // A rename can't cross file systems, and the temporary folder may lie on another one. The
        // copy's result replaces the error.
        if (error == std::errc::cross_device_link) {
            fs::copy_file(from / entry.name, into / entry.name, fs::copy_options::overwrite_existing, error);
        }
        if (error) return false;
    }
    return true;
}

// Everything is unpacked aside first: only a zip that is good to its last byte
// touches the folder.
bool unpack(const ZipUnpacking& unpacking, const std::string& into, std::vector<std::string>& names) {
    const auto path = fullPath(unpacking.zip, unpacking.zipFolder);
    const Zip zip = openZip(path.value_or(""), ZIP_RDONLY);
    const auto entries = zip ? checkedEntries(zip.get(), unpacking) : std::nullopt;
    if (!entries) return false;

    const fs::path aside = *fullPath("unzip@tmp", Folder::temporary);
    std::error_code error;
    // Files left from an earlier run would make O_EXCL fail.
    fs::remove_all(aside, error);
    const bool isDone = unpackAll(zip.get(), *entries, aside) && moveAll(*entries, aside, into);
    fs::remove_all(aside, error);
    for (const Entry& entry : *entries) {
        if (isDone && !entry.isFolder()) names.push_back(entry.name);
    }
    return isDone;
}

}  // namespace

void packZip(ZipPacking packing, ZipDone done) {
    // Must come before `packing` is moved into the work. Without a path the work still runs, and
    // the callback hears of the failure.
    const auto path = writablePath(packing.zip, packing.zipFolder);
    const auto answer = std::make_shared<ZipAnswer>();
    doFileWork(
        [packing = std::move(packing), path, answer] {
            answer->failed = !path || !pack(packing, *path);
            if (!answer->failed) answer->names = packing.files;
        },
        [done = std::move(done), answer] { done(*answer); });
}

void unpackZip(ZipUnpacking unpacking, ZipDone done) {
    const auto into = writablePath(unpacking.into, unpacking.intoFolder);
    // Shared, since both functions outlive this call. The names stay empty on failure.
    const auto answer = std::make_shared<ZipAnswer>();
    doFileWork([unpacking = std::move(unpacking), into,
                answer] { answer->failed = !into || !unpack(unpacking, *into, answer->names); },
               [done = std::move(done), answer] { done(*answer); });
}

}  // namespace ruxi
