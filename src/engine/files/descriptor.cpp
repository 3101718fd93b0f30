#include "engine/files/descriptor.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <utility>
#include <vector>

namespace ruxi {

Descriptor::Descriptor(const std::string& path, int flags)
    : file_(::open(path.c_str(), flags | O_CLOEXEC | O_NONBLOCK, 0666)) {
}  // a named pipe would wait for ever

Descriptor::Descriptor(Descriptor&& other) noexcept : file_(std::exchange(other.file_, -1)) {}

Descriptor& Descriptor::operator=(Descriptor&& other) noexcept {
    std::swap(file_, other.file_);
    return *this;
}

bool Descriptor::write(std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t done = ::write(file_, bytes.data(), bytes.size());
        if (done < 0 && errno == EINTR) continue;
        if (done <= 0) return false;
        bytes.remove_prefix(static_cast<std::size_t>(done));
    }
    return isOpen();
}

bool Descriptor::sync() {
    return ::fsync(file_) == 0;
}

bool Descriptor::close() {
    return isOpen() && ::close(std::exchange(file_, -1)) == 0;
}

std::optional<std::uint64_t> Descriptor::size() const {
    struct stat facts;
    if (::fstat(file_, &facts) != 0 || !S_ISREG(facts.st_mode)) return std::nullopt;
    return static_cast<std::uint64_t>(facts.st_size);
}

std::optional<std::string> Descriptor::read(std::uint64_t place, std::size_t length) const {
    std::string bytes(length, '\0');
    if (!read(place, bytes.data(), length)) return std::nullopt;
    return bytes;
}

bool Descriptor::holds(std::string_view bytes) const {
    if (size() != bytes.size()) return false;
    std::vector<char> piece(std::min<std::size_t>(bytes.size(), 1 << 16));
    for (std::size_t place = 0; place < bytes.size(); place += piece.size()) {
        const std::size_t length = std::min(piece.size(), bytes.size() - place);
        if (!read(place, piece.data(), length)) return false;
        if (std::memcmp(piece.data(), bytes.data() + place, length) != 0) return false;
    }
    return true;
}

bool Descriptor::read(std::uint64_t place, char* to, std::size_t length) const {
    while (length > 0) {
        const ssize_t done = ::pread(file_, to, length, static_cast<off_t>(place));
        if (done < 0 && errno == EINTR) continue;
        if (done <= 0) return false;
        to += done;
        place += static_cast<std::uint64_t>(done);
        length -= static_cast<std::size_t>(done);
    }
    return true;
}

}  // namespace ruxi
