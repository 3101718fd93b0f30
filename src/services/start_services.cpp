/*
 * Gives the start its hooks into the agreement, the install id, error reports and the capture
 * tool; each runs only when called, and errors go out as reports named "error".
 */
#include "services/start_services.h"

#include "services/capture_screen.h"
#include "services/popups/agreement.h"
#include "services/reports/error_reports.h"
#include "services/reports/install_id.h"

namespace ruxi::services {

StartServices startServices() {
    return {.askAgreement = askAgreement,
            .openInstallId = [] { InstallId::create(); },
            .reportError =
                [](const ErrorReport& error) { report("error", error.content, {.detail = error.detail}); },
            .openCaptureTool = [] { CaptureScreen::create("assets/audios/camera.mp3"); }};
}

}  // namespace ruxi::services
