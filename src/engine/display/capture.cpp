#include "engine/display/capture.h"

#include <epoxy/gl.h>
#include <fcntl.h>
#include <glib.h>

#include <cstdio>
#include <filesystem>
#include <utility>

#include "engine/device/viewport.h"
#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/painter.h"
#include "engine/draw/photos_folder.h"
#include "engine/draw/picture_codec.h"
#include "engine/draw/renderer.h"
#include "engine/files/descriptor.h"
#include "engine/files/file.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {

namespace fs = std::filesystem;

std::string photosHome;

// A part of content space, painted.
struct Shot {
    GlTexture picture;
    Bounds area;  // the whole pixels

    int width() const { return picture.width(); }
    int height() const { return picture.height(); }
};

class ShotTexture final : public Texture {
  public:
    explicit ShotTexture(GlTexture picture) : picture_(std::move(picture)) {}
    int pixelWidth() override { return picture_.width(); }
    int pixelHeight() override { return picture_.height(); }
    unsigned glName() override { return picture_.name(); }
    void prepareSmall(int copies) override { picture_.makeMipmaps(copies); }

  private:
    GlTexture picture_;
};

// `paint` draws in content space.
template <class Paint>
std::optional<Shot> take(const Bounds& area, double scale, const Colour& background, Paint paint) {
    const double width = std::max(1.0, roundHalfUp(area.width() * scale));
    const double height = std::max(1.0, roundHalfUp(area.height() * scale));
    if (!(area.width() > 0 && area.height() > 0 && width <= largestCanvas && height <= largestCanvas))
        return std::nullopt;
    DrawList list;
    Painter painter(list, {scale, 0, 0, scale, -area.xMin * scale, -area.yMin * scale});
    paint(painter);
    Shot shot{GlTexture(static_cast<int>(width), static_cast<int>(height)),
              {area.xMin, area.yMin, area.xMin + width / scale, area.yMin + height / scale}};
    render(list, {shot.picture.framebuffer(), shot.width(), shot.height(), background});
    return shot;
}

std::optional<Shot> takeObject(DisplayObject& object, double scale) {
    return take(object.contentBounds(), scale, {0, 0, 0, 0}, [&](Painter& painter) {
        const double alpha = std::exchange(object.alpha, 1);
        const bool isVisible = std::exchange(object.isVisible, true);
        painter.push(object.parent() ? object.parent()->contentTransform() : Transform(), 1);
        object.paint(painter);
        painter.pop();
        object.alpha = alpha;
        object.isVisible = isVisible;
    });
}

std::optional<Shot> takeScreen(const Bounds& area) {
    return take(area, 1, captureBackground(), [](Painter& painter) {
        painter.pushClip(viewport().visibleArea());
        stage().paint(painter);
        painter.popClip();
    });
}

Pixels read(GlTexture& picture) {
    Pixels pixels{picture.width(), picture.height(), {}};
    pixels.rgba.resize(std::size_t{4} * pixels.width * pixels.height);
    glBindFramebuffer(GL_FRAMEBUFFER, picture.framebuffer());
    glReadPixels(0, 0, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.rgba.data());
    unpremultiply(pixels.rgba.data(), pixels.rgba.size());
    return pixels;
}

std::optional<Pixels> read(std::optional<Shot> shot) {
    if (!shot) return std::nullopt;
    return read(shot->picture);
}

Ref<Image> show(std::optional<Shot> shot) {
    if (!shot) return {};
    const Bounds area = shot->area;
    const Ref<Texture> texture(new ShotTexture(std::move(shot->picture)));
    return create<Image>(Picture(texture), area.width(), area.height(), area.centre().x, area.centre().y);
}

bool save(const std::optional<Pixels>& pixels, const std::string& name, Folder folder) {
    const std::optional<std::string> png = pixels ? encodePng(*pixels) : std::nullopt;
    return png && saveFile(name, *png, folder);
}

// Under the time of day, with a number where that is taken.
bool saveToPhotos(const std::optional<Pixels>& pixels) {
    const std::optional<std::string> png = pixels ? encodePng(*pixels) : std::nullopt;
    if (!png) return false;
    const fs::path folder = photosFolder() / "Ruxi Pintamo";
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) return false;
    const LocalTime now = localTime(wallTimeMs() / 1000);
    char name[64];
    std::snprintf(name, sizeof(name), "%04d-%02d-%02d %02d.%02d.%02d", now.year, now.month, now.day, now.hour,
                  now.minute, now.second);
    for (int number = 1; number <= 1000; ++number) {
        const fs::path path =
            folder / (name + (number > 1 ? " " + std::to_string(number) : std::string()) + ".png");
        Descriptor file(path.string(), O_WRONLY | O_CREAT | O_EXCL);
        if (!file.isOpen()) {
            if (fs::exists(path, error)) continue;
            return false;
        }
        if (file.write(*png) && file.close()) return true;
        fs::remove(path, error);  // half a picture is none
        return false;
    }
    return false;
}

}  // namespace

std::optional<Pixels> captureObject(DisplayObject& object, double scale) {
    return read(takeObject(object, scale));
}

bool saveObject(DisplayObject& object, const std::string& name, Folder folder, double scale) {
    return save(captureObject(object, scale), name, folder);
}

bool saveObjectToPhotos(DisplayObject& object) {
    return saveToPhotos(captureObject(object));
}
Ref<Image> createImageOf(DisplayObject& object) {
    return show(takeObject(object, 1));
}

std::optional<Pixels> captureScreen(const Bounds& contentArea) {
    return read(takeScreen(contentArea));
}
Ref<Image> createImageOfScreen(const Bounds& contentArea) {
    return show(takeScreen(contentArea));
}
bool saveScreenToPhotos(const Bounds& contentArea) {
    return saveToPhotos(captureScreen(contentArea));
}

std::optional<Pixels> capturePixels(CanvasTexture& canvas) {
    if (canvas.isBlank()) {
        const int width = canvas.pixelWidth(), height = canvas.pixelHeight();
        return Pixels{width, height, std::vector<unsigned char>(std::size_t{4} * width * height)};
    }
    return read(canvas.picture());
}

bool saveCanvas(CanvasTexture& canvas, const std::string& name, Folder folder) {
    return save(capturePixels(canvas), name, folder);
}

Pixels renderPixels(const DrawList& list, int width, int height) {
    GlTexture picture(width, height);
    render(list, {picture.framebuffer(), width, height});
    return read(picture);
}

Colour& captureBackground() {
    static Colour colour{0, 0, 0, 1};
    return colour;
}

fs::path photosFolder() {
    if (!photosHome.empty()) return fs::path(photosHome) / "Pictures";
    if (const char* named = g_get_user_special_dir(G_USER_DIRECTORY_PICTURES)) return named;
    return fs::path(g_get_home_dir()) / "Pictures";
}

void setPhotosHome(const std::string& home) {
    photosHome = home;
}

}  // namespace ruxi
