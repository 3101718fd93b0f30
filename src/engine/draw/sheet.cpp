#include "engine/draw/sheet.h"

#include "engine/base/error.h"

namespace ruxi {

Sheet::Sheet(Ref<Texture> texture, std::vector<Frame> frames, double width, double height)
    : Sheet(std::move(texture), std::make_shared<const std::vector<Frame>>(std::move(frames)), width,
            height) {}

Sheet::Sheet(Ref<Texture> texture, Frames frames, double width, double height)
    : texture_(std::move(texture)), frames_(std::move(frames)), width_(width), height_(height) {
    if (!(width > 0 && height > 0)) throw ProgramError("a sheet needs a width and a height");
}

Ref<Sheet> Sheet::grid(Ref<Texture> texture, double frameWidth, double frameHeight, int count, double width,
                       double height) {
    const int columns = std::max(1, static_cast<int>(width / frameWidth + 1e-6));
    std::vector<Frame> frames;
    for (int i = 0; i < count; ++i)
        frames.push_back({i % columns * frameWidth, i / columns * frameHeight, frameWidth, frameHeight});
    return Ref<Sheet>(new Sheet(std::move(texture), std::move(frames), width, height));
}

const Frame& Sheet::frame(int index) const {
    if (index < 0 || index >= count())
        throw ProgramError("a sheet of " + std::to_string(count()) + " frames has no frame " +
                           std::to_string(index));
    return (*frames_)[index];
}

Picture Sheet::picture(int index) const {
    const Frame& part = frame(index);
    return {texture_, {part.x / width_, part.y / height_, part.width / width_, part.height / height_}};
}

}  // namespace ruxi
