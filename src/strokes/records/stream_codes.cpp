#include "strokes/records/stream_codes.h"

#include <algorithm>
#include <string_view>
#include <utility>

namespace ruxi {

namespace {

// Stored drawings hold these numbers: none is ever given to another brush.
constexpr std::pair<std::string_view, std::uint8_t> brushCodes[] = {
    {"brushEraser", 0},  {"brush_test01", 1}, {"brush_test02", 2},
    {"brush_test04", 4}, {"brush_test05", 5}, {"brush_test06", 6},
};

std::uint8_t codeOf(std::string_view name) {
    for (const auto& [known, code] : brushCodes)
        if (known == name) return code;
    return 2;
}

std::string_view nameOf(std::uint8_t code) {
    for (const auto& [name, known] : brushCodes)
        if (known == code) return name;
    return "brush_test04";
}

std::uint8_t toByte(double value, double least = 0) {
    return static_cast<std::uint8_t>(std::clamp(value, least, 255.0));
}

}  // namespace

bool hasStreamCode(std::string_view brush) {
    return std::ranges::count(brushCodes, brush, &std::pair<std::string_view, std::uint8_t>::first) > 0;
}

void putBrush(std::string& bytes, const BrushLook& brush, int layer) {
    put8(bytes, static_cast<std::uint8_t>(layer));
    put8(bytes, codeOf(brush.name));
    for (const double channel : {brush.color.r, brush.color.g, brush.color.b, brush.color.a})
        put8(bytes, toByte(channel * 255));
    put8(bytes, toByte(roundHalfUp(brush.size), 1));
}

std::optional<PackedBrush> takeBrush(ByteReader& bytes) {
    const auto fields = bytes.take(7);
    if (!fields) return std::nullopt;
    const auto field = [&](int index) { return static_cast<std::uint8_t>((*fields)[index]); };
    PackedBrush brush{heldLayer(field(0)), {std::string(nameOf(field(1))), static_cast<double>(field(6))}};
    brush.look.color = {field(2) / 255.0, field(3) / 255.0, field(4) / 255.0, field(5) / 255.0};
    if (brush.look.name == "brush_test01") {
        brush.look.name = "brush_test04";
        brush.look.size *= 6;
    }
    return brush;
}

void putPoint(std::string& bytes, Vec2 place) {
    // Further left a point would begin like another record.
    constexpr double left = -24576;
    const auto held = [](double value, double least) {
        return static_cast<std::uint16_t>(static_cast<int>(std::clamp(roundHalfUp(value), least, 32767.0)));
    };
    put16(bytes, held(place.x, left));
    put16(bytes, held(place.y, -32768));
}

std::optional<Vec2> takePoint(ByteReader& bytes) {
    const auto both = bytes.take32();
    if (!both) return std::nullopt;
    return Vec2{static_cast<double>(static_cast<std::int16_t>(*both >> 16)),
                static_cast<double>(static_cast<std::int16_t>(*both & 0xffff))};
}

}  // namespace ruxi
