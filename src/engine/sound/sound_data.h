#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace ruxi {

// One stereo sample, left and right, from -1 to 1.
struct SoundFrame {
    float left = 0, right = 0;
};

// Reads the frames of a sound file that lies in memory. The bytes must outlive it.
class SoundDecoder {
  public:
    explicit SoundDecoder(const std::string& file);
    ~SoundDecoder();

    int rate() const;             // frames a second; 0 when the file can't be read
    std::int64_t length() const;  // frames
    // Fewer than asked for only at the end.
    std::size_t read(std::span<SoundFrame> to);
    void seek(std::int64_t frame);

  private:
    struct Parts;
    std::unique_ptr<Parts> parts_;
};

// What a sound is made of. It never changes, so that any thread may read it.
struct SoundData {
    int rate = 0;
    std::int64_t length = 0;         // at least one frame
    std::vector<SoundFrame> frames;  // all of them; none for music …
    std::string file;                // … which is decoded from here as it plays
};

// The frames of a sound one by one, looping endlessly.
class SoundReader {
  public:
    explicit SoundReader(std::shared_ptr<const SoundData> sound);

    SoundFrame next() {
        if (place_ == piece_.size()) turnPage();
        return piece_[place_++];
    }
    void seek(std::int64_t frame);

  private:
    void turnPage();

    std::shared_ptr<const SoundData> sound_;
    std::span<const SoundFrame> piece_;  // the whole sound, or what was decoded last
    std::size_t place_ = 0;
    std::unique_ptr<SoundDecoder> decoder_;  // for music only, like all below
    std::vector<SoundFrame> decoded_;
    std::int64_t decodedTo_ = 0;
};

}  // namespace ruxi
