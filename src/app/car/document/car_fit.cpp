#include "app/car/document/car_fit.h"

#include <algorithm>
#include <cmath>

#include "lib/math/geometry.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

constexpr double widestGap = 150;  // within a car, between its painted cells

Bounds boxAround(Vec2 centre, Vec2 size) {
    return {centre.x - size.x / 2, centre.y - size.y / 2, centre.x + size.x / 2, centre.y + size.y / 2};
}

// Around all pixels that are not clear, from the picture's middle.
std::optional<Bounds> paintIn(const Pixels& pixels) {
    std::optional<Bounds> box;
    for (int row = 0; row < pixels.height; ++row) {
        const unsigned char* alphas = &pixels.rgba[static_cast<std::size_t>(row) * pixels.width * 4 + 3];
        int left = 0, right = pixels.width;
        while (left < right && alphas[4 * left] == 0) ++left;
        while (left < right && alphas[4 * (right - 1)] == 0) --right;
        if (left == right) continue;
        const Bounds line = boxAround({(left + right - pixels.width) / 2.0, row + 0.5 - pixels.height / 2.0},
                                      Vec2(right - left, 1));
        box = box.value_or(line).united(line);
    }
    return box;
}

std::optional<Bounds> paintIn(const ShapeInfo& shape) {
    std::optional<Bounds> box;
    for (const GridCell& cell : shape.grids) {
        const Bounds square = boxAround(cell.centre, {shape.info.width, shape.info.height});
        box = box.value_or(square).united(square);
    }
    return box;
}

Span axlesOf(const CarDocument& car) {
    const auto place = [](const WheelRecord& wheel) { return wheel.transform.position.x; };
    const auto [first, last] = std::ranges::minmax(car.wheels, {}, place);
    return {place(first), place(last)};
}

// Of all that is painted, from left to right: each thing with a gap beside it.
std::vector<Bounds> thingsIn(ShapeInfo shape) {
    std::ranges::sort(shape.grids, {}, [](const GridCell& cell) { return cell.centre.x; });
    std::vector<Bounds> things;
    for (const GridCell& cell : shape.grids) {
        const Bounds square = boxAround(cell.centre, {shape.info.width, shape.info.height});
        if (things.empty() || square.xMin > things.back().xMax + widestGap) things.push_back(square);
        things.back() = things.back().united(square);
    }
    return things;
}

// The paint that is the car: what lies over its wheels, or else the widest thing. The rest is scenery, such
// as a sun. Where something far wider lies beside what is over the wheels, either may be the car, and all
// counts.
std::optional<Bounds> paintedCar(const CarDocument& car) {
    const std::vector<Bounds> things = thingsIn(car.shapeInfo);
    if (things.empty() || car.wheels.empty()) return std::nullopt;
    const double shift = car.canvasTransform.position.x;
    const Span axles = axlesOf(car);
    std::optional<Bounds> overWheels;
    for (const Bounds& thing : things)
        if (thing.xMin + shift <= axles.high + widestGap && thing.xMax + shift >= axles.low - widestGap)
            overWheels = thing.united(overWheels.value_or(thing));
    const Bounds widest = std::ranges::max(things, {}, &Bounds::width);
    if (!overWheels) return widest;
    return overWheels->width() * 2 >= widest.width() ? overWheels : paintIn(car.shapeInfo);
}

// With the wheels and stickers of the car. Without paint and parts it is the whole canvas.
Bounds withParts(const CarDocument& car, std::optional<Bounds> paint) {
    const auto add = [&](const Placement& part, Vec2 size) {
        const Bounds box = boxAround(part.position - car.canvasTransform.position, size);
        paint = paint.value_or(box).united(box);
    };
    for (const WheelRecord& wheel : car.wheels) add(wheel.transform, wheel.size);
    for (const auto* stickers : {&car.attachments, &car.unknownAttachments})
        for (const AttachmentRecord& sticker : *stickers) {
            const Vec2 scale = sticker.transform.scale;
            add(sticker.transform, {std::abs(sticker.size.x * scale.x), std::abs(sticker.size.y * scale.y)});
        }
    return paint.value_or(boxAround({}, car.canvasSize));
}

// The part of the saved canvas that paint, wheels and stickers take up, down to its bottom line.
Bounds usedBounds(const OpenedCar& car) {
    const CarDocument& saved = car.document;
    const Bounds canvas = boxAround({}, saved.canvasSize);
    const Ref<Image> picture(new Image(Picture(car.body), canvas.width(), canvas.height()));
    const std::optional<Pixels> pixels = captureObject(*picture);
    if (!pixels) return canvas;

    const Bounds used = withParts(saved, paintIn(*pixels).value_or(boxAround({0, canvas.yMax}, {})));
    return {std::max(used.xMin, canvas.xMin), std::max(used.yMin, canvas.yMin),
            std::min(used.xMax, canvas.xMax), canvas.yMax};
}

}  // namespace

Bounds paintedBounds(const CarDocument& car) {
    return withParts(car, paintIn(car.shapeInfo));
}

void putOnWheels(CarDocument& car) {
    const std::optional<Bounds> paint = paintedCar(car);
    if (!paint) return;
    const Span axles = axlesOf(car);
    const double shift = car.canvasTransform.position.x, left = paint->xMin + shift,
                 right = paint->xMax + shift, middle = axles.centre();
    const double reach = (screen().W + car.shapeInfo.info.width) / 2;
    const bool isOverWheels = left <= axles.low && right >= axles.high;
    if (isOverWheels || (left >= middle - reach && right <= middle + reach)) return;

    const double way = std::round(middle - (left + right) / 2);
    car.canvasTransform.position.x += way;
    for (auto* stickers : {&car.attachments, &car.unknownAttachments})
        for (AttachmentRecord& sticker : *stickers) sticker.transform.position.x += way;
}

Span leaveSceneryBehind(CarDocument& car) {
    Span rest{-car.canvasSize.x / 2, car.canvasSize.x / 2};
    const std::optional<Bounds> paint = paintedCar(car);
    if (!paint) return rest;
    const double shift = car.canvasTransform.position.x;
    const Span axles = axlesOf(car);
    const double left = std::min(paint->xMin, axles.low - shift),
                 right = std::max(paint->xMax, axles.high - shift);
    // The picture ends in the middle of the gap, since a broad brush reaches beyond its cells.
    for (const Bounds& thing : thingsIn(car.shapeInfo)) {
        if (thing.xMax < left) rest.low = std::max(rest.low, (thing.xMax + left) / 2);
        if (thing.xMin > right) rest.high = std::min(rest.high, (right + thing.xMin) / 2);
    }
    std::erase_if(car.shapeInfo.grids, [&rest](const GridCell& cell) {
        return cell.centre.x < rest.low || cell.centre.x > rest.high;
    });
    return rest;
}

double middleOf(const CarDocument& car) {
    if (car.wheels.empty()) return 0;
    const Span axles = axlesOf(car);
    return std::abs(axles.centre()) > axles.length() / 4 ? axles.centre() : 0;
}

Fit fitPicture(const OpenedCar& car, Vec2 area) {
    const Vec2 saved = car.document.canvasSize;
    const double aside = car.document.canvasTransform.position.x;
    const bool isWhole = aside == 0 && saved.x <= area.x && saved.y <= area.y;
    const Bounds used = isWhole ? boxAround({}, saved) : usedBounds(car);
    const double scale =
        std::min(area.x / std::max(used.width(), area.x), area.y / std::max(used.height(), area.y));

    // The margins are whole pixels: a shift by half a one would blur the picture with every reopening.
    const Vec2 spare = area - saved * scale;
    const Vec2 centred{std::floor(spare.x / 2) - spare.x / 2 + std::round(aside * scale), spare.y / 2};
    const Bounds shown =
        boxAround(Fit{scale, centred}(used.centre()), Vec2{used.width(), used.height()} * scale);
    return {scale, centred + Vec2{std::round(clampBoxInToBox(shown, boxAround({}, area)).x), 0}};
}

}  // namespace ruxi::car
