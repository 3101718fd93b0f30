#pragma once

#include <cairo.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace content {

struct Size {
    int width = 0, height = 0;
    bool operator==(const Size&) const = default;
};

// A picture in memory: premultiplied ARGB, drawn on with cairo. Moves, but does not copy.
class Picture {
  public:
    Picture() = default;
    Picture(int width, int height);  // transparent

    int width() const { return size.width; }
    int height() const { return size.height; }
    uint32_t* row(int y) { return pixels + size_t(y) * stride; }
    const uint32_t* row(int y) const { return pixels + size_t(y) * stride; }
    int alpha(int x, int y) const { return row(y)[x] >> 24; }
    cairo_surface_t* cairo() const { return surface.get(); }

    Picture scaled(double factor) const;

  private:
    struct Release {
        void operator()(cairo_surface_t* s) const { cairo_surface_destroy(s); }
    };
    std::unique_ptr<cairo_surface_t, Release> surface;
    Size size;
    uint32_t* pixels = nullptr;
    size_t stride = 0;
};

// A cairo context that ends with its scope.
class Pen {
  public:
    explicit Pen(const Picture& on) : cr(cairo_create(on.cairo())) {}
    ~Pen() { cairo_destroy(cr); }
    Pen(const Pen&) = delete;
    Pen& operator=(const Pen&) = delete;
    operator cairo_t*() const { return cr; }

  private:
    cairo_t* cr;
};

// Writes PNG (plain RGBA) or JPEG (quality 92, on paper), as the ending of the name asks. What is full
// of grain gets smaller when that is said.
void writePicture(const Picture& picture, const std::filesystem::path& file, bool isGrainy = false);
// A picture that repeats every `repeat` pixels sideways, a multiple of 16, begins each repetition anew: an
// archive then packs them all as one.
std::string jpegBytes(const Picture& picture, int repeat = 0);
Picture readPicture(const std::filesystem::path& file);

// Reads only the head of the file.
Size pictureSize(const std::filesystem::path& file);

// Files appear whole or not at all: written beside their place, then renamed.
void writeFile(const std::filesystem::path& file, std::string_view bytes);
std::string readFile(const std::filesystem::path& file);

}  // namespace content
