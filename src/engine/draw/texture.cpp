/*
 * Takes pictures from file to decoded pixels to graphics memory, and gives everyone who asks for
 * the same file or the same part of it one shared object. A PictureTexture moves through its
 * stages on demand: load() empties file_ into pixels_, and picture() empties pixels_ into
 * picture_. A PartTexture copies a rectangle out of the GL texture of a PictureTexture, which it
 * keeps alive. The two shared() maps hold plain pointers that own nothing, so each destructor has
 * to take its own entry out.
 */
#include "engine/draw/texture.h"

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <tuple>

#include "engine/base/error.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/picture_codec.h"
#include "engine/draw/picture_file.h"
#include "engine/draw/smaller_copies.h"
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
    // Size and time stay 0 for the resource folder, whose files are told apart by path and repeat
    // alone.
    std::uint64_t size = 0;
    std::int64_t changed = 0;

    // The order is what std::map needs of its key; a new field takes part in it by itself.
    auto operator<=>(const Source&) const = default;
};

// Seen at once by who looks for what is missing, and harmless to a child.
RawPicture placeholder() {
    constexpr int side = 32;
    RawPicture picture{side, side, {}};
    for (int i = 0; i < side * side; ++i) {
        // Squares of 8 pixels alternate: pixel 8 of the first row gives 1 + 0 and is pink, pixel 8
        // of the ninth row gives 1 + 1 and is white.
        const std::string_view pixel =
            (i % side / 8 + i / side / 8) % 2 ? "\xff\x70\xc0\xff" : "\xff\xff\xff\xff";
        picture.rgba.insert(picture.rgba.end(), pixel.begin(), pixel.end());
    }
    return picture;
}

// Read only when a texture is made for a file, so a change leaves existing textures as they are.
bool loadsAhead = false;
std::function<void(const std::string& path)> damagedPictureListener;

void reportDamaged(const std::string& path) {
    if (damagedPictureListener) damagedPictureListener(path);
    reportError("damaged picture: " + path);
}

class PictureTexture final : public Texture {
  public:
    PictureTexture(Source source) : source_(std::move(source)) {
        // loadTexture() has looked for this source before, so no other texture's entry is replaced
        // here.
        shared()[*source_] = this;
        file_.emplace(source_->path, source_->folder);
        if (loadsAhead) file_->beginEarly();
    }
    PictureTexture(RawPicture pixels, bool repeats) : ownRepeats_(repeats) {
        // Has to come before the pixels are moved away in the next line.
        isOpaque_ = ruxi::isOpaque(pixels);
        setPixels(std::make_shared<const RawPicture>(std::move(pixels)));
    }
    ~PictureTexture() override {
        // Textures made from pixels have no source and were never in the map.
        if (source_) shared().erase(*source_);
    }

    int pixelWidth() override { return load(), width_; }
    int pixelHeight() override { return load(), height_; }
    bool isBroken() override { return load(), isBroken_; }
    bool isOpaque() override { return load(), isOpaque_; }
    bool repeats() const override { return source_ ? source_->repeats : ownRepeats_; }
    unsigned glName() override { return picture().name(); }
    void beginLoading() override {
        if (file_) file_->begin();
    }
    void beginSmall() override {
        load();
        // Once picture_ exists the pixels are gone, so there is nothing left to shrink here.
        if (smaller_ || picture_) return;
        // The work holds its own share of the pixels, so they stay alive even if this texture lets
        // go of them first.
        smaller_.emplace([pixels = pixels_] { return smallerCopies(*pixels); });
        smaller_->begin(pictureWorkers());
    }
    void prepareSmall(int copies) override {
        // Comes before picture(), which uploads the smaller copies along with the picture only if
        // they were begun by then.
        beginSmall();
        picture().makeMipmaps(copies);
    }

    GlTexture& picture() {
        load();
        if (!picture_) {
            picture_ = smaller_ ? GlTexture(*pixels_, smaller_->take())
                                : GlTexture(width_, height_, pixels_->rgba.data());
            smaller_.reset();
            // The pixels are dropped after the upload to free their memory. From then on only
            // picture_ has the contents, and later calls return it at once.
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
        // A width of 0 marks a file picture that is not loaded yet. The placeholder has a width
        // too, so a broken file is tried only once.
        if (width_) return;
        LoadedPicture loaded = file_->take();
        file_.reset();
        isBroken_ = !loaded.pixels;
        // The placeholder has full alpha everywhere, so a broken picture counts as opaque.
        isOpaque_ = loaded.isOpaque || isBroken_;
        setPixels(isBroken_ ? std::make_shared<const RawPicture>(placeholder()) : std::move(loaded.pixels));
        // Runs after the size is set, so a listener that measures this texture does not load it
        // again. A missing file is only logged, a damaged one is reported; in other folders
        // isBroken() is the only sign.
        if (isBroken_ && source_->folder == Folder::resource)
            loaded.isMissing ? logLine("missing picture: " + source_->path) : reportDamaged(source_->path);
    }

    void setPixels(std::shared_ptr<const RawPicture> pixels) {
        pixels_ = std::move(pixels);
        width_ = pixels_->width;
        height_ = pixels_->height;
    }

    std::optional<Source> source_;              // or made from pixels
    std::optional<PictureFile> file_;           // until it is loaded
    std::shared_ptr<const RawPicture> pixels_;  // until they are in the graphics memory
    std::optional<EarlyWork<SmallerCopies>> smaller_;
    GlTexture picture_;
    int width_ = 0, height_ = 0;
    bool ownRepeats_ = false, isBroken_ = false, isOpaque_ = false;
};

// A rectangle of a picture with a GL texture of its own. It leaves isOpaque(), repeats() and
// isBroken() at the base class's answer, which is false.
class PartTexture final : public Texture {
  public:
    using Key = std::tuple<const Texture*, double, double, double, double>;

    PartTexture(Ref<PictureTexture> whole, const TextureArea& area)
        : key_(keyOf(whole.get(), area)), whole_(std::move(whole)) {
        // Asking for the size loads the whole picture if need be.
        const double width = whole_->pixelWidth(), height = whole_->pixelHeight();
        // Shares become pixels, rounded and kept inside the picture, with at least one pixel left.
        // In a picture 100 wide, x 0.25 and width 0.5 give left 25 and width 50; x 1 gives left 99
        // and width 1.
        left_ = std::clamp(static_cast<int>(area.x * width + 0.5), 0, whole_->pixelWidth() - 1);
        top_ = std::clamp(static_cast<int>(area.y * height + 0.5), 0, whole_->pixelHeight() - 1);
        width_ = std::clamp(static_cast<int>(area.width * width + 0.5), 1, whole_->pixelWidth() - left_);
        height_ = std::clamp(static_cast<int>(area.height * height + 0.5), 1, whole_->pixelHeight() - top_);
        shared()[key_] = this;
    }
    ~PartTexture() override { shared().erase(key_); }

    int pixelWidth() override { return width_; }
    int pixelHeight() override { return height_; }

    unsigned glName() override { return picture().name(); }
    void prepareSmall(int copies) override { picture().makeMipmaps(copies); }

    static Key keyOf(const Texture* whole, const TextureArea& area) {
        // The numbers are compared exactly, so areas that differ in the last bit get textures of
        // their own.
        return {whole, area.x, area.y, area.width, area.height};
    }
    static std::map<Key, PartTexture*>& shared() {
        static auto* all = new std::map<Key, PartTexture*>;
        return *all;
    }

  private:
    GlTexture& picture() {
        if (!picture_) {
            picture_ = GlTexture::withRoom(width_, height_);
            // Uploads the whole picture first if that has not happened yet. The copy is made once.
            picture_.copyFrom(whole_->picture(), left_, top_);
        }
        return picture_;
    }

    // Must stay declared before whole_: members are initialised in this order, and the key is read
    // from the argument before that is moved.
    Key key_;
    // Also keeps the address in the key from being used by another picture while the entry exists.
    Ref<PictureTexture> whole_;
    GlTexture picture_;
    int left_, top_, width_, height_;
};

}  // namespace

void Texture::touchVersion(const Bounds& area) {
    constexpr std::size_t mostChanges = 16;
    changes_.push_back({++version_, area});
    if (changes_.size() <= mostChanges) return;
    // With a 17th change the two oldest become one, under the later version and with both areas.
    // An answer for an old version can thus be too large, but does not leave a change out.
    changes_[1].area = changes_[1].area.united(changes_[0].area);
    changes_.erase(changes_.begin());
}

Bounds Texture::changedSince(std::uint64_t version) const {
    std::optional<Bounds> all;
    for (const Change& change : changes_)
        if (change.version > version) all = all ? all->united(change.area) : change.area;
    // Without a later change the result is the default Bounds.
    return all.value_or(Bounds());
}

Ref<Texture> loadTexture(const std::string& path, Folder folder, TextureOptions options) {
    Source source{path, folder, options.repeat};
    if (folder != Folder::resource) {
        // A file without info keeps 0 for both, so once it can be found it counts as another
        // source and gets a new texture.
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
    // Textures hold premultiplied pixels; textureFromPixels() expects its caller to have done
    // this.
    premultiply(pixels->rgba.data(), pixels->rgba.size());
    return Ref<Texture>(new PictureTexture(std::move(*pixels), options.repeat));
}

Ref<Texture> textureFromPixels(RawPicture pixels) {
    // A width of 0 would also make load() look for a file that is not there. The product starts as
    // size_t, so large sides do not overflow int.
    if (pixels.width <= 0 || pixels.height <= 0 ||
        pixels.rgba.size() != std::size_t{4} * pixels.width * pixels.height)
        throw ProgramError("a texture needs four bytes for each pixel");
    return Ref<Texture>(new PictureTexture(std::move(pixels), false));
}

Ref<Texture> textureFromPixels(int width, int height, std::string_view rgba) {
    return textureFromPixels({width, height, {rgba.begin(), rgba.end()}});
}

Ref<Texture> textureOfPart(const Ref<Texture>& texture, const TextureArea& area) {
    const Ref<PictureTexture> whole = texture.as<PictureTexture>();
    // Canvases and parts of pictures are no PictureTexture, so a part of a part is nothing as
    // well.
    if (!whole) return {};
    const auto known = PartTexture::shared().find(PartTexture::keyOf(whole.get(), area));
    if (known != PartTexture::shared().end()) return Ref<Texture>(known->second);
    return Ref<Texture>(new PartTexture(whole, area));
}

void setDamagedPictureListener(std::function<void(const std::string& path)> listener) {
    damagedPictureListener = std::move(listener);
}

void loadPicturesAhead(bool isWanted) {
    loadsAhead = isWanted;
}

std::size_t textureMemory() {
    return GlTexture::totalBytes();
}

}  // namespace ruxi
