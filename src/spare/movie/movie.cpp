#include "spare/movie/movie.h"

#include "engine/base/error.h"
#include "engine/draw/picture_codec.h"

namespace ruxi::spare {

namespace {

constexpr std::size_t longestSide = 4096;
constexpr unsigned char fillByte = 0xff, startOfImage = 0xd8, endOfImage = 0xd9;

// An escaped 0xff in the picture's data, a temporary marker or a restart marker.
bool hasNoSegment(unsigned char marker) {
    return marker <= 0x01 || (marker >= 0xd0 && marker <= 0xd7);
}

}  // namespace

// Segments are skipped by their length: one may hold a thumbnail with an end marker of its own.
std::optional<std::size_t> jpegLength(std::string_view bytes) {
    if (!bytes.starts_with("\xff\xd8")) return std::nullopt;
    const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(bytes[at]); };
    for (std::size_t at = bytes.find('\xff', 2); at < bytes.size() - 1; at = bytes.find('\xff', at)) {
        const unsigned char marker = byte(at + 1);
        if (marker == endOfImage) return at + 2;
        if (marker == startOfImage) break;
        if (marker == fillByte)
            at += 1;
        else if (hasNoSegment(marker))
            at += 2;
        else if (at + 3 < bytes.size())
            at += 2 + (byte(at + 2) << 8 | byte(at + 3));
        else
            break;
    }
    return std::nullopt;
}

Movie::Movie(std::string bytes, double fps) : bytes_(std::move(bytes)), fps_(fps) {
    if (!(fps > 0)) throw ProgramError("a movie needs more than 0 pictures a second");
    rewind();
}

void Movie::rewind() {
    time_ = 0;
    position_ = 0;
    passed_ = 0;
    state_ = bytes_.empty() ? State::damaged : State::active;
    advance(0);
}

void Movie::advance(double milliseconds) {
    time_ += milliseconds;
    // The little more keeps a picture from coming a tick late by rounding.
    const double due = time_ * fps_ / 1000 + 1e-6;
    std::string_view latest;
    while (state_ == State::active && passed_ <= due)
        if (const std::string_view jpeg = nextPicture(); !jpeg.empty()) latest = jpeg;
    if (!latest.empty()) show(latest);
}

// Empty when there is none; that ends the movie.
std::string_view Movie::nextPicture() {
    const std::string_view rest = std::string_view(bytes_).substr(position_);
    const std::optional<std::size_t> length = jpegLength(rest);
    if (!length) {
        state_ = rest.empty() ? State::completed : State::damaged;
        return {};
    }
    position_ += *length;
    ++passed_;
    return rest.substr(0, *length);
}

void Movie::show(std::string_view jpeg) {
    std::optional<RawPicture> pixels = decodeRaw(jpeg, longestSide);
    // A JPEG is opaque, so there is nothing to premultiply.
    if (pixels)
        picture_ = textureFromPixels(std::move(*pixels));
    else
        state_ = State::damaged;
}

}  // namespace ruxi::spare
