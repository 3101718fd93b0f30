#include "app/ui/scene_gallery/thumbnails.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "engine/display/image.h"
#include "engine/display/transitions.h"
#include "engine/draw/picture_codec.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "lib/graphics/display.h"

namespace ruxi::gallery {

namespace {

Ref<Image> show(const Ref<Texture>& picture, Group& group, const Thumbnails::MakeRoom& makeRoom) {
    if (!picture) {
        const Ref<Image> snail = createIn<Image>(group, "assets/images/scene/loading/loading.png");
        snail->scale(0.8, 0.8);
        return snail;
    }
    const double width = picture->pixelWidth(), height = picture->pixelHeight();
    const Vec2 scale = getObjectScaleValue({width, height}, makeRoom({width, height}));
    return createIn<Image>(group, Picture(picture), width * scale.x, height * scale.y);
}

void fadeIn(const Ref<Texture>& picture, Group& group, const Thumbnails::MakeRoom& makeRoom) {
    transitions().add(show(picture, group, makeRoom),
                      {.time = 200, .alpha = 0, .kind = TransitionKind::from});
}

Ref<Texture> textureOf(Pixels pixels) {
    premultiply(pixels.rgba.data(), pixels.rgba.size());
    return textureFromPixels({pixels.width, pixels.height, {pixels.rgba.begin(), pixels.rgba.end()}});
}

// Cuts the empty edges off, all but the room that drawings have: a car's picture has its whole sheet around
// it.
RawPicture withoutEdges(const RawPicture& picture) {
    constexpr int room = 32;
    int left = picture.width, right = -1, top = picture.height, bottom = -1;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (picture.rgba[(std::size_t(y) * picture.width + x) * 4 + 3] == 0) continue;
            left = std::min(left, x), right = std::max(right, x);
            top = std::min(top, y), bottom = y;
        }
    }
    if (right < 0) return picture;
    left = std::max(left - room, 0), right = std::min(right + room, picture.width - 1);
    top = std::max(top - room, 0), bottom = std::min(bottom + room, picture.height - 1);
    RawPicture rest{right - left + 1, bottom - top + 1, {}};
    for (int y = top; y <= bottom; ++y) {
        const auto row = picture.rgba.begin() + (std::ptrdiff_t{y} * picture.width + left) * 4;
        rest.rgba.insert(rest.rgba.end(), row, row + std::ptrdiff_t{rest.width} * 4);
    }
    return rest;
}

std::optional<RawPicture> readThumbnail(const std::string& path) {
    const std::optional<std::string> encoded = readFile(path);
    std::optional<RawPicture> pixels = encoded ? decodeRaw(*encoded) : std::nullopt;
    if (!pixels) return std::nullopt;
    premultiply(pixels->rgba.data(), pixels->rgba.size());
    return withoutEdges(*pixels);
}

// If that fails, it is made again the next time.
void writeThumbnail(const std::string& path, Pixels pixels) {
    const auto write = [path, pixels = std::move(pixels)] {
        if (const std::optional<std::string> png = encodePng(pixels)) saveFile(path, *png);
    };
    doFileWork(write, [] {});
}

}  // namespace

void Thumbnails::hang(const SavedDrawing& drawing, const Ref<Group>& group, MakeRoom makeRoom) {
    const auto known = pictures_.find(drawing.dataDir);
    if (known == pictures_.end()) return load({drawing, group, std::move(makeRoom)});
    show(known->second, *group, makeRoom);
}

void Thumbnails::load(const Frame& frame) {
    const auto pixels = std::make_shared<std::optional<RawPicture>>();
    const auto read = [pixels,
                       path = hasCurrentThumbnail(frame.drawing) ? thumbnailPath(frame.drawing) : ""] {
        if (!path.empty()) *pixels = readThumbnail(path);
    };
    doFileWork(read, [this, pixels, frame] {
        if (frame.group->isRemoved()) return;  // and perhaps the gallery with it
        const std::string& dataDir = frame.drawing.dataDir;
        if (*pixels) pictures_[dataDir] = textureFromPixels(std::move(**pixels));
        if (pictures_.contains(dataDir)) return fadeIn(pictures_[dataDir], *frame.group, frame.makeRoom);
        waiting_.push_back(frame);
        paintNext();
    });
}

void Thumbnails::paintNext() {
    std::erase_if(waiting_, [](const Frame& frame) { return frame.group->isRemoved(); });
    if (painter_ || waiting_.empty()) return;
    painted_ = waiting_.front().drawing.dataDir;
    painter_.emplace(waiting_.front().drawing, [this](const DrawingPicture& picture) { onPainted(picture); });
}

void Thumbnails::onPainted(const DrawingPicture& picture) {
    const std::optional<Pixels> pixels = captureThumbnail(picture.texture);
    const Ref<Texture> texture = pictures_[painted_] = pixels ? textureOf(*pixels) : nullptr;
    if (pixels) writeThumbnail(thumbnailPath({painted_}), *pixels);
    const auto isServed = [this](const Frame& frame) { return frame.drawing.dataDir == painted_; };
    for (const Frame& frame : waiting_)
        if (isServed(frame) && !frame.group->isRemoved()) fadeIn(texture, *frame.group, frame.makeRoom);
    std::erase_if(waiting_, isServed);
    painter_.reset();
    paintNext();
}

void Thumbnails::keepOnly(const std::set<std::string>& dataDirs) {
    std::erase_if(pictures_, [&dataDirs](const auto& picture) { return !dataDirs.contains(picture.first); });
    std::erase_if(waiting_,
                  [&dataDirs](const Frame& frame) { return !dataDirs.contains(frame.drawing.dataDir); });
    if (!dataDirs.contains(painted_)) painter_.reset();
    paintNext();
}

}  // namespace ruxi::gallery
