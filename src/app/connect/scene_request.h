#pragma once

#include "app/connect/screen_params.h"
#include "lib/scenes/scene_info.h"

namespace ruxi::connect {

// One device asks another to open a screen. It picks a mode and the values below, nothing else.
struct SceneRequest {
    Mode mode = Mode::drawTogether;
    std::string originalDeviceId;  // who asks
    bool isOnContinue = false;     // the copy was started for it
    RemoteDrawParams game;         // of the four games, as the invited device sees it
    MonitorParams monitor;
    // Of drawing together: the size of the sheet, which both devices show as a whole. An older copy does not
    // tell it.
    std::optional<Vec2> sheet;
    std::string bytesData;  // the drawing so far; travels beside the JSON

    SceneDescription screen() const;
};

// Whether its drawing can be sent, and painted within two minutes. Any other is refused whole: half of it
// would be a surprise, on whichever side.
bool isModest(const SceneRequest& request);

std::string encodeRequest(const SceneRequest& request);

struct ReadRequest {
    std::optional<Mode> mode;             // enough to say no
    std::optional<SceneRequest> request;  // nothing when anything is wrong with it
};
ReadRequest readRequest(std::string_view json, std::string bytesData);

// The events of an invitation, each after the mode's prefix.
namespace event {
inline constexpr const char* asking = "on_slave_continue";  // the other child is being asked
inline constexpr const char* yes = "answer_yes";            // with ",width,height"
inline constexpr const char* no = "answer_no";
inline constexpr const char* cancel = "master_cancel";
}  // namespace event

// The yes of this device, with the usable size that its screen will have.
std::string yesEvent(Vec2 size);
// The size of the partner's screen, which comes with its yes. Nothing when it is missing or out of range.
std::optional<Vec2> readYes(std::string_view event);

}  // namespace ruxi::connect
