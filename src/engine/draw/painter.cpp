#include "engine/draw/painter.h"

#include <array>
#include <vector>

#include "engine/base/error.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/effect_table.h"
#include "engine/draw/mask.h"
#include "engine/draw/texture_part.h"

namespace ruxi {

namespace {

// A convex region of the target, its corners in clockwise order on the screen.
struct ClipArea {
    std::vector<Vec2> corners;
    Bounds bounds;
    bool isUpright = false;

    static ClipArea of(const Transform& frame, const Bounds& box) {
        ClipArea region;
        for (const Vec2 corner : {Vec2{box.xMin, box.yMin}, Vec2{box.xMax, box.yMin},
                                  Vec2{box.xMax, box.yMax}, Vec2{box.xMin, box.yMax}})
            region.corners.push_back(frame.apply(corner));
        if (frame.determinant() < 0) std::swap(region.corners[1], region.corners[3]);
        region.isUpright = (frame.b == 0 && frame.c == 0) || (frame.a == 0 && frame.d == 0);
        region.measure();
        return region;
    }

    void measure() {
        double area = 0;
        for (std::size_t i = 2; i < corners.size(); ++i)
            area += cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        if (area < 1e-9) corners.clear();  // a line or a point has no inner side to cut by
        if (corners.empty()) return;
        bounds = {corners[0].x, corners[0].y, corners[0].x, corners[0].y};
        for (const Vec2 corner : corners) bounds = bounds.united(corner);
    }

    bool isEmpty() const { return corners.size() < 3; }

    bool holds(Vec2 point) const {
        if (!bounds.contains(point)) return false;
        if (isUpright) return true;
        for (std::size_t i = 0; i < corners.size(); ++i)
            if (inner(i, point) < 0) return false;
        return true;
    }

    // How far a point lies on the inner side of an edge, times its length.
    double inner(std::size_t edge, Vec2 point) const {
        const Vec2 from = corners[edge], to = corners[edge + 1 == corners.size() ? 0 : edge + 1];
        return cross(to - from, point - from);
    }
};

Vec2 placeOf(Vec2 point) {
    return point;
}
Vec2 placeOf(const Vertex& vertex) {
    return {vertex.x, vertex.y};
}

Vec2 between(Vec2 a, Vec2 b, double share) {
    return a + (b - a) * share;
}

Vertex between(const Vertex& a, const Vertex& b, double share) {
    const auto mix = [share](double from, double to) { return from + (to - from) * share; };
    Vertex middle = a;
    middle.x = static_cast<float>(mix(a.x, b.x));
    middle.y = static_cast<float>(mix(a.y, b.y));
    middle.u = static_cast<float>(mix(a.u, b.u));
    middle.v = static_cast<float>(mix(a.v, b.v));
    if (a.colour == b.colour) return middle;
    middle.colour = 0;
    for (int shift = 0; shift < 64; shift += 16) {
        const double channel = mix(a.colour >> shift & 65535, b.colour >> shift & 65535);
        middle.colour |= static_cast<std::uint64_t>(channel + 0.5) << shift;
    }
    return middle;
}

// Keeps what of a convex figure lies in a region.
template <class Corner>
void cut(std::vector<Corner>& figure, const ClipArea& region) {
    std::vector<Corner> rest;
    for (std::size_t edge = 0; edge < region.corners.size() && !figure.empty(); ++edge) {
        rest.clear();
        for (std::size_t i = 0; i < figure.size(); ++i) {
            const Corner& from = figure[i];
            const Corner& to = figure[i + 1 == figure.size() ? 0 : i + 1];
            const double start = region.inner(edge, placeOf(from)), end = region.inner(edge, placeOf(to));
            if (start >= 0) rest.push_back(from);
            if ((start >= 0) != (end >= 0)) rest.push_back(between(from, to, start / (start - end)));
        }
        figure.swap(rest);
    }
    if (figure.size() < 3) figure.clear();
}

ClipArea intersection(ClipArea region, const ClipArea& other) {
    const bool isUpright = region.isUpright && other.isUpright;
    cut(region.corners, other);
    region.isUpright = isUpright;
    region.measure();
    return region;
}

// How long the steps of u and of v from 0 to 1 are in pixels, squared, by the
// first triangle that is not degenerate.
Vec2 shownSize(const Transform& frame, std::span<const PaintPoint> points,
               std::span<const std::uint32_t> indices) {
    const auto place = [&](std::uint32_t index) {
        return frame.apply(Vec2{points[index].x, points[index].y});
    };
    const auto at = [&](std::uint32_t index) { return Vec2{points[index].u, points[index].v}; };
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        const Vec2 first = at(indices[i + 1]) - at(indices[i]), second = at(indices[i + 2]) - at(indices[i]);
        const double area = cross(first, second);
        if (std::abs(area) < 1e-12) continue;
        const Vec2 start = place(indices[i]), one = place(indices[i + 1]) - start,
                   two = place(indices[i + 2]) - start;
        const Vec2 across = (one * second.y - two * first.y) * (1 / area);
        const Vec2 down = (two * first.x - one * second.x) * (1 / area);
        return {dot(across, across), dot(down, down)};
    }
    return {1e18, 1e18};
}

// From the object's (u, v) to the picture's.
Transform placingOf(const Fill& fill) {
    if (fill.x == 0 && fill.y == 0 && fill.scaleX == 1 && fill.scaleY == 1 && fill.rotation == 0) return {};
    const Transform copy =
        Transform::place(0.5 + fill.x, 0.5 + fill.y, fill.rotation, fill.scaleX == 0 ? 1 : fill.scaleX,
                         fill.scaleY == 0 ? 1 : fill.scaleY);
    return Transform{1, 0, 0, 1, 0.5, 0.5} * copy.inverse();
}

bool isSolid(std::uint64_t colour) {
    return colour >> 48 == 65535;
}

double square(double value) {
    return value * value;
}

constexpr TextureArea wholeArea;

}  // namespace

struct Painter::State {
    struct Level {
        Transform frame;
        double alpha = 1;
    };
    struct OpenMask {
        Mask mask;
        Transform frame;
        std::size_t firstBatch = 0;
    };

    DrawList& list;
    std::vector<Level> levels;
    std::vector<ClipArea> clips;
    std::vector<OpenMask> masks;
    std::vector<Vertex> figure;  // being cut

    // The picture of the fill as it lies in the present batch.
    Transform placing;
    std::array<std::uint16_t, 4> inner{};

    void addFigure(std::uint32_t first, int count);
    void addTriangles(std::uint32_t first, int count, std::span<const std::uint32_t> corners);
    bool isInside(std::uint32_t first, int count) const;
    bool isOutside(std::uint32_t first, int count) const;
    void clip(ClipArea region);
    Batch* batchFor(const Fill& fill, Vec2 shown);
    Batch* batchForPart(const Fill& fill, Vec2 shown);
};

Painter::Painter(DrawList& list, const Transform& base) : state_(new State{list}) {
    state_->levels.push_back({base, 1});
}

Painter::~Painter() = default;

void Painter::push(const Transform& frame, double alpha) {
    const State::Level& level = state_->levels.back();
    state_->levels.push_back({level.frame * frame, level.alpha * std::clamp(alpha, 0.0, 1.0)});
}

void Painter::pop() {
    state_->levels.pop_back();
}

void Painter::State::clip(ClipArea region) {
    clips.push_back(clips.empty() ? std::move(region) : intersection(std::move(region), clips.back()));
}

void Painter::pushClip(const Bounds& box) {
    state_->clip(ClipArea::of(frame(), box));
}

void Painter::pushFirstClip() {
    const std::vector<ClipArea>& clips = state_->clips;
    if (clips.empty()) throw ProgramError("there is no clip yet");
    state_->clips.push_back(ClipArea(state_->masks.empty() ? clips.front() : clips.back()));
}

void Painter::popClip() {
    state_->clips.pop_back();
}

void Painter::pushMask(const Mask& mask) {
    const Transform place = frame() * Transform::place(mask.x, mask.y, 0, mask.xScale, mask.yScale);
    const Bounds box{-mask.width / 2, -mask.height / 2, mask.width / 2, mask.height / 2};
    // Room for the pixels that the edge only touches.
    Bounds layer = place.apply(box);
    layer = {std::floor(layer.xMin), std::floor(layer.yMin), std::ceil(layer.xMax), std::ceil(layer.yMax)};
    state_->clip(ClipArea::of({}, layer));
    state_->masks.push_back({mask, place, state_->list.batches.size()});
    Batch& batch = state_->list.batches.emplace_back();
    batch.step = Batch::Step::openLayer;
    batch.layer = state_->clips.back().isEmpty() ? Bounds{} : state_->clips.back().bounds;
}

void Painter::popMask() {
    const State::OpenMask open = std::move(state_->masks.back());
    state_->masks.pop_back();
    state_->clips.pop_back();
    std::vector<Batch>& batches = state_->list.batches;
    if (batches.size() == open.firstBatch + 1) {  // nothing showed
        batches.pop_back();
        return;
    }
    Batch& batch = batches.emplace_back();
    batch.step = Batch::Step::closeLayer;
    batch.look.texture = open.mask.texture;
    batch.version = open.mask.texture ? open.mask.texture->version() : 0;
    batch.firstIndex = static_cast<std::uint32_t>(state_->list.indices.size());
    const std::uint32_t first = static_cast<std::uint32_t>(state_->list.vertices.size());
    const double w = open.mask.width / 2, h = open.mask.height / 2;
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) {
        const Vec2 place = open.frame.apply(Vec2{(corner.x * 2 - 1) * w, (corner.y * 2 - 1) * h});
        state_->list.vertices.push_back({static_cast<float>(place.x), static_cast<float>(place.y),
                                         static_cast<float>(corner.x), static_cast<float>(corner.y),
                                         ~std::uint64_t{0}});
    }
    const Vec2 right = Vec2{open.frame.a, open.frame.b} * open.mask.width;
    const Vec2 down = Vec2{open.frame.c, open.frame.d} * open.mask.height;
    batch.shownWidth = static_cast<float>(dot(right, right));
    batch.shownHeight = static_cast<float>(dot(down, down));
    state_->addFigure(first, 4);
    batch.indexCount = static_cast<std::uint32_t>(state_->list.indices.size()) - batch.firstIndex;
}

double Painter::pixel() const {
    const double size = std::sqrt(std::abs(frame().determinant()));
    return size > 0 ? 1 / size : 0;
}

const Transform& Painter::frame() const {
    return state_->levels.back().frame;
}
double Painter::alpha() const {
    return state_->levels.back().alpha;
}

bool Painter::State::isInside(std::uint32_t first, int count) const {
    for (int i = 0; i < count; ++i)
        if (!clips.back().holds(placeOf(list.vertices[first + i]))) return false;
    return true;
}

bool Painter::State::isOutside(std::uint32_t first, int count) const {
    const ClipArea& region = clips.back();
    if (region.isEmpty()) return true;
    const Vec2 start = placeOf(list.vertices[first]);
    Bounds bounds{start.x, start.y, start.x, start.y};
    for (int i = 1; i < count; ++i) bounds = bounds.united(placeOf(list.vertices[first + i]));
    return !bounds.meets(region.bounds);
}

// Adds the convex figure of the last vertices, as far as it shows.
void Painter::State::addFigure(std::uint32_t first, int count) {
    if (!clips.empty() && !isInside(first, count)) {
        figure.assign(list.vertices.begin() + first, list.vertices.end());
        const bool isGone = isOutside(first, count);
        list.vertices.resize(first);
        if (isGone) return;
        cut(figure, clips.back());
        list.vertices.insert(list.vertices.end(), figure.begin(), figure.end());
        count = static_cast<int>(figure.size());
    }
    for (int i = 2; i < count; ++i) {
        const std::uint32_t corner = first + i;
        list.indices.insert(list.indices.end(), {first, corner - 1, corner});
    }
}

// Adds triangles over the last vertices, as far as they show.
void Painter::State::addTriangles(std::uint32_t first, int count, std::span<const std::uint32_t> corners) {
    for (const std::uint32_t corner : corners)
        if (corner >= static_cast<std::uint32_t>(count))
            throw ProgramError("a triangle names a point that is not there");
    if (clips.empty() || isInside(first, count)) {
        for (const std::uint32_t corner : corners) list.indices.push_back(first + corner);
        return;
    }
    if (isOutside(first, count)) return list.vertices.resize(first);
    const std::vector<Vertex> points(list.vertices.begin() + first, list.vertices.end());
    list.vertices.resize(first);
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
        const std::uint32_t start = static_cast<std::uint32_t>(list.vertices.size());
        for (int corner = 0; corner < 3; ++corner) list.vertices.push_back(points[corners[i + corner]]);
        addFigure(start, 3);
    }
}

// `shown`: the size in pixels, squared, at which the object's whole (u, v) range shows.
Batch* Painter::State::batchFor(const Fill& fill, Vec2 shown) {
    placing = placingOf(fill);
    const bool isPlain = !fill.effect && !fill.second;
    if (isPlain && fill.picture && !(fill.picture.area == wholeArea)) return batchForPart(fill, shown);
    Batch* last = list.batches.empty() ? nullptr : &list.batches.back();
    const bool joins = isPlain && last && last->step == Batch::Step::paint && !last->look.effect &&
                       !last->look.isPart && last->look.texture == fill.picture.texture &&
                       last->look.blendMode == fill.blendMode;
    if (!joins) {
        Look look;
        look.texture = fill.picture.texture;
        look.blendMode = fill.blendMode;
        if (!isPlain) {
            look.second = fill.second.texture;
            look.effect = fill.effect.definition() ? fill.effect.definition() : &framedPicture();
            look.values = fill.effect.values();
            look.placing = placing;
            look.area = fill.picture.area;
            look.secondArea = fill.second.area;
        }
        last = &list.batchFor(look);
    }
    if (!isPlain) placing = {};
    if (const int repeats = fill.effect ? fill.effect.definition()->repeats : -1; repeats >= 0) {
        shown.x /= std::max(1.0, square(fill.effect.values()[repeats]));
        shown.y /= std::max(1.0, square(fill.effect.values()[repeats + 1]));
    }
    last->shownWidth = std::min(last->shownWidth, static_cast<float>(shown.x));
    last->shownHeight = std::min(last->shownHeight, static_cast<float>(shown.y));
    return last;
}

Batch* Painter::State::batchForPart(const Fill& fill, Vec2 shown) {
    Look look;
    look.texture = fill.picture.texture;
    look.blendMode = fill.blendMode;
    const TextureArea& area = fill.picture.area;
    const double width = std::max(1, look.texture->pixelWidth()),
                 height = std::max(1, look.texture->pixelHeight());
    const double partWidth = width * area.width, partHeight = height * area.height;
    if (isShownSmall(shown.x, partWidth) || isShownSmall(shown.y, partHeight)) {
        // Smoothing a small picture reads far around each point: it gets a
        // picture of its own.
        if (Ref<Texture> part = textureOfPart(look.texture, area)) {
            look.texture = part;
            Batch& batch = list.batchFor(look);
            batch.shownWidth = std::min(batch.shownWidth, static_cast<float>(shown.x));
            batch.shownHeight = std::min(batch.shownHeight, static_cast<float>(shown.y));
            return &batch;
        }
    }
    look.isPart = true;
    placing = Transform{area.width, 0, 0, area.height, area.x, area.y} * placing;
    const auto share = [](double value) {
        return static_cast<std::uint16_t>(std::clamp(value, 0.0, 1.0) * 65535 + 0.5);
    };
    const double halfX = std::min(0.5 / width, area.width / 2),
                 halfY = std::min(0.5 / height, area.height / 2);
    inner = {share(area.x + halfX), share(area.y + halfY), share(area.x + area.width - halfX),
             share(area.y + area.height - halfY)};
    return &list.batchFor(look);
}

void Painter::box(const Fill& fill, const Colour& tint, const Bounds& box) {
    State& state = *state_;
    const State::Level& level = state.levels.back();
    const std::uint64_t colour = packedColour(fill.colour.r * tint.r, fill.colour.g * tint.g,
                                              fill.colour.b * tint.b, fill.colour.a * tint.a * level.alpha);
    if (colour == 0) return;

    const Transform& frame = level.frame;
    const double w = box.width(), h = box.height();
    const Vec2 right{frame.a * w, frame.b * w}, down{frame.c * h, frame.d * h};
    const Vec2 corner = frame.apply(Vec2{box.xMin, box.yMin});
    DrawList& list = state.list;
    const std::uint32_t first = static_cast<std::uint32_t>(list.vertices.size());
    if (!state.clips.empty()) {
        const Bounds all = Bounds{corner.x, corner.y, corner.x, corner.y}
                               .united(corner + right)
                               .united(corner + down)
                               .united(corner + right + down);
        if (state.clips.back().isEmpty() || !all.meets(state.clips.back().bounds)) return;
    }
    Batch* batch = state.batchFor(fill, {dot(right, right), dot(down, down)});

    batch->isFaint |= !isSolid(colour);
    list.vertices.resize(first + 4);
    Vertex* vertex = &list.vertices[first];
    const Transform& placing = state.placing;
    const auto put = [&](Vec2 place, Vec2 at) {
        *vertex++ = {static_cast<float>(place.x),
                     static_cast<float>(place.y),
                     static_cast<float>(at.x),
                     static_cast<float>(at.y),
                     colour,
                     state.inner};
    };
    const Vec2 start{placing.x0, placing.y0}, across{placing.a, placing.b}, along{placing.c, placing.d};
    put(corner, start);
    put(corner + right, start + across);
    put(corner + right + down, start + across + along);
    put(corner + down, start + along);
    state.addFigure(first, 4);
    batch->indexCount = static_cast<std::uint32_t>(list.indices.size()) - batch->firstIndex;
}

void Painter::triangles(const Fill& fill, const Colour& tint, std::span<const PaintPoint> points,
                        std::span<const std::uint32_t> indices) {
    State& state = *state_;
    const State::Level& level = state.levels.back();
    const double alpha = fill.colour.a * tint.a * level.alpha;
    const Colour colour{fill.colour.r * tint.r, fill.colour.g * tint.g, fill.colour.b * tint.b, alpha};
    if (alpha <= 0 || points.empty() || indices.size() < 3) return;
    if (!state.clips.empty() && state.clips.back().isEmpty()) return;
    Batch* batch = state.batchFor(fill, shownSize(level.frame, points, indices));

    DrawList& list = state.list;
    const std::uint32_t first = static_cast<std::uint32_t>(list.vertices.size());
    const std::uint64_t full = packedColour(colour.r, colour.g, colour.b, alpha);
    batch->isFaint |= !isSolid(full);
    list.vertices.resize(first + points.size());
    Vertex* vertex = &list.vertices[first];
    for (const PaintPoint& point : points) {
        const Vec2 place = level.frame.apply(Vec2{point.x, point.y});
        const Vec2 at = state.placing.apply(Vec2{point.u, point.v});
        std::uint64_t own = full;
        if (point.coverage < 1) {
            own = packedColour(colour.r, colour.g, colour.b, alpha, point.coverage);
            batch->isFaint = true;
        }
        *vertex++ = {static_cast<float>(place.x),
                     static_cast<float>(place.y),
                     static_cast<float>(at.x),
                     static_cast<float>(at.y),
                     own,
                     state.inner};
    }
    state.addTriangles(first, static_cast<int>(points.size()), indices);
    batch->indexCount = static_cast<std::uint32_t>(list.indices.size()) - batch->firstIndex;
}

}  // namespace ruxi
