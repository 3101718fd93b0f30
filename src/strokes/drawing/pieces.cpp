#include "strokes/drawing/pieces.h"

namespace ruxi {

namespace {

Ref<Image> placed(const std::string& path, const Placement& placement) {
    if (!recordedSize(path)) return nullptr;
    const Ref<Image> image(new Image(path));
    placement.applyTo(*image);
    return image;
}

}  // namespace

std::string photoPicture(std::string filename) {
    constexpr std::string_view layout = "layout.json";
    if (filename.ends_with(layout))
        filename.replace(filename.size() - layout.size(), layout.size(), "images/body.png");
    return filename;
}

Ref<Image> newPhoto(const PhotoRecord& photo) {
    return placed(photoPicture(photo.filename), photo.transform);
}

Ref<Image> newPlainSticker(const AttachmentRecord& sticker) {
    return placed(sticker.filename, sticker.transform);
}

}  // namespace ruxi
