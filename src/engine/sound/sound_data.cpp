/*
 * Turns sound files held in memory into stereo frames through libsndfile, which reads and seeks by
 * the callbacks here. SoundDecoder gives frames in order and can jump; SoundReader serves either a
 * fully decoded sound or, piece by piece, one that is decoded as it plays. Its next() calls
 * turnPage() when the current piece is used up, which is also where looping happens.
 */
#include "engine/sound/sound_data.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>

namespace ruxi {

namespace {

// An MP3 frame borrows from those before it: only after some of them do the
// samples come out exactly as without a jump.
constexpr std::int64_t leadIn = 12 * 1152;

constexpr std::size_t framesDecodedAtOnce = 1152;

struct Memory {
    const std::string& bytes;
    sf_count_t place = 0;
};

Memory& memory(void* data) {
    return *static_cast<Memory*>(data);
}

sf_count_t memoryLength(void* data) {
    return static_cast<sf_count_t>(memory(data).bytes.size());
}

sf_count_t memorySeek(sf_count_t offset, int from, void* data) {
    const sf_count_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? memory(data).place : memoryLength(data);
    // Clamped, so that memoryRead() can count on a place inside the bytes: in 1000 bytes, -2000
    // from the end gives 0.
    return memory(data).place = std::clamp<sf_count_t>(base + offset, 0, memoryLength(data));
}

sf_count_t memoryRead(void* to, sf_count_t count, void* data) {
    Memory& from = memory(data);
    count = std::clamp<sf_count_t>(count, 0, memoryLength(data) - from.place);
    std::memcpy(to, from.bytes.data() + from.place, static_cast<std::size_t>(count));
    from.place += count;
    return count;
}

sf_count_t memoryPlace(void* data) {
    return memory(data).place;
}

}  // namespace

// libsndfile keeps a pointer to `memory` while the file is open, so it lies on the heap and stays
// put.
struct SoundDecoder::Parts {
    Memory memory;
    SF_INFO info{};
    SNDFILE* file = nullptr;
    std::vector<float> samples;
};

SoundDecoder::SoundDecoder(const std::string& file) : parts_(new Parts{.memory = {file}}) {
    SF_VIRTUAL_IO access{.get_filelen = memoryLength,
                         .seek = memorySeek,
                         .read = memoryRead,
                         .write = nullptr,
                         .tell = memoryPlace};
    parts_->file = sf_open_virtual(&access, SFM_READ, &parts_->info, &parts_->memory);
}

SoundDecoder::~SoundDecoder() {
    if (parts_->file) sf_close(parts_->file);
}

int SoundDecoder::rate() const {
    return parts_->file ? parts_->info.samplerate : 0;
}

std::int64_t SoundDecoder::length() const {
    return parts_->file ? parts_->info.frames : 0;
}

std::size_t SoundDecoder::read(std::span<SoundFrame> to) {
    if (!parts_->file) return 0;
    const auto channels = static_cast<std::size_t>(parts_->info.channels);
    std::vector<float>& samples = parts_->samples;
    samples.resize(to.size() * channels);
    const sf_count_t count = sf_readf_float(parts_->file, samples.data(), static_cast<sf_count_t>(to.size()));
    // Samples lie interleaved. For mono both sides take the same sample; in stereo, frame 3 takes
    // samples 6 and 7; further channels are left out.
    const std::size_t second = channels > 1 ? 1 : 0;
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i)
        to[i] = {samples[i * channels], samples[i * channels + second]};
    return static_cast<std::size_t>(count);
}

void SoundDecoder::seek(std::int64_t frame) {
    if (!parts_->file) return;
    // For frame 20000 decoding starts at 6176 and 13824 frames are thrown away; for 5000 it starts
    // at 0. The frame must not be negative.
    const std::int64_t start = std::max<std::int64_t>(0, frame - leadIn);
    sf_seek(parts_->file, start, SEEK_SET);
    std::vector<SoundFrame> skipped(static_cast<std::size_t>(frame - start));
    read(skipped);
}

SoundReader::SoundReader(std::shared_ptr<const SoundData> sound)
    : sound_(std::move(sound)), piece_(sound_->frames) {
    if (piece_.empty()) decoder_ = std::make_unique<SoundDecoder>(sound_->file);
}

void SoundReader::seek(std::int64_t frame) {
    if (!decoder_) {
        place_ = static_cast<std::size_t>(frame);
        return;
    }
    decoder_->seek(frame);
    decodedTo_ = frame;
    // An empty piece with place 0 makes the following next() call turnPage(), which decodes from
    // the new position.
    piece_ = {};
    place_ = 0;
}

void SoundReader::turnPage() {
    place_ = 0;
    if (!decoder_) return;
    if (decodedTo_ == sound_->length) {
        decoder_->seek(0);
        decodedTo_ = 0;
    }
    // A length of 3000 comes in pieces of 1152, 1152 and 696; then it starts again at 0.
    const auto left = static_cast<std::size_t>(sound_->length - decodedTo_);
    // What a damaged file does not give is silence.
    decoded_.assign(std::min(left, framesDecodedAtOnce), {});
    decoder_->read(decoded_);
    // Counts what was asked for, not what was read, so that a damaged file still loops at its
    // stated length.
    decodedTo_ += static_cast<std::int64_t>(decoded_.size());
    piece_ = decoded_;
}

}  // namespace ruxi
