/*
 * Builds the application's state in dependent steps: settings first, then the resources and the
 * saved data that their keys open, then the choice of reach and the platform, and last the
 * listeners. Unreadable settings or resources, or a refused key, end it with false before the
 * saved data is opened.
 */
#include "lib/start/set_up.h"

#include <filesystem>

#include "engine/app/facts.h"
#include "engine/app/options.h"
#include "engine/base/start_failure.h"
#include "engine/device/events.h"
#include "engine/device/viewport.h"
#include "engine/draw/texture.h"
#include "engine/files/archive.h"
#include "engine/files/file.h"
#include "engine/files/preferences.h"
#include "lib/config/app.h"
#include "lib/link/reach_choice.h"
#include "lib/media/sound_list.h"
#include "lib/storage/data_manager.h"
#include "lib/storage/key_check.h"
#include "lib/system/logger.h"

namespace ruxi {

namespace {

// A build is packed when it ships this archive in place of loose files.
bool openResources(const Settings& settings) {
    const char* const archive = "data.bin";
    // The folder is served first because the archive itself is looked up there; only when it
    // exists does serving switch to its contents.
    serveResourcesFromFolder();
    if (!fileExists(archive, Folder::resource)) return true;
    const std::string& key = settings.archiveKey;
    serveResourcesFromArchive(archive, {.key = key.empty() ? std::nullopt : std::optional(key)});
    // Read with a wrong key, or without one, nothing makes sense.
    const std::optional<std::string> sizes = readFile("assets/image_info.json", Folder::resource);
    if (sizes && decodeJson(*sizes)) return true;
    return refuseStart("cannot read the packed resources " +
                       fullPath(archive, Folder::resource).value_or(archive) +
                       ": is archiveKey of the settings the one they were packed with?");
}

}  // namespace

bool setUpApp(const Options& options) {
    app() = App();
    const bool isAskedFor = !options.settings.empty();
    const std::string path = isAskedFor ? options.settings : userSettingsPath();
    std::error_code error;
    // A path from the command line goes to readSettings whether or not a file is there. The usual
    // path may be absent, but a dangling link or a failed look-up does not count as absent.
    if (isAskedFor ||
        std::filesystem::symlink_status(path, error).type() != std::filesystem::file_type::not_found) {
        // Going on without its keys would make all saved files look damaged.
        const std::optional<Settings> settings = readSettings(path);
        if (!settings) return false;
        app().settings = *settings;
    }
    const Settings& settings = app().settings;
    Config& config = app().config;
    config.debug = settings.debug;
    config.testMode = settings.testMode;
    config.network.baseURL = settings.server;
    Log.debugMode = config.debug;

    // Both checks come before Data.open, which may write a new key file.
    if (!openResources(settings) || !checkSavedDataKey(settings.savedDataKey)) return false;
    Data.open(settings.savedDataKey);
    config.game.data = Data.loadJson("game_data").value_or(Json::object());
    SoundLoader.init();

    chooseReach(options);
    // reachChoice() is asked after chooseReach has had the options; a false is stored as an empty
    // text.
    setPreference("isHarmonyOS", reachChoice().reach != Reach::off ? "true" : "");
    setPreference("isMonitorMode", options.monitor ? "true" : "");
    app().pf = Platform::of({.architecture = deviceArchitecture(),
                             .isSimulator = options.simulator,
                             .pixelWidth = viewport().pixelWidth,
                             .pixelHeight = viewport().pixelHeight});

    setDamagedPictureListener([](const std::string& picture) {
        // This replaces the note of the last data operation in errorMsg.
        app().config.errorMsg = "Error: [BinaryArchiveModule] Texture load failed: " + picture;
    });
    systemEvents().add([](SystemEvent event) {
        const std::function<void()> onResume = app().onResumeCustom;  // a copy: it may replace itself
        if (event == SystemEvent::applicationResume && onResume) onResume();
    });
    return true;
}

}  // namespace ruxi
