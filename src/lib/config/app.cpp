#include "lib/config/app.h"

#include <filesystem>

#include "engine/app/events.h"
#include "engine/app/facts.h"
#include "engine/app/options.h"
#include "engine/app/viewport.h"
#include "engine/files/preferences.h"
#include "lib/system/logger.h"

namespace ruxi {

App& app() {
    static App program;
    return program;
}

bool setUpApp(const Options& options) {
    app() = App();
    const bool isAskedFor = !options.settings.empty();
    const std::string path = isAskedFor ? options.settings : userSettingsPath();
    std::error_code error;
    if (isAskedFor || std::filesystem::exists(path, error)) {
        const std::optional<Settings> settings = readSettings(path);
        if (!settings && isAskedFor) return false;
        app().settings = settings.value_or(Settings());
    }
    const Settings& settings = app().settings;
    Config& config = app().config;
    config.debug = settings.debug;
    config.testMode = settings.testMode;
    config.network.baseURL = settings.server;
    Log.debugMode = config.debug;

    setPreference("isMonitorMode", options.monitor ? "true" : "");
    app().pf = Platform::of({.architecture = deviceArchitecture(),
                             .isSimulator = options.simulator,
                             .pixelWidth = viewport().pixelWidth,
                             .pixelHeight = viewport().pixelHeight});

    systemEvents().add([](SystemEvent event) {
        const std::function<void()> onResume = app().onResumeCustom;  // a copy: it may replace itself
        if (event == SystemEvent::applicationResume && onResume) onResume();
    });
    return true;
}

}  // namespace ruxi
