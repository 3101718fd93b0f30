/*
 * Fills rectangles with pictures, sized from a table of resource sizes or from the loaded file,
 * and plays frame sequences. The table is read once, when a size is first asked for. A sprite
 * keeps its elapsed time in one number, from which the frame is computed on every tick, so pausing
 * and resuming need no other state. Whatever changes the frame goes through show(), which keeps
 * size, picture and frame number together.
 */
#include "engine/display/image.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/display/group.h"
#include "engine/files/file.h"
#include "engine/files/json.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"

namespace ruxi {

namespace {

struct TextHash {
    using is_transparent = void;
    // Together with `is_transparent` and `std::equal_to<>` this lets the table be searched by a
    // string view without building a string.
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
using SizeTable = std::unordered_map<std::string, PictureSize, TextHash, std::equal_to<>>;

SizeTable readSizes() {
    constexpr const char* name = "assets/image_info.json";
    SizeTable table;
    const std::optional<std::string> text = readFile(name, Folder::resource);
    const JsonResult sizes = text ? decodeJson(*text) : JsonResult();
    // An unreadable table is reported and stays empty for the rest of the run, so that images made
    // by path then throw. Single entries of the wrong form are skipped in silence.
    if (!sizes || !sizes.value->is_object()) {
        reportError(std::string("cannot read ") + name);
        return table;
    }
    table.reserve(sizes.value->size());
    for (const auto& [path, size] : sizes.value->items())
        if (size.is_array() && size.size() == 2 && size[0].is_number() && size[1].is_number())
            table.emplace(path, PictureSize{size[0].get<double>(), size[1].get<double>()});
    return table;
}

PictureSize sizeOfResource(const std::string& path) {
    const std::optional<PictureSize> size = recordedSize(path);
    if (!size) throw ProgramError("cannot find [" + path + "] in image info data");
    return *size;
}

}  // namespace

std::optional<PictureSize> recordedSize(std::string_view path) {
    static const SizeTable table = readSizes();
    const auto found = table.find(path);
    return found == table.end() ? std::nullopt : std::optional(found->second);
}

// --- Image

Image::Image(const std::string& path, double x, double y) : Rect(x, y, 0, 0) {
    const PictureSize size = sizeOfResource(path);
    setSize(size.width, size.height);
    fill.picture = path;
}

Image::Image(Picture picture, double width, double height, double x, double y) : Rect(x, y, width, height) {
    fill.picture = std::move(picture);
}

Ref<Image> createImageFromFile(const std::string& path, Folder folder, std::optional<PictureSize> size) {
    const Ref<Texture> texture = loadTexture(path, folder);
    if (!texture) return nullptr;
    const double width = texture->pixelWidth(), height = texture->pixelHeight();
    if (texture->isBroken()) return nullptr;
    return create<Image>(Picture(texture), size ? size->width : width, size ? size->height : height);
}

// --- Sprite

Sprite::Sprite(Ref<Sheet> sheet, std::vector<Sequence> sequences, double x, double y)
    : Rect(x, y, 0, 0), sheet_(std::move(sheet)), sequences_(std::move(sequences)) {
    if (sequences_.empty()) throw ProgramError("a sprite needs a sequence");
    show(0);
}

int Sprite::frameCount() const {
    const Sequence& now = sequence();
    // At least 1, so that clamping to the last frame and dividing by the count work for an empty
    // sequence too.
    return std::max(1, now.frames.empty() ? now.count : static_cast<int>(now.frames.size()));
}

void Sprite::show(int index) {
    const Sequence& now = sequence();
    const Sheet& sheet = now.sheet ? *now.sheet : *sheet_;
    // The index counts within the sequence, the number within the sheet: with first 8, index 2 is
    // frame 10. Callers keep the index below frameCount().
    const int number = now.frames.empty() ? now.first + index : now.frames[index];
    const Frame &before = shown_, &frame = sheet.frame(number);
    // Frames of different size keep the scale that the sprite was given.
    if (before.width != frame.width || before.height != frame.height)
        setSize(before.width > 0 ? width() * frame.width / before.width : frame.width,
                before.height > 0 ? height() * frame.height / before.height : frame.height);
    // Must follow the resizing, since `before` refers to this field. A sprite 80 wide showing a
    // frame of 40 becomes 80 * 60 / 40 = 120 wide for a frame of 60.
    shown_ = frame;
    frame_ = index;
    fill.picture = sheet.picture(number);
}

void Sprite::play() {
    if (isPlaying_ || isRemoved()) return;
    isPlaying_ = true;
    // A sequence that has run out starts again; one paused midway goes on where it was.
    if (sequence().loopCount > 0 && played_ >= sequence().time * sequence().loopCount) played_ = 0;
    everyTick_ = enterFrame().subscribe([this](const FrameEvent&) { advance(); }, this);
}

void Sprite::pause() {
    isPlaying_ = false;
    everyTick_.reset();
}

void Sprite::setSequence(std::string_view name) {
    const auto found = std::ranges::find(sequences_, name, &Sequence::name);
    if (found == sequences_.end()) throw ProgramError(idText() + " has no sequence " + std::string(name));
    pause();
    // Set before show(), which reads the frames and the sheet of the present sequence. An unknown
    // name throws earlier and leaves the sprite as it was.
    sequence_ = static_cast<int>(found - sequences_.begin());
    played_ = 0;
    show(0);
}

void Sprite::setFrame(int index) {
    index = std::clamp(index, 0, frameCount() - 1);
    // The time at which this frame begins in the first round, so rounds already played no longer
    // count. Index 3 of 4 in 1000 ms gives 750.
    played_ = sequence().time * index / frameCount();
    show(index);
}

void Sprite::advance() {
    const Sequence& now = sequence();
    // Off display the time stands still, but the subscription stays and playing resumes by itself.
    if (now.time <= 0 || !isOnDisplay()) return;
    // With a negative timeScale the sprite runs backwards and stops at the first frame.
    played_ = std::max(0.0, played_ + tickTime * timeScale);
    const bool isOver = now.loopCount > 0 && played_ >= now.time * now.loopCount;
    // The little more keeps a frame from coming a tick late by rounding.
    const int index = static_cast<int>(std::fmod(played_ / now.time, 1) * frameCount() + 1e-6);
    // At the exact end the remainder is 0 and would show the first frame, so the last is chosen
    // outright. Before that, 1250 ms of 1000 with 4 frames gives 0.25 * 4, frame 1; the minimum
    // catches the small addition pushing the index past the end.
    const int shown = isOver ? frameCount() - 1 : std::min(index, frameCount() - 1);
    if (shown != frame_) show(shown);
    if (!isOver) return;
    // A listener may drop the last other reference to the sprite. Pausing comes before the signal,
    // so that a listener can call play() to start over.
    const Ref<Sprite> alive = this;
    pause();
    ended.emit();
}

void Sprite::removeListeners() {
    Rect::removeListeners();
    ended.clear();
}

}  // namespace ruxi
