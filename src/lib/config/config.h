#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/files/json.h"
#include "engine/time/clock.h"
#include "lib/config/build.h"

namespace ruxi {

using RequestHeaders = std::map<std::string, std::string>;

// The identity sent with every request to the maker's server.
RequestHeaders requestHeaders();

struct NetworkConfig {
    std::string baseURL;    // of the maker's server, ends in "/"; empty: there is none, and nothing is sent
    std::string installId;  // names this installation; set as soon as it is known
    // Services wrap it to add headers of their own.
    std::function<RequestHeaders()> genHeaders = requestHeaders;

    // The address of one of the server's services, empty without a server.
    std::string endpoint(const std::string& name) const;
};

// The car game.
struct GameConfig {
    std::string roadAssetsDir = "assets/levels/godot/";
    Json data = Json::object();  // the saved file "game_data"
    double sceneScale = 1.1;
    double carScale = 0.3;
    int current_level = 1;
};

struct ServiceConfig {
    bool aboutAdDisabled = true;
    bool adDisabled = false;
    bool rateDisabled = false;
};

// What the program is set to; read and written by all while it runs.
struct Config {
    Config() : Config(ageEdition) {}
    explicit Config(const AgeEdition& edition);

    bool debug = false;     // debug lines, on-screen log, memory overlay
    bool testMode = false;  // developers' entries
    bool music_state = true;
    int level_select_page = 1;
    std::string errorMsg;                          // the last operation on saved data, for error reports
    LocalTime enableTime{2025, 3, 3, 14, 25, 18};  // no rate prompt and no promotions before
    bool noGame = false;                           // the play button opens free drawing, no courses
    bool canConnect = true;                        // an invitation from another device may be taken now
    std::string tvConnected;                       // id of the device that mirrors the drawing, or empty
    ServiceConfig serviceCommon;
    GameConfig game;
    std::string age;
    std::string course_dir;
    std::string age_suffix;  // of the lists of colours and courses
    bool has_painting_mask = false;
    double max_brush_scale = 0.8;
    NetworkConfig network;
};

}  // namespace ruxi
