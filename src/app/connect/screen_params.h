#pragma once

#include <optional>
#include <string>

#include "app/connect/mode.h"
#include "app/courses/character.h"
#include "engine/base/geometry.h"

namespace ruxi {

// What the screen of a game for two is opened with. All of it has been checked.
struct RemoteDrawParams {
    int pageNo = 1;
    std::string originalDeviceId;  // the partner; empty: the game runs alone
    bool isRemote = false;         // this device was invited
    Vec2 partnerScreen;            // the partner's usable width and height
    std::optional<Character> courseInfo;
    int configIndex = 0;     // cooperation only: this device's part set, 1 or 2
    bool isStudent = false;  // teacher and student only
};

// What a TV is to mirror. Places are content coordinates of the sender.
struct MonitorParams {
    connect::Mode sceneName = connect::Mode::drawTogether;
    Vec2 screenWH{1536, 2048};  // of the sender's drawing area
    Vec2 centre{768, 1024};     // of its screen: the origin of a game's strokes
    // Drawing together only: the middle of the drawing area, and the scale of the canvases.
    Vec2 canvasPos{768, 1024};
    double canvasScale = 1;

    // Filled in on the TV.
    std::string bytesData, originalDeviceId;
};

}  // namespace ruxi
