/*
 * Keeps many files in one: a signature line, a line with the count in eight hex digits, then for
 * each entry a name line, a line with the decimal length, and the payload. Archive::open() maps
 * the file and notes where each payload lies; read() copies or deciphers one when asked.
 * ArchiveWriter writes to a temporary file, and finish() puts in the real count and renames it
 * over the target. One archive for the whole process can stand in for the resource folder.
 */
#include "engine/files/archive.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <utility>

#include "engine/base/error.h"
#include "engine/files/bytes.h"
#include "engine/files/folders.h"

namespace ruxi {

namespace {

// Both open() and header() rely on this width; the format string in header() has to agree with it.
constexpr std::size_t countDigits = 8;

std::optional<Archive> servingArchive;

std::string temporaryPath(const std::string& path) {
    // It lies in the target's folder because rename() cannot cross file systems.
    return path + "@tmp";
}

// A whole number of nothing but digits.
std::optional<std::uint64_t> numberFrom(std::string_view text, int base) {
    std::uint64_t number = 0;
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number, base);
    // The error code covers empty text and numbers too large for 64 bits; the end pointer refuses
    // leftovers as in "12a".
    if (text.starts_with('-') || result.ec != std::errc() || result.ptr != end) return std::nullopt;
    return number;
}

// The next line of what is left of a file; nothing when none ends there.
std::optional<std::string_view> takeLine(ByteReader& reader) {
    const std::size_t end = reader.left().find('\n');
    if (end == std::string_view::npos) return std::nullopt;
    const auto line = reader.take(end);
    // Steps over the line break, which is not part of the line.
    reader.take8();
    return line;
}

std::optional<Cipher> cipherFor(const ArchiveOptions& options) {
    return options.key ? std::optional<Cipher>(*options.key) : std::nullopt;
}

}  // namespace

std::optional<Archive> Archive::open(const std::string& path, const ArchiveOptions& options) {
    // Refused here because the constructor of Cipher throws for an empty key.
    if (options.key && options.key->empty()) return std::nullopt;
    Archive archive;
    archive.file_ = MappedFile(path);
    ByteReader reader(archive.file_.bytes());
    // An empty file has no line, which differs from any signature.
    if (takeLine(reader) != options.signature) return std::nullopt;
    const auto digits = takeLine(reader);
    if (!digits || digits->size() != countDigits) return std::nullopt;
    // Only lower-case digits pass, so the number below is certain to be there.
    if (digits->find_first_not_of("0123456789abcdef") != std::string_view::npos) return std::nullopt;

    // Each step runs only if the one before gave something. With a count of 5 and a file cut off
    // in the third entry, two are kept and 3 are logged as lacking.
    for (std::uint64_t left = *numberFrom(*digits, 16); left > 0; --left) {
        const auto name = takeLine(reader);
        const auto lengthLine = name ? takeLine(reader) : std::nullopt;
        const auto length = lengthLine ? numberFrom(*lengthLine, 10) : std::nullopt;
        const auto payload = length ? reader.take(*length) : std::nullopt;
        if (!payload) {
            logLine("archive " + path + " lacks " + std::to_string(left) + " of its entries");
            break;
        }
        // The payload is a view into the mapping and lasts only as long as file_. Of two entries
        // with one name the later wins.
        archive.payloads_.insert_or_assign(std::string(*name), *payload);
    }
    archive.cipher_ = cipherFor(options);
    return archive;
}

std::vector<std::string> Archive::names() const {
    std::vector<std::string> names;
    for (const auto& [name, payload] : payloads_) names.push_back(name);
    std::ranges::sort(names);
    return names;
}

std::optional<std::string> Archive::read(std::string_view name) const {
    const auto found = payloads_.find(name);
    if (found == payloads_.end()) return std::nullopt;
    // A wrong key goes unnoticed by open() and shows only here, as nothing.
    return cipher_ ? cipher_->decipher(found->second) : std::string(found->second);
}

ArchiveWriter::ArchiveWriter(std::string path, const ArchiveOptions& options)
    : path_(std::move(path)), signature_(options.signature), cipher_(cipherFor(options)) {
    file_ = Descriptor(temporaryPath(path_), O_WRONLY | O_CREAT | O_TRUNC);
    // Writes a count of 0 to take up the header's room; payloads follow right after it.
    isWhole_ = file_.write(header());
}

ArchiveWriter::~ArchiveWriter() {
    // An archive given up before finish() leaves no temporary file behind.
    if (file_.close()) ::unlink(temporaryPath(path_).c_str());
}

bool ArchiveWriter::add(std::string_view name, std::string_view bytes) {
    // A line break would end the name's line early and shift all that follows. A bad name throws,
    // while a failed write returns false.
    if (!isSafeName(name) || name.empty() || name.find('\n') != std::string_view::npos) {
        throw ProgramError("a name that no archive can hold: " + std::string(name));
    }
    const std::string payload = cipher_ ? cipher_->encipher(bytes) : std::string(bytes);
    // The length is that of the payload as stored, which is longer than the bytes when enciphered.
    const std::string lines = std::string(name) + "\n" + std::to_string(payload.size()) + "\n";
    // After one failure nothing more is written, and finish() will return false.
    isWhole_ = isWhole_ && file_.write(lines) && file_.write(payload);
    ++count_;
    return isWhole_;
}

bool ArchiveWriter::finish() {
    const std::string temporary = temporaryPath(path_);
    // A second descriptor starts at the front, and without O_TRUNC it overwrites just the header.
    Descriptor start(temporary, O_WRONLY);
    // The rename comes last, after everything is written, synced and closed, so a failure at any
    // step before it leaves the older archive untouched.
    isWhole_ = isWhole_ && start.write(header()) && start.sync() && start.close() && file_.close() &&
               std::rename(temporary.c_str(), path_.c_str()) == 0;
    if (!isWhole_) ::unlink(temporary.c_str());
    return isWhole_;
}

// The count is known at the end only; its room is fixed, so the header is written twice.
std::string ArchiveWriter::header() const {
    char digits[countDigits + 1];
    // Always eight digits, since the number has 32 bits: 10 entries give 0000000a.
    std::snprintf(digits, sizeof digits, "%08x", static_cast<unsigned>(count_));
    return signature_ + "\n" + digits + "\n";
}

bool serveResourcesFromArchive(const std::string& name, const ArchiveOptions& options) {
    const auto path = fullPath(name, Folder::resource);
    auto archive = path ? Archive::open(*path, options) : std::nullopt;
    const bool isOpen = archive.has_value();
    // A failure puts an empty archive in place, so resourceArchive() is not null and every lookup
    // in it finds nothing.
    servingArchive = isOpen ? std::move(archive) : Archive();
    return isOpen;
}

void serveResourcesFromFolder() {
    servingArchive.reset();
}

const Archive* resourceArchive() {
    // The pointer holds until the next call of one of the two serve functions.
    return servingArchive ? &*servingArchive : nullptr;
}

}  // namespace ruxi
