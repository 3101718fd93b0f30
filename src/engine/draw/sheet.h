#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/texture.h"

namespace ruxi {

// A part of a texture, as shares of its width and height.
struct TextureArea {
    double x = 0, y = 0, width = 1, height = 1;
    bool operator==(const TextureArea&) const = default;
};

// What can be shown: a whole texture or a part of it.
struct Picture {
    Ref<Texture> texture;
    TextureArea area;

    Picture() = default;
    // Of any texture, a canvas among them.
    template <std::derived_from<Texture> T>
    Picture(Ref<T> texture, TextureArea area = {}) : texture(std::move(texture)), area(area) {}
    // A picture file; an archived build finds it in its archive.
    Picture(const std::string& path, Folder folder = Folder::resource) : texture(loadTexture(path, folder)) {}
    Picture(const char* path) : Picture(std::string(path)) {}

    explicit operator bool() const { return static_cast<bool>(texture); }
    bool operator==(const Picture&) const = default;
};

struct Frame {
    double x = 0, y = 0, width = 0, height = 0;
};

// A texture with a list of frames. Frames never bleed into one another. Over a
// canvas texture the frames follow what is drawn there.
class Sheet : public RefCounted {
  public:
    // The numbers of the frames refer to a sheet of width × height, whatever
    // the texture's real size.
    Sheet(Ref<Texture> texture, std::vector<Frame> frames, double width, double height);
    // With frames that many sheets have in common.
    using Frames = std::shared_ptr<const std::vector<Frame>>;
    Sheet(Ref<Texture> texture, Frames frames, double width, double height);
    // A regular grid, row by row.
    static Ref<Sheet> grid(Ref<Texture> texture, double frameWidth, double frameHeight, int count,
                           double width, double height);

    int count() const { return static_cast<int>(frames_->size()); }
    const Frame& frame(int index) const;  // from 0
    Picture picture(int index) const;
    const Ref<Texture>& texture() const { return texture_; }

  private:
    Ref<Texture> texture_;
    Frames frames_;
    double width_, height_;
};

}  // namespace ruxi
