#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/draw/texture.h"

namespace ruxi::spare {

// The length in bytes of the JPEG picture that `bytes` begin with. Nothing when they begin with
// none, or it has no end.
std::optional<std::size_t> jpegLength(std::string_view bytes);

// One run through a Motion JPEG movie: JPEG pictures one after the other, without sound. It starts
// on its first picture. A picture is decoded when it is due; those that time skipped are not.
class Movie {
  public:
    enum class State {
        active,
        completed,  // its last picture has had its time
        damaged,    // it ended at bytes that are no picture, or had none
    };

    Movie(std::string bytes, double fps);

    void advance(double milliseconds);
    // Back to the first picture.
    void rewind();

    State state() const { return state_; }
    // The last picture that could be shown, or nothing.
    const Ref<Texture>& picture() const { return picture_; }

  private:
    std::string_view nextPicture();
    void show(std::string_view jpeg);

    std::string bytes_;
    double fps_;
    double time_ = 0;
    std::size_t position_ = 0;  // where the next picture begins
    long passed_ = 0;           // how many lie before it
    State state_ = State::active;
    Ref<Texture> picture_;
};

}  // namespace ruxi::spare
