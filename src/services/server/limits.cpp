#include "services/server/limits.h"

#include <algorithm>

#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "services/json_fields.h"

namespace ruxi::services {

namespace {

Json& gameData() {
    Json& data = app().config.game.data;
    if (!data.is_object()) data = Json::object();
    return data;
}

}  // namespace

bool updateGameData(const std::string& key, const Json& value) {
    gameData()[key] = value;
    return Data.save("game_data", gameData());
}

Json getGameDataValue(const std::string& key, const Json& otherwise) {
    return gameData().value(key, otherwise);
}

void updateUploadAndDownloadLimit() {
    const Settings& limits = app().settings;
    Json& data = gameData();
    const std::int64_t now = wallTimeMs() / 1000;
    if (now - numberOf(data, "prevTime") >= limits.updateLimitTime * 3600.0) {
        data["prevTime"] = now;
        data["downloadTimes"] = limits.downloadLimit;
        updateGameData("uploadTimes", limits.uploadLimit);
        return;
    }
    if (numberOf(data, "downloadTimes") > limits.downloadLimit) data["downloadTimes"] = limits.downloadLimit;
    if (numberOf(data, "uploadTimes") > limits.uploadLimit) data["uploadTimes"] = limits.uploadLimit;
}

bool checkEditLimit() {
    return numberOf(gameData(), "editLimit", app().settings.editLimit) > 0;
}

void decreaseEditLimitData() {
    updateGameData("editLimit",
                   std::max(0.0, numberOf(gameData(), "editLimit", app().settings.editLimit) - 1));
}

}  // namespace ruxi::services
