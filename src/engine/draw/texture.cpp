#include "engine/draw/texture.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <map>
#include <optional>
#include <tuple>

#include "engine/base/error.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/picture_codec.h"
#include "engine/draw/texture_part.h"
#include "engine/files/file.h"

namespace ruxi {

namespace {

// A file as it was when it was asked for. A drawing that was saved again under
// its old name is another picture.
struct Source {
    std::string path;
    Folder folder = Folder::resource;
    bool repeats = false;
    std::uint64_t size = 0;
    std::int64_t changed = 0;

    auto operator<=>(const Source&) const = default;
};

// Seen at once by who looks for what is missing, and harmless to a child.
RawPicture placeholder() {
    constexpr int side = 32;
    RawPicture picture{side, side, {}};
    for (int i = 0; i < side * side; ++i)
        picture.rgba += (i % side / 8 + i / side / 8) % 2 ? "\xff\x70\xc0\xff" : "\xff\xff\xff\xff";
    return picture;
}

// A row at a time, without a branch for each pixel: this runs on the main thread.
bool hasNoTransparency(const RawPicture& picture) {
    const std::size_t stride = std::size_t{4} * picture.width;
    for (int y = 0; y < picture.height; ++y) {
        const char* const row = picture.rgba.data() + y * stride;
        std::uint32_t common = ~0u;
        for (std::size_t at = 0; at < stride; at += 4) {
            std::uint32_t pixel;
            std::memcpy(&pixel, row + at, 4);
            common &= pixel;
        }
        if (std::bit_cast<std::array<unsigned char, 4>>(common)[3] != 255) return false;
    }
    return true;
}

class PictureTexture final : public Texture {
  public:
    PictureTexture(Source source) : source_(std::move(source)) { shared()[*source_] = this; }
    PictureTexture(std::optional<RawPicture> pixels, bool repeats) : pixels_(std::move(pixels)) {
        ownRepeats_ = repeats;
        isBroken_ = !pixels_;
        settleSize();
    }
    ~PictureTexture() override {
        if (source_) shared().erase(*source_);
    }

    int pixelWidth() override { return load(), width_; }
    int pixelHeight() override { return load(), height_; }
    bool isBroken() override { return load(), isBroken_; }
    bool isOpaque() override { return load(), isOpaque_; }
    bool repeats() const override { return source_ ? source_->repeats : ownRepeats_; }
    unsigned glName() override { return picture().name(); }

    void prepareSmall() override {
        if (!hasMipmaps_) picture().makeMipmaps();
        hasMipmaps_ = true;
    }

    GlTexture& picture() {
        load();
        if (!picture_) {
            picture_ = GlTexture(pixels_->width, pixels_->height, pixels_->rgba.data());
            pixels_.reset();
        }
        return picture_;
    }

    // Who is there for each file. They leave when their last holder does.
    static std::map<Source, PictureTexture*>& shared() {
        static auto* all = new std::map<Source, PictureTexture*>;  // outlives every texture
        return *all;
    }

  private:
    void load() {
        if (width_) return;
        const std::optional<std::string> encoded = readFile(source_->path, source_->folder);
        if (encoded) pixels_ = decodeRaw(*encoded);
        if (pixels_) premultiply(pixels_->rgba.data(), pixels_->rgba.size());
        isBroken_ = !pixels_;
        if (isBroken_ && source_->folder == Folder::resource)
            logLine((encoded ? "damaged picture: " : "missing picture: ") + source_->path);
        settleSize();
    }

    void settleSize() {
        if (!pixels_) pixels_ = placeholder();
        width_ = pixels_->width;
        height_ = pixels_->height;
        isOpaque_ = hasNoTransparency(*pixels_);
    }

    std::optional<Source> source_;      // or made from pixels
    std::optional<RawPicture> pixels_;  // until they are in the graphics memory
    GlTexture picture_;
    int width_ = 0, height_ = 0;
    bool ownRepeats_ = false, isBroken_ = false, isOpaque_ = false, hasMipmaps_ = false;
};

class PartTexture final : public Texture {
  public:
    using Key = std::tuple<const Texture*, double, double, double, double>;

    PartTexture(Ref<PictureTexture> whole, const TextureArea& area)
        : key_(keyOf(whole.get(), area)), whole_(std::move(whole)) {
        const double width = whole_->pixelWidth(), height = whole_->pixelHeight();
        left_ = std::clamp(static_cast<int>(area.x * width + 0.5), 0, whole_->pixelWidth() - 1);
        top_ = std::clamp(static_cast<int>(area.y * height + 0.5), 0, whole_->pixelHeight() - 1);
        width_ = std::clamp(static_cast<int>(area.width * width + 0.5), 1, whole_->pixelWidth() - left_);
        height_ = std::clamp(static_cast<int>(area.height * height + 0.5), 1, whole_->pixelHeight() - top_);
        shared()[key_] = this;
    }
    ~PartTexture() override { shared().erase(key_); }

    int pixelWidth() override { return width_; }
    int pixelHeight() override { return height_; }

    unsigned glName() override {
        if (!picture_) {
            picture_ = GlTexture(width_, height_);
            picture_.copyFrom(whole_->picture(), left_, top_);
            picture_.makeMipmaps();
        }
        return picture_.name();
    }

    static Key keyOf(const Texture* whole, const TextureArea& area) {
        return {whole, area.x, area.y, area.width, area.height};
    }
    static std::map<Key, PartTexture*>& shared() {
        static auto* all = new std::map<Key, PartTexture*>;
        return *all;
    }

  private:
    Key key_;
    Ref<PictureTexture> whole_;
    GlTexture picture_;
    int left_, top_, width_, height_;
};

}  // namespace

void Texture::touchVersion(const Bounds& area) {
    constexpr std::size_t mostChanges = 16;
    changes_.push_back({++version_, area});
    if (changes_.size() <= mostChanges) return;
    changes_[1].area = changes_[1].area.united(changes_[0].area);
    changes_.erase(changes_.begin());
}

Bounds Texture::changedSince(std::uint64_t version) const {
    std::optional<Bounds> all;
    for (const Change& change : changes_)
        if (change.version > version) all = all ? all->united(change.area) : change.area;
    return all.value_or(Bounds());
}

Ref<Texture> loadTexture(const std::string& path, Folder folder, TextureOptions options) {
    Source source{path, folder, options.repeat};
    if (folder != Folder::resource) {
        if (const std::optional<FileInfo> info = fileInfo(path, folder)) {
            source.size = info->size;
            source.changed = info->changed;
        }
    }
    const auto known = PictureTexture::shared().find(source);
    if (known != PictureTexture::shared().end()) return Ref<Texture>(known->second);
    return Ref<Texture>(new PictureTexture(std::move(source)));
}

Ref<Texture> textureFromBytes(std::string_view encoded, TextureOptions options) {
    std::optional<RawPicture> pixels = decodeRaw(encoded);
    if (!pixels) return {};
    premultiply(pixels->rgba.data(), pixels->rgba.size());
    return Ref<Texture>(new PictureTexture(std::move(pixels), options.repeat));
}

Ref<Texture> textureFromPixels(int width, int height, std::string rgba) {
    if (width <= 0 || height <= 0 || rgba.size() != std::size_t{4} * width * height)
        throw ProgramError("a texture needs four bytes for each pixel");
    return Ref<Texture>(new PictureTexture(RawPicture{width, height, std::move(rgba)}, false));
}

Ref<Texture> textureOfPart(const Ref<Texture>& texture, const TextureArea& area) {
    const Ref<PictureTexture> whole = texture.as<PictureTexture>();
    if (!whole) return {};
    const auto known = PartTexture::shared().find(PartTexture::keyOf(whole.get(), area));
    if (known != PartTexture::shared().end()) return Ref<Texture>(known->second);
    return Ref<Texture>(new PartTexture(whole, area));
}

std::size_t textureMemory() {
    return GlTexture::totalBytes();
}

}  // namespace ruxi
