#include "levels/destruction/cutting.h"

#include "engine/display/capture.h"
#include "engine/geometry/outline.h"
#include "levels/destruction/track_region.h"

namespace ruxi::levels {

namespace {

constexpr double outlineCoarseness = 16;
constexpr double mostCapturedPixels = 2048;  // on either side

// What the kinds of object differ in.
struct CutSource {
    Fill fill;
    Colour tint;
    std::optional<Region> outline;  // none: all of the frame
    bool hasWholeCells = false;     // they end on the picture's pixels
};

std::optional<Region> opaquePart(const Picture& picture, const Bounds& frame) {
    const Ref<Image> plain = create<Image>(picture, frame.width(), frame.height());
    const std::optional<Pixels> pixels = captureObject(*plain);
    plain->removeSelf();
    if (!pixels) return {};
    std::vector<Vec2> points = outline(
        {pixels->rgba, pixels->width, pixels->height, frame.width(), frame.height()}, outlineCoarseness);
    if (points.size() < 3) return {};
    for (Vec2& point : points) point = point + Vec2{frame.xMin, frame.yMin};
    return Region::of(points);
}

// The object upright, whatever it and its groups do now.
Picture capturedUpright(const Ref<DisplayObject>& object, const Bounds& frame) {
    const double detail = std::min(std::max(std::abs(object->xScale), std::abs(object->yScale)),
                                   mostCapturedPixels / std::max(frame.width(), frame.height()));
    Group& parent = *object->parent();
    const int index = parent.indexOf(object.get());
    const Ref<Group> studio = create<Group>();
    const Ref<Group> unscaled = createIn<Group>(*studio);
    studio->scale(detail / object->xScale, detail / object->yScale);
    unscaled->rotation = -object->rotation;
    unscaled->insert(object);
    const Ref<Image> image = createImageOf(*object);
    parent.insert(index, object);
    studio->removeSelf();
    if (!image) return {};
    const Picture picture = image->fill.picture;
    image->removeSelf();
    return picture;
}

CutSource sourceOf(const Ref<DisplayObject>& object, const Bounds& frame) {
    if (const Ref<Rect> sprite = object.as<Rect>())
        return {sprite->fill, sprite->tint, opaquePart(sprite->fill.picture, frame), true};
    CutSource source{capturedUpright(object, frame)};
    if (const Ref<GodotBezierTrack> track = object.as<GodotBezierTrack>())
        if (Region region = regionOf(*track); !region.isEmpty()) source.outline = std::move(region);
    return source;
}

struct Grid {
    int columns, rows;
};

Grid gridOver(const Bounds& frame, double cell) {
    constexpr double coarser = 1.02;
    for (cell = std::max(cell, 1.0);; cell *= coarser) {
        const double columns = std::max(1.0, std::floor(frame.width() / cell));
        const double rows = std::max(1.0, std::floor(frame.height() / cell));
        if (columns * rows <= mostCells) return {static_cast<int>(columns), static_cast<int>(rows)};
    }
}

bool meets(const Region& outline, const Bounds& cell) {
    return outline.contains(cell.centre()) || outline.contains({cell.xMin, cell.yMin}) ||
           outline.contains({cell.xMax, cell.yMin}) || outline.contains({cell.xMin, cell.yMax}) ||
           outline.contains({cell.xMax, cell.yMax});
}

}  // namespace

Cutting cut(const Ref<DisplayObject>& object, double gridW) {
    const Bounds frame = object->localBounds().value_or(Bounds{});
    if (!object->parent() || frame.width() < 1 || frame.height() < 1 || object->xScale * object->yScale == 0)
        return {};
    const CutSource source = sourceOf(object, frame);
    const auto rounded = [&](double length) { return source.hasWholeCells ? std::floor(length) : length; };
    const Grid grid = gridOver(frame, rounded(gridW / std::abs(object->xScale)));
    const Vec2 size{rounded(frame.width() / grid.columns), rounded(frame.height() / grid.rows)};

    Cutting cutting{source.fill, source.tint, size};
    const TextureArea area = std::exchange(cutting.fill.picture.area, {});
    const Transform toTexture =
        Transform::place(area.x, area.y, 0, area.width / frame.width(), area.height / frame.height()) *
        Transform::place(-frame.xMin, -frame.yMin, 0, 1, 1);
    for (int row = 0; row < grid.rows; ++row) {
        std::vector<std::optional<Cutting::Cell>> cells(grid.columns);
        for (int column = 0; column < grid.columns; ++column) {
            const double left = frame.xMin + column * size.x, top = frame.yMin + row * size.y;
            const Bounds box{left, top, left + size.x, top + size.y};
            if (!source.outline || meets(*source.outline, box))
                cells[column] = {box.centre(), toTexture.apply(box)};
        }
        if (std::ranges::any_of(cells, [](const auto& cell) { return cell.has_value(); }))
            cutting.rows.push_back(std::move(cells));
    }
    return cutting;
}

}  // namespace ruxi::levels
