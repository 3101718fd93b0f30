#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/ref.h"
#include "engine/files/folders.h"

namespace ruxi {

// A picture in the graphics memory. File pictures are loaded when first shown
// or measured, shared by all who ask for the same file, and go with the last
// holder. Canvas textures are textures too.
class Texture : public RefCounted {
  public:
    virtual int pixelWidth() = 0;
    virtual int pixelHeight() = 0;
    // Makes the picture ready to be shown and answers its GL name. 0: it cannot
    // be shown.
    virtual unsigned glName() = 0;
    // Called where the picture is shown at less than half its size, before it is.
    virtual void prepareSmall() {}
    // Changes whenever the picture's contents change.
    std::uint64_t version() const { return version_; }
    // Whether nothing shows through it. Painting is much cheaper then.
    virtual bool isOpaque() { return false; }
    // Whether it joins itself beyond its edges.
    virtual bool repeats() const { return false; }
    // Readable once it was loaded: the file is missing or damaged.
    virtual bool isBroken() { return false; }

  protected:
    void touchVersion() { ++version_; }

  private:
    std::uint64_t version_ = 1;
};

struct TextureOptions {
    bool repeat = false;  // joins itself on both axes, at any size
};

Ref<Texture> loadTexture(const std::string& path, Folder folder = Folder::resource,
                         TextureOptions options = {});
// From the bytes of a PNG or JPEG file. Nothing when they are none.
Ref<Texture> textureFromBytes(std::string_view encoded, TextureOptions options = {});
// From premultiplied pixels, RGBA, row by row from the top.
Ref<Texture> textureFromPixels(int width, int height, std::string rgba);
// Bytes that all textures take, canvases and their undo copies included.
std::size_t textureMemory();

}  // namespace ruxi
