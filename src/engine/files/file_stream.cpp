#include "engine/files/file_stream.h"

#include <fcntl.h>

#include "engine/files/paths.h"

namespace ruxi {

namespace {
constexpr std::size_t mostGathered = 1 << 16;
}

bool FileStream::open(std::string_view name, StreamStart start, Folder folder) {
    close();
    const auto path = writablePath(name, folder);
    if (!path) return false;
    file_ = Descriptor(*path, O_WRONLY | O_CREAT | O_APPEND | (start == StreamStart::empty ? O_TRUNC : 0));
    isWhole_ = file_.isOpen();
    return isWhole_;
}

bool FileStream::write(std::string_view bytes) {
    if (!isWhole_) return false;
    gathered_ += bytes;
    return gathered_.size() < mostGathered || flush();
}

bool FileStream::flush() {
    isWhole_ = isWhole_ && file_.write(gathered_);
    gathered_.clear();
    return isWhole_;
}

bool FileStream::close() {
    const bool isWhole = flush();
    isWhole_ = false;
    return file_.close() && isWhole;
}

}  // namespace ruxi
