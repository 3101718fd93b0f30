/*
 * Turns resource files into lists of points. Pictures and sheet frames are decoded, traced along
 * their opaque pixels and centred on the origin; path files are sampled along their curves, and
 * text files are read point by point. When tracing finds nothing, a picture tries its path file
 * and then its box, while a sheet frame goes straight to its box.
 */
#include "strokes/shapes/outlines.h"

#include <sstream>

#include "engine/base/error.h"
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "engine/files/json.h"
#include "engine/geometry/curve.h"
#include "engine/geometry/outline.h"
#include "lib/graphics/pictures.h"
#include "lib/system/logger.h"
#include "lib/system/split.h"

namespace ruxi {

namespace {

std::string readResource(const std::string& path) {
    std::optional<std::string> bytes = readFile(path, Folder::resource);
    if (!bytes) throw ProgramError("no outline: there is no file " + path);
    return *std::move(bytes);
}

// Unlike readResource() this does not throw: a missing or unreadable picture gives empty pixels,
// which leaves the callers their fallbacks.
Pixels pixelsOf(const std::string& path) {
    return decodePicture(readFile(path, Folder::resource).value_or("")).value_or(Pixels{});
}

// Empty where no pixel is opaque.
std::vector<Vec2> trace(const Pixels& pixels, Vec2 size, double coarseness, double scale) {
    std::vector<Vec2> points =
        outline({pixels.rgba, pixels.width, pixels.height, size.x, size.y}, coarseness);
    // Moves the origin from the top left corner to the centre, then scales. With a size of 100 by
    // 60 and a scale of 0.5, (0, 0) becomes (-25, -15).
    for (Vec2& point : points) point = (point - size * 0.5) * scale;
    return points;
}

std::string replaceAll(std::string text, std::string_view from, std::string_view to) {
    // The search goes on behind the inserted text. Since "shape_ext" itself contains "shape",
    // starting again at the same place would never end.
    for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
    return text;
}

// For example "images/shape1.png" becomes "path/shape_ext1.txt".
std::string pathFileOf(const std::string& picture) {
    return replaceAll(replaceAll(replaceAll(picture, "shape", "shape_ext"), "images", "path"), ".png",
                      ".txt");
}

SheetFile sheetWithFrames(const std::string& name) {
    std::optional<SheetFile> sheet = readSheetFile(name);
    // firstFrameOf() divides by the sheet's size and the callers take the front frame, so neither
    // may be missing.
    if (!sheet || sheet->frames.empty() || sheet->width <= 0 || sheet->height <= 0)
        throw ProgramError("no outline: there is no sheet " + name);
    return *std::move(sheet);
}

// Frames are measured in the sheet's units, which need not be its pixels.
Pixels firstFrameOf(const Pixels& all, const SheetFile& sheet) {
    const auto toPixel = [](double units, double ofUnits, int ofPixels) {
        // In a sheet 512 units wide with a picture of 1024 pixels, 10 units become pixel 20. The
        // clamp keeps a frame that reaches beyond the sheet inside the picture.
        return static_cast<int>(std::clamp(std::round(units / ofUnits * ofPixels), 0.0, 1.0 * ofPixels));
    };
    const Frame& frame = sheet.frames.front();
    const int left = toPixel(frame.x, sheet.width, all.width),
              top = toPixel(frame.y, sheet.height, all.height);
    // The size is the difference of two rounded edges, not a rounded size, so the part cannot
    // reach past the clamped edge.
    Pixels part{toPixel(frame.x + frame.width, sheet.width, all.width) - left,
                toPixel(frame.y + frame.height, sheet.height, all.height) - top};
    for (int row = top; part.width > 0 && row < top + part.height; ++row) {
        // Four bytes a pixel, row after row.
        const auto start = all.rgba.begin() + (std::ptrdiff_t{row} * all.width + left) * 4;
        part.rgba.insert(part.rgba.end(), start, start + part.width * 4);
    }
    return part;
}

struct Knot {
    Vec2 anchor, out, in;
};

std::vector<Knot> readKnots(const std::string& path) {
    const Json file = decodeJson(readResource(path)).value.value_or(Json());
    const auto pointOf = [](const Json& pair) { return Vec2{pair.at(0), pair.at(1)}; };
    std::vector<Knot> knots;
    try {
        // A knot that lacks a point or a coordinate makes at() throw, and the whole file is
        // refused.
        for (const Json& knot : file.at(0))
            knots.push_back({pointOf(knot.at(0)), pointOf(knot.at(1)), pointOf(knot.at(2))});
    } catch (const Json::exception&) {
        throw ProgramError("no outline: invalid path file " + path);
    }
    return knots;
}

}  // namespace

std::vector<Vec2> cornersOf(const Bounds& box) {
    return {{box.xMin, box.yMin}, {box.xMax, box.yMin}, {box.xMax, box.yMax}, {box.xMin, box.yMax}};
}

std::vector<Vec2> centredBox(Vec2 size) {
    return cornersOf({-size.x / 2, -size.y / 2, size.x / 2, size.y / 2});
}

Vec2 pictureOrFrameSize(const std::string& path) {
    if (const std::optional<PictureSize> size = recordedSize(path)) return {size->width, size->height};
    const Frame frame = sheetWithFrames(path).frames.front();
    return {frame.width, frame.height};
}

std::vector<Vec2> genOutlineByImage(const std::string& path, double coarseness, double scale) {
    // Checked first because pictureOrFrameSize() would also accept a sheet of this name.
    if (!recordedSize(path)) throw ProgramError("no outline: there is no picture " + path);
    const Vec2 size = pictureOrFrameSize(path);
    if (std::vector<Vec2> points = trace(pixelsOf(path), size, coarseness, scale); !points.empty())
        return points;
    const std::string pathFile = pathFileOf(path);
    Log.debug(path + " has no outline, trying " + pathFile);
    // genOutlineByPSD() throws on a missing file, so its existence is tested before.
    return fileExists(pathFile, Folder::resource) ? genOutlineByPSD(pathFile, scale) : centredBox(size);
}

std::vector<Vec2> genOutlineBySprite(const std::string& name, double coarseness, double scale) {
    const SheetFile sheet = sheetWithFrames(name);
    const Vec2 size{sheet.frames.front().width, sheet.frames.front().height};
    const Pixels frame = firstFrameOf(pixelsOf(name.ends_with(".png") ? name : name + ".png"), sheet);
    if (std::vector<Vec2> points = trace(frame, size, coarseness, scale); !points.empty()) return points;
    Log.debug(name + " has no outline");
    return centredBox(size);
}

std::vector<Vec2> genOutlineByPSD(const std::string& path, double scale) {
    constexpr double handlePerSample = 8;  // a longer handle bends more, and gets more samples
    const std::vector<Knot> knots = readKnots(path);
    std::vector<Vec2> points;
    for (std::size_t i = 0; i < knots.size(); ++i) {
        // The last knot is joined to the first, which closes the outline.
        const Knot &from = knots[i], &to = knots[(i + 1) % knots.size()];
        // A handle 32 long gives a step of 0.25 and four points. One shorter than a unit counts as
        // 1, giving a step of 8 and just the anchor.
        const double step = handlePerSample / std::max(std::floor(distance(from.anchor, from.out)), 1.0);
        // Stops short of 1, since the end anchor is the first point of the next curve.
        for (double t = 0; t < 1; t += step)
            points.push_back(cubicPoint(from.anchor, from.out, to.in, to.anchor, t) * scale);
    }
    return points;
}

std::vector<std::vector<Vec2>> readOutlines(const std::string& path, double scale) {
    std::string text = readResource(path);
    // Spaces and line breaks may therefore stand anywhere in the file. The letter is unsigned
    // because isspace() is undefined for negative values.
    std::erase_if(text, [](unsigned char letter) { return std::isspace(letter); });
    std::vector<std::vector<Vec2>> outlines;
    for (const std::string& polygon : splitText(text, '|')) {
        outlines.emplace_back();
        for (const std::string& pair : splitText(polygon, ';')) {
            Vec2 point;
            char comma = 0;
            if (!(std::istringstream(pair) >> point.x >> comma >> point.y) || comma != ',')
                throw ProgramError("no outline: invalid point in " + path);
            outlines.back().push_back(point * scale);
        }
    }
    return outlines;
}

}  // namespace ruxi
