#pragma once

#include <string>

#include "engine/files/json.h"

// Allowances for edits, uploads and downloads, as the settings say. They are counted in the game data of
// the configuration, which is saved as "game_data". No screen enforces them.

namespace ruxi::services {

// Sets one value and saves all.
bool updateGameData(const std::string& key, const Json& value);
Json getGameDataValue(const std::string& key, const Json& otherwise);

// Renews "downloadTimes" and "uploadTimes" when a period is over, else keeps them within the limits.
void updateUploadAndDownloadLimit();

bool checkEditLimit();  // whether an edit is left
void decreaseEditLimitData();

}  // namespace ruxi::services
