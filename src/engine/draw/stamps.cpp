/*
 * Turns brush dabs into textured quads. Stamp::make() packs one dab into small integers, and
 * paintStamps() unpacks each into four vertices and six indices at the end of a DrawList. What
 * depends on the sheet alone is worked out once per call by dabsOf(), while lookOf() settles
 * texture, blend mode and effect. The list hands out batches by look, so a call without an effect
 * stays in one batch, and one with an effect asks again whenever the sheet area changes.
 */
#include "engine/draw/stamps.h"

#include <cmath>

#include "engine/draw/draw_list.h"

namespace ruxi {

namespace {

// What all dabs of one frame of the sheet share.
struct Dab {
    TextureArea area;
    std::array<std::uint16_t, 4> inner{};
};

std::vector<Dab> dabsOf(const StampBatch& batch) {
    // Without a sheet there is one default entry, so that index 0 exists for paintStamps().
    if (!batch.sheet) return {Dab{}};
    // Half a texel as a share of the texture; max() keeps a width of 0 from dividing by zero. In a
    // texture 64 pixels wide it is 0.0078125, so an area from 0.5 to 0.75 gets the inner range
    // 0.5078125 to 0.7421875.
    const double halfX = 0.5 / std::max(1, batch.sheet->texture()->pixelWidth());
    const double halfY = 0.5 / std::max(1, batch.sheet->texture()->pixelHeight());
    const auto share = [](double value) {
        return static_cast<std::uint16_t>(std::clamp(value, 0.0, 1.0) * 65535 + 0.5);
    };
    std::vector<Dab> dabs;
    for (int i = 0; i < batch.sheet->count(); ++i) {
        const TextureArea area = batch.sheet->picture(i).area;
        // In an area narrower than one texel the inner edges meet in the middle instead of
        // crossing.
        const double x = std::min(halfX, area.width / 2), y = std::min(halfY, area.height / 2);
        dabs.push_back({area,
                        {share(area.x + x), share(area.y + y), share(area.x + area.width - x),
                         share(area.y + area.height - y)}});
    }
    return dabs;
}

Look lookOf(const StampBatch& batch) {
    Look look;
    if (batch.sheet) look.texture = batch.sheet->texture();
    look.blendMode = batch.blendMode;
    if (batch.effect) {
        look.effect = batch.effect->definition();
        look.values = batch.effect->values();
    }
    look.isPart = look.texture && !look.effect;
    return look;
}

}  // namespace

Stamp Stamp::make(Vec2 centre, double halfSize, double degrees, int frame, const Colour& colour) {
    // The cast that follows cuts off the fraction, so adding 0.5 first makes it round. A half size
    // of 2.5 is kept as 40 sixteenths, and anything from about 4096 on is held at 65535.
    const auto whole = [](double value, double most) { return std::clamp(value + 0.5, 0.0, most); };
    Stamp stamp;
    stamp.x = static_cast<float>(centre.x);
    stamp.y = static_cast<float>(centre.y);
    stamp.halfSize = static_cast<std::uint16_t>(whole(halfSize * 16, 65535));
    const double turned = degrees * (65536.0 / 360);
    // Going through a signed integer lets angles wrap: -90 degrees become -16384 and then 49152,
    // which is 270 degrees. The half takes the sign of the value because the cast cuts towards
    // zero.
    stamp.angle = static_cast<std::uint16_t>(static_cast<std::int64_t>(turned + (turned < 0 ? -0.5 : 0.5)));
    stamp.frame = static_cast<std::uint16_t>(frame);
    stamp.alpha = static_cast<std::uint16_t>(whole(colour.a * 65535, 65535));
    stamp.tint = static_cast<std::uint32_t>(whole(colour.r * 255, 255)) |
                 static_cast<std::uint32_t>(whole(colour.g * 255, 255)) << 8 |
                 static_cast<std::uint32_t>(whole(colour.b * 255, 255)) << 16;
    return stamp;
}

void paintStamps(DrawList& list, const StampBatch& stamps, const Transform& frame) {
    const std::vector<Dab> dabs = dabsOf(stamps);
    Look look = lookOf(stamps);
    Batch* batch = nullptr;
    const std::size_t firstVertex = list.vertices.size(), firstIndex = list.indices.size();
    // Room for all dabs is made at once, and the raw pointers below are valid only while neither
    // vector grows again during the loop.
    list.vertices.resize(firstVertex + stamps.stamps.size() * 4);
    list.indices.resize(firstIndex + stamps.stamps.size() * 6);
    Vertex* vertex = list.vertices.data() + firstVertex;
    std::uint32_t* index = list.indices.data() + firstIndex;
    std::uint32_t corner = static_cast<std::uint32_t>(firstVertex);
    for (const Stamp& stamp : stamps.stamps) {
        // A frame number beyond the sheet falls back to the first frame.
        const Dab& dab = dabs[stamp.frame < dabs.size() ? stamp.frame : 0];
        // An effect reads one picture for all dabs of a drawing call.
        if (!batch || (look.effect && !(look.area == dab.area))) {
            look.area = dab.area;
            batch = &list.batchFor(look);
            batch->isFaint = true;
            // Only a batch without indices gets a start. One that has some is just lengthened,
            // which needs its indices to end where the new ones begin.
            if (batch->indexCount == 0)
                batch->firstIndex = static_cast<std::uint32_t>(index - list.indices.data());
        }
        const float half = static_cast<float>(stamp.halfSize) / 16;
        const float angle = static_cast<float>(stamp.angle) * static_cast<float>(2 * pi / 65536);
        const float across = std::cos(angle) * half, along = std::sin(angle) * half;
        const float a = static_cast<float>(frame.a), x = static_cast<float>(frame.x0) + stamp.x * a;
        const float d = static_cast<float>(frame.d), y = static_cast<float>(frame.y0) + stamp.y * d;
        const std::uint64_t alpha = stamp.alpha;
        // Premultiplies an 8-bit tint by the 16-bit alpha and rounds: 128 at full alpha gives
        // 32896. The 64-bit type is needed for the shifts by 32 and 48 below.
        const auto channel = [&](int shift) { return ((stamp.tint >> shift & 255) * alpha + 127) / 255; };
        const std::uint64_t colour = channel(0) | channel(8) << 16 | channel(16) << 32 | alpha << 48;
        const TextureArea area = look.effect ? TextureArea{} : dab.area;
        const float left = static_cast<float>(area.x), right = static_cast<float>(area.x + area.width);
        const float top = static_cast<float>(area.y), bottom = static_cast<float>(area.y + area.height);
        // (ax, ay) leads from the centre to the right edge and (bx, by) to the bottom edge. After
        // a quarter turn at scale 1 the left top corner lies at x + half, y - half.
        const float ax = across * a, ay = along * d, bx = -along * a, by = across * d;
        vertex[0] = {x - ax - bx, y - ay - by, left, top, colour, dab.inner};
        vertex[1] = {x - ax + bx, y - ay + by, left, bottom, colour, dab.inner};
        vertex[2] = {x + ax - bx, y + ay - by, right, top, colour, dab.inner};
        vertex[3] = {x + ax + bx, y + ay + by, right, bottom, colour, dab.inner};
        // Two triangles that share the diagonal between corners 1 and 2.
        const std::uint32_t corners[] = {corner, corner + 1, corner + 2, corner + 2, corner + 1, corner + 3};
        std::copy(corners, corners + 6, index);
        vertex += 4;
        index += 6;
        corner += 4;
        batch->indexCount += 6;
    }
}

}  // namespace ruxi
