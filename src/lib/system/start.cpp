/*
 * Chains the steps of the start: set up, check the asked name, pass the gate, check the storage,
 * show the first screen. setUpApp() comes first because later steps read app(). As the last steps
 * are callbacks, true means that the chain was begun, not that a screen is shown.
 */
#include "lib/system/start.h"

#include "engine/app/options.h"
#include "engine/scene/scenes.h"
#include "lib/config/app.h"
#include "lib/system/debug_overlay.h"
#include "lib/system/layers.h"
#include "lib/system/logger.h"
#include "lib/system/logo.h"
#include "lib/system/start_gate.h"
#include "lib/system/storage_status.h"

namespace ruxi {

bool startProgram(const Options& options, const std::string& firstScreen) {
    if (!setUpApp(options)) return false;
    const std::string& asked = options.scene;
    if (!asked.empty() && !scenes().isKnown(asked)) {
        Log.error("there is no screen named " + asked);
        return false;
    }
    // Holds copies of both names, since it may run after this function has returned.
    const auto showFirst = [asked, firstScreen] {
        // Called only to have the layers made before the first screen.
        globalContainer();
        if (app().config.debug) showMemoryUsageOnScreenTop();
        if (!asked.empty()) {
            scenes().gotoScene(asked);
            return;
        }
        showLogo(
            [firstScreen] { scenes().gotoScene(firstScreen, {.effect = SceneEffect::fade, .time = 300}); });
    };
    openStartGate(app().pf.isMobile && !app().pf.isSimulator, [showFirst] { checkStorage(showFirst); });
    return true;
}

}  // namespace ruxi
