#include "app/ui/scene_gallery/thumbnails.h"

#include <memory>
#include <optional>

#include "app/drawings/drawing_picture.h"
#include "engine/display/image.h"
#include "engine/draw/picture_codec.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/time/transitions.h"
#include "lib/graphics/display.h"

namespace ruxi::gallery {

namespace {

Ref<Image> show(const Ref<Texture>& picture, Group& group, Vec2 room) {
    if (!picture) {
        const Ref<Image> snail = createIn<Image>(group, "assets/images/scene/loading/loading.png");
        snail->scale(0.8, 0.8);
        return snail;
    }
    const double width = picture->pixelWidth(), height = picture->pixelHeight();
    const Vec2 scale = getObjectScaleValue({width, height}, room);
    return createIn<Image>(group, Picture(picture), width * scale.x, height * scale.y);
}

std::optional<RawPicture> readThumbnail(const std::string& path) {
    const std::optional<std::string> encoded = readFile(path);
    std::optional<RawPicture> pixels = encoded ? decodeRaw(*encoded) : std::nullopt;
    if (pixels) premultiply(pixels->rgba.data(), pixels->rgba.size());
    return pixels;
}

}  // namespace

void Thumbnails::hang(const SavedDrawing& drawing, const Ref<Group>& group, Vec2 room) {
    const auto known = pictures_.find(drawing.dataDir);
    if (known != pictures_.end()) {
        show(known->second, *group, room);
        return;
    }
    const auto pixels = std::make_shared<std::optional<RawPicture>>();
    const auto read = [pixels, path = hasCurrentThumbnail(drawing) ? thumbnailPath(drawing) : ""] {
        if (!path.empty()) *pixels = readThumbnail(path);
    };
    doFileWork(read, [this, pixels, drawing, group, room] {
        if (group->isRemoved()) return;  // and perhaps the gallery with it
        Ref<Texture>& picture = pictures_[drawing.dataDir];
        if (*pixels)
            picture = textureFromPixels((*pixels)->width, (*pixels)->height, std::move((*pixels)->rgba));
        else if (!picture)
            picture = makeThumbnail(drawing);
        transitions().add(show(picture, *group, room),
                          {.time = 200, .alpha = 0, .kind = TransitionKind::from});
    });
}

void Thumbnails::keepOnly(const std::set<std::string>& dataDirs) {
    std::erase_if(pictures_, [&dataDirs](const auto& picture) { return !dataDirs.contains(picture.first); });
}

}  // namespace ruxi::gallery
