#pragma once

#include <optional>
#include <string>
#include <string_view>

// The packets in which drawings travel to other devices.

namespace ruxi {

// What another device is to open, as JSON, and the drawing so far. Empty without a
// drawing. Throws when the text is too long to go with one: 65535 bytes at most.
struct SceneData {
    std::string scene, drawing;
    bool operator==(const SceneData&) const = default;
};
std::string packSceneData(const SceneData& data);
std::optional<SceneData> unpackSceneData(std::string_view packet);

// Marks a batch of touches that the big screen draws as the partner's.
std::string packMonitorTouchData(std::string_view batch);

// The drawings of both players. One that holds nothing is left out; nothing when
// both do.
struct MonitorBytes {
    std::string first, second;
    bool operator==(const MonitorBytes&) const = default;
};
std::optional<std::string> packMonitorBytesData(const MonitorBytes& drawings);
std::optional<MonitorBytes> unpackMonitorBytesData(std::string_view packet);

}  // namespace ruxi
