#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/shape.h"

namespace ruxi {

struct PictureSize {
    double width = 0, height = 0;
};

// The size recorded for a resource picture when the content was built. Nothing:
// there is no such picture.
std::optional<PictureSize> recordedSize(std::string_view path);

// A picture at its recorded size.
class Image : public Rect {
  public:
    // Throws when the path has no recorded size.
    explicit Image(const std::string& path, double x = 0, double y = 0);
    explicit Image(const char* path, double x = 0, double y = 0) : Image(std::string(path), x, y) {}
    Image(Picture picture, double width, double height, double x = 0, double y = 0);

    const char* kind() const override { return "image"; }
};

// A picture from any folder, at a given size or at its own pixels. Nothing when
// the file is missing or damaged. It lies on top of the stage.
Ref<Image> createImageFromFile(const std::string& path, Folder folder, std::optional<PictureSize> size = {});

struct Sequence {
    std::string name;
    int first = 0;  // frame, from 0 …
    int count = 1;
    std::vector<int> frames;  // … or a list in place of both
    double time = 1000;       // ms for one round
    int loopCount = 0;        // 0: endless
    Ref<Sheet> sheet;         // another than the sprite's
};

// Plays frames of a sheet while it is on display. A new one stands on the first
// frame of its first sequence.
class Sprite : public Rect {
  public:
    Sprite(Ref<Sheet> sheet, std::vector<Sequence> sequences, double x = 0, double y = 0);

    double timeScale = 1;
    Signal<> ended;  // after the last round

    void play();
    void pause();
    bool isPlaying() const { return isPlaying_; }
    void setSequence(std::string_view name);  // on its first frame, paused
    void setFrame(int index);                 // of the present sequence, from 0
    int frame() const { return frame_; }
    const Sequence& sequence() const { return sequences_[sequence_]; }
    const char* kind() const override { return "sprite"; }
    void removeListeners() override;

  private:
    void advance();
    void show(int index);
    int frameCount() const;

    Ref<Sheet> sheet_;
    std::vector<Sequence> sequences_;
    int sequence_ = 0;
    int frame_ = 0;
    Frame shown_;
    double played_ = 0;  // ms since the sequence began, in its own time
    bool isPlaying_ = false;
    Subscription everyTick_;
};

}  // namespace ruxi
