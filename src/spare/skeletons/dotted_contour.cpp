/*
 * Turns an outline, from a picture or a path file, into one image of evenly spaced brush dabs.
 * Both ways first get a Poly and a box around its origin, then meet in addDots(). That stamps a
 * dab on each point from pointsAlong() and draws them all into one texture.
 */
#include "spare/skeletons/dotted_contour.h"

#include <algorithm>
#include <cmath>

#include "engine/display/group.h"

namespace ruxi::spare {

Poly outlineOf(const std::string& imagePath, Ref<DisplayObject> target) {
    constexpr double coarseness = 4;
    return Poly::createByImage(imagePath, coarseness, std::move(target));
}

std::vector<Vec2> pointsAlong(const Poly& outline, double spacing) {
    const std::vector<Vec2>& corners = outline.polygon().vertices();
    std::vector<Vec2> points;
    // The rest of the spacing carries over each corner, so the dabs stay even. With spacing 4, an
    // edge of length 10 gets points at 0, 4 and 8, and the next edge starts at 12 - 10 = 2.
    double next = 0;  // from the start of the edge
    Vec2 from = corners.back();
    for (const Vec2 to : corners) {
        const double length = distance(from, to);
        for (; next < length; next += spacing) points.push_back(from + (to - from) * (next / length));
        next -= length;
        from = to;
    }
    return points;
}

namespace {

// `size` holds the outline, around its origin.
Ref<Image> addDots(Group& group, const Poly& outline, Vec2 size, const BaseBrush& brush) {
    const double dab = brush.dabSize();
    StampBatch dots = brush.newStamps(random());
    for (const Vec2 point : pointsAlong(outline, 2 * dab))
        dots.stamps.push_back(Stamp::make(point, dab / 2, 0, 0, brush.dabColour()));

    const Ref<CanvasTexture> texture = new CanvasTexture(size.x + 2 * dab, size.y + 2 * dab);
    texture->draw(std::move(dots));
    texture->invalidate();
    return createIn<Image>(group, texture, texture->width(), texture->height());
}

}  // namespace

Ref<Image> addDottedContour(Group& group, const std::string& imagePath, const BaseBrush& brush) {
    const Poly outline = outlineOf(imagePath, &group);
    const PictureSize size = *recordedSize(imagePath);
    return addDots(group, outline, Vec2(size.width, size.height), brush);
}

Ref<Image> createDottedContourByPSD(Group& group, const std::string& pathFile, const BaseBrush& brush) {
    const Poly outline = Poly::createByPSD(pathFile, &group);
    // The box must be centred on the origin, so each axis takes its farthest corner twice: x from
    // -30 to 50 gives a width of 100.
    Vec2 reach;
    for (const auto [x, y] : outline.polygon().vertices())
        reach = {std::max(reach.x, std::abs(x)), std::max(reach.y, std::abs(y))};
    return addDots(group, outline, reach * 2, brush);
}

}  // namespace ruxi::spare
