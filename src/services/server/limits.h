#pragma once

#include <string>

#include "engine/files/json.h"

// Allowances for edits, uploads and downloads. They are counted in the game data of the
// configuration, which is saved as "game_data". No screen enforces them.

namespace ruxi::services {

struct Limits {
    int editLimit = 10;
    int downloadLimit = 3;     // in one period
    int uploadLimit = 2;       // in one period
    int updateLimitTime = 24;  // the period, in hours
};

// Sets one value and saves all.
bool updateGameData(const std::string& key, const Json& value);
Json getGameDataValue(const std::string& key, const Json& otherwise);

// Renews "downloadTimes" and "uploadTimes" when a period is over, else keeps them within the limits.
void updateUploadAndDownloadLimit(const Limits& limits = {});

bool checkEditLimit(const Limits& limits = {});  // whether an edit is left
void decreaseEditLimitData(const Limits& limits = {});

}  // namespace ruxi::services
