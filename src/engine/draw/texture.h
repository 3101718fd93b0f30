#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/base/ref.h"
#include "engine/draw/picture_codec.h"
#include "engine/files/folders.h"

namespace ruxi {

// The longest side of a canvas, and of a picture that is made of one, in pixels.
inline constexpr double largestCanvas = 4096;

// A picture in the graphics memory. File pictures are loaded when first shown
// or measured, shared by all who ask for the same file, and go with the last
// holder. Canvas textures are textures too.
class Texture : public RefCounted {
  public:
    virtual int pixelWidth() = 0;
    virtual int pixelHeight() = 0;
    // Makes the picture ready to be shown and returns its GL name. 0: it cannot
    // be shown.
    virtual unsigned glName() = 0;
    // Begin what glName() and prepareSmall() will need soon, beside the main thread where that is possible.
    virtual void beginLoading() {}
    virtual void beginSmall() {}
    // Makes mipmaps. Called before the picture is drawn at less than half its size, with how many of them are
    // going to be read: the largest ones.
    virtual void prepareSmall(int /*copies*/) {}
    // Changes whenever the picture's contents change.
    std::uint64_t version() const { return version_; }
    // The part that changed since a version, as shares of width and height.
    Bounds changedSince(std::uint64_t version) const;
    // Whether it is opaque. Painting is much cheaper then.
    virtual bool isOpaque() { return false; }
    // Whether it repeats beyond its edges.
    virtual bool repeats() const { return false; }
    // Readable once it was loaded: the file is missing or damaged.
    virtual bool isBroken() { return false; }

  protected:
    void touchVersion(const Bounds& area = {0, 0, 1, 1});

  private:
    struct Change {
        std::uint64_t version;
        Bounds area;
    };
    std::uint64_t version_ = 1;
    std::vector<Change> changes_;  // the latest ones; the first stands for all before it, too
};

struct TextureOptions {
    bool repeat = false;  // repeats on both axes, at any size
};

Ref<Texture> loadTexture(const std::string& path, Folder folder = Folder::resource,
                         TextureOptions options = {});
// From the bytes of a PNG or JPEG file. Nothing when they are none.
Ref<Texture> textureFromBytes(std::string_view encoded, TextureOptions options = {});
// From premultiplied pixels, RGBA, row by row from the top.
Ref<Texture> textureFromPixels(RawPicture pixels);
Ref<Texture> textureFromPixels(int width, int height, std::string_view rgba);
// Hears the path of each damaged picture of the resource folder, just before that is reported as an error.
void setDamagedPictureListener(std::function<void(const std::string& path)> listener);
// Whether picture files are loaded as soon as a texture is made for them, for a program that is looked at.
void loadPicturesAhead(bool isWanted);
// Bytes that all textures take, canvases and their undo copies included.
std::size_t textureMemory();

}  // namespace ruxi
