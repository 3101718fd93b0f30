#include "lib/start/start.h"

#include <memory>

#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/device/events.h"
#include "engine/dialogs/alert.h"
#include "engine/dialogs/house_look.h"
#include "engine/files/folder_exchange.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/graphics/pictures.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/debug_overlay.h"
#include "lib/start/logo.h"
#include "lib/start/set_up.h"
#include "lib/start/start_gate.h"
#include "lib/storage/deferred_deletions.h"
#include "lib/storage/storage_status.h"
#include "lib/system/layers.h"
#include "lib/system/logger.h"

namespace ruxi {

namespace {

struct Start {
    std::string asked, home;
    StartServices services;
};

void reportErrors(const Callback<const ErrorReport&>& report) {
    setErrorListener([report](const ErrorEvent& error) {
        const std::string& scene = scenes().currentName();
        report({.content = error.message + error.stack,
                .detail = "SceneName: " + (scene.empty() ? "main" : scene) +
                          "\nGlobal errorMsg:" + app().config.errorMsg + "\n"});
    });
}

void openFirstScreen(const Start& start) {
    if (!start.asked.empty()) {
        scenes().gotoScene(start.asked);
        return;
    }
    if (start.services.onContinue()) return;
    // Another device will open a screen here.
    if (app().pf.isMonitorMode) return destroyLogo();
    gotoScene({start.home}, transition::forward());
    if (app().pf.isSimulator || app().pf.isAndroidCard) start.services.openCaptureTool();
}

void finishStart(const std::shared_ptr<const Start>& start) {
    start->services.askAgreement([start] {
        start->services.openInstallId();
        restoreFolders("data");  // of drawings, that a crash left half-way
        deleteDeferred();
        reportErrors(start->services.reportError);
        repeatFill(defaultBackground(), "assets/images/bg_texture.jpg");
        setBackground(house::paper);  // the same paper beside a screen in a wide window
        openFirstScreen(*start);
    });
}

// Phones and tablets have a key for "back", which would close the program.
void listenForBackKey(const std::string& home) {
    keyListeners().add([home](const KeyEvent& event) {
        const bool hasBackKey = app().pf.isAndroid || app().pf.isOhos;
        if (!hasBackKey || event.keyName != "back" || event.isDown) return false;
        if (scenes().currentName() == home)
            showAlert({.message = alertText("content"),
                       .buttons = {alertText("no"), alertText("yes")},
                       .onAnswer = [](std::optional<int> button) {
                           if (button == 1) engine().exit();
                       }});
        return true;
    });
}

}  // namespace

bool startProgram(const Options& options, const std::string& firstScreen, StartServices services) {
    if (!setUpApp(options)) return false;
    enterLibScenes();
    if (!options.scene.empty() && !scenes().isKnown(options.scene)) {
        Log.error("there is no screen named " + options.scene);
        return false;
    }
    listenForBackKey(firstScreen);
    const auto start = std::make_shared<const Start>(options.scene, firstScreen, std::move(services));
    const auto show = [start] {
        globalContainer();
        if (app().config.debug) showMemoryUsageOnScreenTop();
        if (start->asked.empty())
            showLogo([start] { finishStart(start); });
        else
            finishStart(start);
    };
    openStartGate(app().pf.isMobile && !app().pf.isSimulator, [show] { checkStorage(show); });
    return true;
}

}  // namespace ruxi
