#include "engine/files/archive.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <utility>

#include "engine/base/error.h"
#include "engine/files/folders.h"

namespace ruxi {

namespace {

constexpr std::size_t countDigits = 8;

std::optional<Archive> servingArchive;

std::string temporaryPath(const std::string& path) {
    return path + "@tmp";
}

// A whole number of nothing but digits.
std::optional<std::uint64_t> numberFrom(std::string_view text, int base) {
    std::uint64_t number = 0;
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number, base);
    if (text.starts_with('-') || result.ec != std::errc() || result.ptr != end) return std::nullopt;
    return number;
}

// Reads the lines between payloads, a piece of the file at a time.
class LineReader {
  public:
    LineReader(const Descriptor& file, std::uint64_t fileSize) : file_(file), fileSize_(fileSize) {}

    std::uint64_t place = 0;

    std::optional<std::string> line() {
        std::string line;
        while (place < fileSize_) {
            if (place < start_ || place >= start_ + piece_.size()) {
                start_ = place;
                piece_ = file_.read(place, std::min<std::uint64_t>(512, fileSize_ - place)).value_or("");
                if (piece_.empty()) return std::nullopt;
            }
            const std::size_t from = place - start_;
            const std::size_t end = piece_.find('\n', from);
            line += piece_.substr(from, end - from);
            if (end != std::string::npos) {
                place = start_ + end + 1;
                return line;
            }
            if (line.size() > 4096) return std::nullopt;  // no path is that long
            place = start_ + piece_.size();
        }
        return std::nullopt;
    }

  private:
    const Descriptor& file_;
    std::uint64_t fileSize_;
    std::uint64_t start_ = 0;
    std::string piece_;
};

std::optional<Cipher> cipherFor(const ArchiveOptions& options) {
    return options.key ? std::optional<Cipher>(*options.key) : std::nullopt;
}

}  // namespace

std::optional<Archive> Archive::open(const std::string& path, const ArchiveOptions& options) {
    if (options.key && options.key->empty()) return std::nullopt;
    Archive archive;
    archive.file_ = Descriptor(path, O_RDONLY);
    const auto fileSize = archive.file_.size();
    if (!fileSize) return std::nullopt;

    LineReader reader(archive.file_, *fileSize);
    if (reader.line() != options.signature) return std::nullopt;
    const auto digits = reader.line();
    if (!digits || digits->size() != countDigits) return std::nullopt;
    if (digits->find_first_not_of("0123456789abcdef") != std::string::npos) return std::nullopt;

    for (std::uint64_t left = *numberFrom(*digits, 16); left > 0; --left) {
        auto name = reader.line();
        const auto lengthLine = name ? reader.line() : std::nullopt;
        const auto length = lengthLine ? numberFrom(*lengthLine, 10) : std::nullopt;
        if (!length || *length > *fileSize - reader.place) {
            logLine("archive " + path + " lacks " + std::to_string(left) + " of its entries");
            break;
        }
        archive.entries_.insert_or_assign(std::move(*name), Entry{reader.place, *length});
        reader.place += *length;
    }
    archive.cipher_ = cipherFor(options);
    return archive;
}

std::optional<std::string> Archive::read(std::string_view name) const {
    const auto found = entries_.find(name);
    if (found == entries_.end()) return std::nullopt;
    auto payload = file_.read(found->second.place, found->second.length);
    return payload && cipher_ ? cipher_->decipher(*payload) : payload;
}

ArchiveWriter::ArchiveWriter(std::string path, const ArchiveOptions& options)
    : path_(std::move(path)), signature_(options.signature), cipher_(cipherFor(options)) {
    file_ = Descriptor(temporaryPath(path_), O_WRONLY | O_CREAT | O_TRUNC);
    isWhole_ = file_.write(header());
}

ArchiveWriter::~ArchiveWriter() {
    if (file_.close()) ::unlink(temporaryPath(path_).c_str());
}

bool ArchiveWriter::add(std::string_view name, std::string_view bytes) {
    if (!isSafeName(name) || name.empty() || name.find('\n') != std::string_view::npos) {
        throw ProgramError("a name that no archive can hold: " + std::string(name));
    }
    const std::string payload = cipher_ ? cipher_->encipher(bytes) : std::string(bytes);
    const std::string lines = std::string(name) + "\n" + std::to_string(payload.size()) + "\n";
    isWhole_ = isWhole_ && file_.write(lines) && file_.write(payload);
    ++count_;
    return isWhole_;
}

bool ArchiveWriter::finish() {
    const std::string temporary = temporaryPath(path_);
    Descriptor start(temporary, O_WRONLY);
    isWhole_ = isWhole_ && start.write(header()) && start.sync() && start.close() && file_.close() &&
               std::rename(temporary.c_str(), path_.c_str()) == 0;
    return isWhole_;
}

// The count is known at the end only; its room is fixed, so the header is written twice.
std::string ArchiveWriter::header() const {
    char digits[countDigits + 1];
    std::snprintf(digits, sizeof digits, "%08x", static_cast<unsigned>(count_));
    return signature_ + "\n" + digits + "\n";
}

bool serveResourcesFromArchive(const std::string& name, const ArchiveOptions& options) {
    const auto path = fullPath(name, Folder::resource);
    auto archive = path ? Archive::open(*path, options) : std::nullopt;
    const bool isOpen = archive.has_value();
    servingArchive = isOpen ? std::move(archive) : Archive();
    return isOpen;
}

void serveResourcesFromFolder() {
    servingArchive.reset();
}

const Archive* resourceArchive() {
    return servingArchive ? &*servingArchive : nullptr;
}

}  // namespace ruxi
