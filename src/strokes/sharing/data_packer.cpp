/*
 * Joins two byte strings into one packet and splits them again. The first part is preceded by its
 * length and the second is whatever remains. A scene without a drawing travels bare, and a marker
 * byte tells the two forms apart.
 */
#include "strokes/sharing/data_packer.h"

#include "engine/base/error.h"
#include "engine/files/bytes.h"

namespace ruxi {

namespace {

constexpr std::uint8_t withDrawing = 0xff;  // JSON never begins so

}  // namespace

std::string packSceneData(const SceneData& data) {
    if (data.drawing.empty()) return data.scene;
    // The length has to fit into 16 bits. A bare scene carries no length and so has no such limit.
    if (data.scene.size() > 0xffff) throw ProgramError("the description of a screen is too long to be sent");
    std::string packet;
    put8(packet, withDrawing);
    put16(packet, static_cast<std::uint16_t>(data.scene.size()));
    // A scene of 300 bytes and a drawing of 50 make 1 + 2 + 300 + 50 = 353 bytes.
    return packet + data.scene + data.drawing;
}

std::optional<SceneData> unpackSceneData(std::string_view packet) {
    if (packet.empty()) return std::nullopt;
    ByteReader bytes(packet);
    // The packet is not empty here, so the first byte exists. In a bare scene it belongs to the
    // text, hence the whole packet is returned.
    if (*bytes.take8() != withDrawing) return SceneData{std::string(packet), {}};
    const auto length = bytes.take16();
    const auto scene = length ? bytes.take(*length) : std::nullopt;
    if (!scene) return std::nullopt;
    return SceneData{std::string(*scene), std::string(bytes.left())};
}

std::string packMonitorTouchData(std::string_view batch) {
    return std::string("M").append(batch);
}

std::optional<std::string> packMonitorBytesData(const MonitorBytes& drawings) {
    // A stream of one byte holds only its version.
    const auto kept = [](const std::string& stream) { return stream.size() > 1 ? stream : std::string(); };
    const std::string first = kept(drawings.first), second = kept(drawings.second);
    if (first.empty() && second.empty()) return std::nullopt;
    std::string packet;
    // Streams of 10 bytes and 1 byte give a length of 10 and a packet of 14 bytes, since the
    // second is dropped.
    put32(packet, static_cast<std::uint32_t>(first.size()));
    return packet + first + second;
}

std::optional<MonitorBytes> unpackMonitorBytesData(std::string_view packet) {
    ByteReader bytes(packet);
    const auto length = bytes.take32();
    const auto first = length ? bytes.take(*length) : std::nullopt;
    if (!first) return std::nullopt;
    return MonitorBytes{std::string(*first), std::string(bytes.left())};
}

}  // namespace ruxi
