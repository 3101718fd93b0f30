#include "engine/draw/picture_codec.h"

#include <csetjmp>
#include <cstdio>
// After <cstdio>, which it needs and does not include.
#include <jpeglib.h>
// After <jpeglib.h>, likewise.
#include <jerror.h>
#include <png.h>

#include "engine/files/bytes.h"

namespace ruxi {

namespace {

// No picture of ours comes near it, and a damaged header can't ask for more.
constexpr std::size_t mostPixels = 64 << 20;

bool isSane(std::size_t width, std::size_t height, std::size_t longestSide) {
    return width > 0 && height > 0 && width <= longestSide && height <= longestSide &&
           width * height <= mostPixels;
}

// Notes before the picture can be packed, and 8 kB of them take as long to unpack as a photo. Real pictures
// have one or two.
bool hasTooManyNotes(std::string_view png) {
    constexpr int most = 20;
    ByteReader reader(png);
    reader.take(8);  // what every such file begins with
    for (int notes = 0; notes <= most;) {
        const auto length = reader.take32();
        const auto kind = reader.take(4);
        if (!kind || kind == "IDAT" || !reader.take(std::size_t{*length} + 4)) return false;
        notes += kind == "zTXt" || kind == "iTXt";
    }
    return true;
}

std::optional<RawPicture> decodePng(std::string_view encoded, std::size_t longestSide) {
    if (hasTooManyNotes(encoded)) return std::nullopt;
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, encoded.data(), encoded.size())) return std::nullopt;
    RawPicture picture;
    bool isWhole = isSane(png.width, png.height, longestSide);
    if (isWhole) {
        png.format = PNG_FORMAT_RGBA;
        picture.width = static_cast<int>(png.width);
        picture.height = static_cast<int>(png.height);
        picture.rgba.resize(PNG_IMAGE_SIZE(png));
        isWhole = png_image_finish_read(&png, nullptr, picture.rgba.data(), 0, nullptr);
    }
    png_image_free(&png);
    if (!isWhole) return std::nullopt;
    return picture;
}

struct JpegErrors {
    jpeg_error_mgr base;
    std::jmp_buf back;
    jpeg_progress_mgr progress;
};

[[noreturn]] void leaveJpeg(j_common_ptr jpeg) {
    std::longjmp(reinterpret_cast<JpegErrors*>(jpeg->err)->back, 1);
}

// Each scan goes over the whole picture, and a few bytes can ask for it. Real pictures have about ten.
void limitScans(j_common_ptr jpeg) {
    constexpr int most = 100;
    if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > most) leaveJpeg(jpeg);
}

// Everything with a destructor lives outside, so that jumping out skips none.
bool readJpeg(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::string_view encoded,
              std::size_t longestSide, RawPicture& picture) {
    if (setjmp(errors.back)) return false;
    jpeg_create_decompress(&jpeg);
    jpeg.progress = &errors.progress;
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(encoded.data()), encoded.size());
    jpeg_read_header(&jpeg, TRUE);
    if (!isSane(jpeg.image_width, jpeg.image_height, longestSide)) return false;
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    picture.width = static_cast<int>(jpeg.output_width);
    picture.height = static_cast<int>(jpeg.output_height);
    const std::size_t stride = std::size_t{4} * picture.width;
    picture.rgba.resize(stride * picture.height);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = reinterpret_cast<JSAMPROW>(picture.rgba.data() + stride * jpeg.output_scanline);
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    return jpeg_finish_decompress(&jpeg);
}

std::optional<RawPicture> decodeJpeg(std::string_view encoded, std::size_t longestSide) {
    jpeg_decompress_struct jpeg{};
    JpegErrors errors{};
    jpeg.err = jpeg_std_error(&errors.base);
    errors.base.error_exit = leaveJpeg;
    errors.progress.progress_monitor = limitScans;
    errors.base.output_message = [](j_common_ptr) {};
    errors.base.emit_message = [](j_common_ptr jpeg, int) {
        if (jpeg->err->msg_code == JWRN_JPEG_EOF) leaveJpeg(jpeg);  // half a picture is none
    };
    RawPicture picture;
    const bool isWhole = readJpeg(jpeg, errors, encoded, longestSide, picture);
    jpeg_destroy_decompress(&jpeg);
    if (!isWhole) return std::nullopt;
    return picture;
}

}  // namespace

void premultiply(void* rgba, std::size_t bytes) {
    auto* pixel = static_cast<unsigned char*>(rgba);
    for (const auto* end = pixel + bytes; pixel < end; pixel += 4) {
        const unsigned alpha = pixel[3];
        if (alpha == 255) continue;
        for (int i = 0; i < 3; ++i) pixel[i] = static_cast<unsigned char>((pixel[i] * alpha + 127) / 255);
    }
}

void unpremultiply(void* rgba, std::size_t bytes) {
    auto* pixel = static_cast<unsigned char*>(rgba);
    for (const auto* end = pixel + bytes; pixel < end; pixel += 4) {
        const unsigned alpha = pixel[3];
        if (alpha == 255 || alpha == 0) continue;
        for (int i = 0; i < 3; ++i) {
            const unsigned straight = (pixel[i] * 255 + alpha / 2) / alpha;
            pixel[i] = static_cast<unsigned char>(straight > 255 ? 255 : straight);
        }
    }
}

std::optional<RawPicture> decodeRaw(std::string_view encoded, std::size_t longestSide) {
    if (encoded.starts_with("\x89PNG")) return decodePng(encoded, longestSide);
    if (encoded.starts_with("\xff\xd8")) return decodeJpeg(encoded, longestSide);
    return std::nullopt;
}

std::optional<Pixels> decodePicture(std::string_view encoded) {
    std::optional<RawPicture> picture = decodeRaw(encoded);
    if (!picture) return std::nullopt;
    return Pixels{picture->width, picture->height, {picture->rgba.begin(), picture->rgba.end()}};
}

std::optional<std::string> encodePng(const Pixels& pixels) {
    if (pixels.width <= 0 || pixels.height <= 0 ||
        pixels.rgba.size() != std::size_t{4} * pixels.width * pixels.height)
        return std::nullopt;
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = static_cast<png_uint_32>(pixels.width);
    png.height = static_cast<png_uint_32>(pixels.height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    PixelBytes encoded(size);  // far more than is needed, and memory that nobody writes to costs nothing
    if (!png_image_write_to_memory(&png, encoded.data(), &size, 0, pixels.rgba.data(), 0, nullptr))
        return std::nullopt;
    return std::string(encoded.data(), size);
}

}  // namespace ruxi
