/*
 * Holds pictures as cairo surfaces and moves them to and from PNG and JPEG. The writers turn
 * premultiplied pixels into what their format can hold, row by row, and build the whole file in
 * memory before writeFile puts it in place. Errors of the picture libraries become exceptions.
 * pictureSize reads the size from the head of a file without decoding it.
 */
#include "picture.h"

#include <png.h>
// libjpeg's header needs FILE and size_t before it.
#include <jpeglib.h>
#include <cstdio>

#include <atomic>
#include <cmath>
#include <cstring>
#include <fstream>
#include <stdexcept>
#include <vector>

namespace fs = std::filesystem;

namespace content {

Picture::Picture(int width, int height)
    : surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height)), size{width, height} {
    // cairo reports failure through the status of the surface it returns, not through a null
    // pointer.
    if (cairo_surface_status(surface.get()) != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error("cannot make a picture of " + std::to_string(width) + " x " +
                                 std::to_string(height));
    // Image surfaces draw at once and keep their memory, so pixels may be reached directly; but cairo must
    // not go on believing that the picture is empty.
    cairo_surface_mark_dirty(surface.get());
    pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()));
    // cairo counts the stride in bytes; row() steps through 32-bit pixels, so it is kept in
    // pixels.
    stride = size_t(cairo_image_surface_get_stride(surface.get())) / sizeof(uint32_t);
}

Picture Picture::scaled(double factor) const {
    // Sides are rounded but stay at least 1: 10 pixels at a factor of 0.01 give 1, not an empty
    // picture.
    Picture result(std::max(1, int(std::lround(width() * factor))),
                   std::max(1, int(std::lround(height() * factor))));
    Pen pen(result);
    cairo_scale(pen, factor, factor);
    cairo_set_source_surface(pen, surface.get(), 0, 0);
    // The filter belongs to the source pattern, so it can only be set once the source is.
    cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_GOOD);
    cairo_paint(pen);
    return result;
}

namespace {

// libpng delivers the file in pieces; the pointer it carries is the string given to
// png_set_write_fn.
void appendPng(png_structp png, png_bytep data, size_t size) {
    static_cast<std::string*>(png_get_io_ptr(png))->append(reinterpret_cast<char*>(data), size);
}

// libpng requires that its error handler does not return.
[[noreturn]] void pngFailed(png_structp, png_const_charp message) {
    throw std::runtime_error(std::string("PNG: ") + message);
}

std::string pngBytes(const Picture& picture, bool isGrainy) {
    const int width = picture.width(), height = picture.height();
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, pngFailed, nullptr);
    png_infop info = png_create_info_struct(png);
    std::string bytes;
    png_set_write_fn(png, &bytes, appendPng, nullptr);
    png_set_IHDR(png, info, width, height, 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_set_compression_level(png, 5);
    // For large flat areas this is quick, and as small as trying all filters.
    png_set_filter(png, 0, isGrainy ? PNG_FILTER_NONE : PNG_FILTER_SUB);
    png_write_info(png, info);
    std::vector<uint8_t> line(size_t(width) * 4);
    for (int y = 0; y < height; ++y) {
        const uint32_t* from = picture.row(y);
        for (int x = 0; x < width; ++x) {
            const uint32_t c = from[x], a = c >> 24;
            uint8_t* to = &line[size_t(x) * 4];
            // PNG stores colours that are not multiplied by alpha, so this divides it out,
            // rounding to the nearest: at alpha 128 a stored 64 becomes (64 * 255 + 64) / 128 =
            // 128. Alpha 0 has no colour to bring back and must not be divided by.
            const auto plain = [a](uint32_t v) {
                return uint8_t(a ? std::min(255u, (v * 255 + a / 2) / a) : 0);
            };
            to[0] = plain((c >> 16) & 255);
            to[1] = plain((c >> 8) & 255);
            to[2] = plain(c & 255);
            to[3] = uint8_t(a);
        }
        png_write_row(png, line.data());
    }
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return bytes;
}

Picture readJpeg(const fs::path& file) {
    // jpeg_mem_src does not copy, so these bytes have to live until decoding is done.
    const std::string bytes = readFile(file);
    jpeg_decompress_struct jpeg;
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    // The handler that comes with libjpeg would end the program.
    errors.error_exit = [](j_common_ptr) { throw std::runtime_error("broken JPEG"); };
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    // Reading the header sets a default here, so the wish for RGB must come after it and before
    // the start. It makes a line three bytes per pixel.
    jpeg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg);
    Picture picture(jpeg.output_width, jpeg.output_height);
    std::vector<uint8_t> line(size_t(picture.width()) * 3);
    for (int y = 0; y < picture.height(); ++y) {
        JSAMPROW rows[] = {line.data()};
        jpeg_read_scanlines(&jpeg, rows, 1);
        uint32_t* to = picture.row(y);
        for (int x = 0; x < picture.width(); ++x)
            to[x] = 0xFF000000u | line[x * 3] << 16 | line[x * 3 + 1] << 8 | line[x * 3 + 2];
    }
    jpeg_finish_decompress(&jpeg);
    jpeg_destroy_decompress(&jpeg);
    return picture;
}

}  // namespace

// JPEG has no alpha, so the picture is laid on a paper colour while its rows are copied.
std::string jpegBytes(const Picture& picture, int repeat) {
    jpeg_compress_struct jpeg;
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr) { throw std::runtime_error("cannot write JPEG"); };
    jpeg_create_compress(&jpeg);
    // libjpeg allocates this buffer, and both variables are final only after jpeg_finish_compress.
    // Freeing it is up to this function.
    unsigned char* memory = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &memory, &size);
    jpeg.image_width = picture.width();
    jpeg.image_height = picture.height();
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    // The defaults depend on the colour space set above, and would overwrite the quality and the
    // restart interval if they came later.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, 92, TRUE);
    // A repeat of 256 gives a restart after 16 blocks, just where the next tile begins. With 0
    // there are no restarts.
    jpeg.restart_interval = repeat / 16;  // in blocks of 16 by 16
    jpeg_start_compress(&jpeg, TRUE);
    constexpr uint32_t paper[3] = {0xFB, 0xF6, 0xEA};
    std::vector<uint8_t> line(size_t(picture.width()) * 3);
    for (int y = 0; y < picture.height(); ++y) {
        const uint32_t* from = picture.row(y);
        for (int x = 0; x < picture.width(); ++x) {
            // The colours are already multiplied by alpha, so only the paper's share is added:
            // black at alpha 128 gets 251 * 127 / 255 = 125 of red.
            const uint32_t uncovered = 255 - (from[x] >> 24);
            for (int i = 0; i < 3; ++i)
                line[size_t(x) * 3 + i] =
                    uint8_t(((from[x] >> (16 - 8 * i)) & 255) + paper[i] * uncovered / 255);
        }
        JSAMPROW rows[] = {line.data()};
        jpeg_write_scanlines(&jpeg, rows, 1);
    }
    jpeg_finish_compress(&jpeg);
    std::string bytes(reinterpret_cast<char*>(memory), size);
    jpeg_destroy_compress(&jpeg);
    free(memory);
    return bytes;
}

// Any ending other than .jpg gives a PNG; isGrainy has no effect on a JPEG.
void writePicture(const Picture& picture, const fs::path& file, bool isGrainy) {
    writeFile(file, file.extension() == ".jpg" ? jpegBytes(picture) : pngBytes(picture, isGrainy));
}

Picture readPicture(const fs::path& file) {
    if (file.extension() == ".jpg") return readJpeg(file);
    cairo_surface_t* read = cairo_image_surface_create_from_png(file.c_str());
    if (cairo_surface_status(read) != CAIRO_STATUS_SUCCESS) {
        cairo_surface_destroy(read);
        throw std::runtime_error(file.string() + ": cannot be read");
    }
    // cairo may choose another pixel format for a PNG, for instance one without alpha. Painting it
    // onto a new Picture brings it to the one format that row() and alpha() expect.
    Picture picture(cairo_image_surface_get_width(read), cairo_image_surface_get_height(read));
    {
        Pen pen(picture);
        cairo_set_source_surface(pen, read, 0, 0);
        cairo_paint(pen);
    }
    cairo_surface_destroy(read);
    return picture;
}

Size pictureSize(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    // Reads a big-endian number: the bytes 1 and 0 give 256.
    const auto number = [&in](int bytes) {
        int value = 0;
        for (int i = 0; i < bytes; ++i) value = value << 8 | (in.get() & 255);
        return value;
    };
    if (file.extension() == ".png") {
        // The width stands behind the 8 bytes of the signature and the length and name of the
        // first chunk, 4 bytes each; the height follows it.
        in.seekg(16);
        const int width = number(4), height = number(4);
        if (in) return {width, height};
    } else {
        in.seekg(2);
        // Goes from segment to segment: 0xFF, a marker, then a length that counts its own two
        // bytes, hence length - 2. The markers C0 to C2 begin a frame header, which holds one byte
        // of precision and then the height before the width.
        while (in && in.get() == 0xFF) {
            const int marker = in.get(), length = number(2);
            if (marker >= 0xC0 && marker <= 0xC2) {
                in.get();
                const int height = number(2), width = number(2);
                return {width, height};
            }
            in.seekg(length - 2, std::ios::cur);
        }
    }
    throw std::runtime_error(file.string() + ": not a picture");
}

void writeFile(const fs::path& file, std::string_view bytes) {
    // Gives each write a temporary name of its own, even when two threads write the same file.
    static std::atomic<int> count = 0;
    fs::create_directories(file.parent_path());
    const fs::path temporary = file.string() + "." + std::to_string(++count) + ".new";
    {
        std::ofstream out(temporary, std::ios::binary);
        out.write(bytes.data(), std::streamsize(bytes.size()));
        // Closing writes out what is still buffered, so that a full disk shows before the old file
        // is replaced.
        out.close();
        if (!out) {
            std::error_code ignored;
            fs::remove(temporary, ignored);
            throw std::runtime_error(file.string() + ": cannot be written");
        }
    }
    fs::rename(temporary, file);
}

std::string readFile(const fs::path& file) {
    // Opened at its end, so that tellg gives the size.
    std::ifstream in(file, std::ios::binary | std::ios::ate);
    if (!in) throw std::runtime_error(file.string() + ": cannot be read");
    std::string bytes(size_t(in.tellg()), '\0');
    in.seekg(0);
    in.read(bytes.data(), std::streamsize(bytes.size()));
    return bytes;
}

}  // namespace content
