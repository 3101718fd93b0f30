#include "lib/start/start.h"

#include <memory>
#include <utility>
#include <vector>

#include "engine/app/engine.h"
#include "engine/app/options.h"
#include "engine/base/start_failure.h"
#include "engine/device/events.h"
#include "engine/dialogs/house_look.h"
#include "engine/display/image.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/folder_exchange.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/graphics/pictures.h"
#include "lib/scenes/my_scene.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/debug_overlay.h"
#include "lib/start/logo.h"
#include "lib/start/set_up.h"
#include "lib/start/start_gate.h"
#include "lib/storage/deferred_deletions.h"
#include "lib/storage/storage_status.h"
#include "lib/system/layers.h"
#include "lib/system/screen.h"

namespace ruxi {

std::string reportedScene() {
    const std::string& name = scenes().currentName();
    return name.empty() ? "main" : name;
}

namespace {

// Keeps the errors of the start until reports may be sent, which is after the agreement.
class ErrorReports {
  public:
    static std::shared_ptr<ErrorReports> collect() {
        const auto reports = std::make_shared<ErrorReports>();
        setErrorListener([reports](const ErrorEvent& error) { reports->add(error); });
        return reports;
    }

    void sendTo(Callback<const ErrorReport&> send) {
        send_ = std::move(send);
        for (const ErrorReport& report : std::exchange(early_, {})) guarded([&] { (*send_)(report); });
    }

  private:
    void add(const ErrorEvent& error) {
        const ErrorReport report{
            .content = error.message + error.stack,
            .detail = "SceneName: " + reportedScene() + "\nGlobal errorMsg:" + app().config.errorMsg + "\n"};
        send_ ? (*send_)(report) : early_.push_back(report);
    }

    std::optional<Callback<const ErrorReport&>> send_;
    std::vector<ErrorReport> early_;
};

struct Start {
    std::string asked, home;
    StartServices services;
    std::shared_ptr<ErrorReports> errors;
};

// No picture can be made without the table of their sizes.
bool checkResources() {
    const char* const table = "assets/image_info.json";
    return readFile(table, Folder::resource) ||
           refuseStart("the resources are incomplete: cannot read " +
                       fullPath(table, Folder::resource).value_or(table));
}

void openFirstScreen(const Start& start) {
    if (start.services.onContinue()) return;
    if (!start.asked.empty()) {
        scenes().gotoScene(start.asked);
        return;
    }
    if (app().pf.isMonitorMode && !app().pf.isSimulator) {
        // Another device will open a screen here, over the title.
        const Screen area = screen();
        const Ref<Image> title = createIn<Image>(globalContainer(), titlePicture(), area.CX, area.CY);
        zoomObject(*title, {area.RW / 2, area.RH / 2});
        globalContainer().sendToBack(title);
        return destroyLogo();
    }
    gotoScene({start.home}, transition::forward());
    if (app().pf.isSimulator || app().pf.isAndroidCard) start.services.openCaptureTool();
}

void finishStart(const std::shared_ptr<const Start>& start) {
    start->services.askAgreement([start] {
        start->services.openInstallId();
        restoreFolders("data");  // of drawings, that a crash left half-way
        deleteDeferred();
        // At the end too: what a parent then copies back from a backup stays.
        systemEvents().add([](SystemEvent event) {
            if (event != SystemEvent::applicationExit) return;
            finishFileWork();
            deleteDeferred();
        });
        start->errors->sendTo(start->services.reportError);
        repeatFill(defaultBackground(), "assets/images/bg_texture.jpg");
        openFirstScreen(*start);
    });
}

void endProgram() {
    engine().exit();
}

void listenForCloseButton() {
    closeListeners().add([] {
        const Ref<MyScene> scene = scenes().current().as<MyScene>();
        if (!scene || !scene->holdsUnsavedWork()) return false;
        scene->askToLeave(endProgram);
        return true;
    });
}

// On the home screen "back", or Escape, asks whether to end the program. Phones and
// tablets would end it by themselves, so there the key is taken on every screen.
void listenForBackKey(const std::string& home) {
    keyListeners().add([home](const KeyEvent& event) {
        if (event.keyName != "back" || event.isDown) return false;
        if (scenes().currentName() != home) return app().pf.isAndroid || app().pf.isOhos;
        showLeaveQuestion(endProgram);
        return true;
    });
}

}  // namespace

bool startProgram(const Options& options, const std::string& firstScreen, StartServices services) {
    setBackground(house::paper);  // beside a screen in a wide window lies the same paper as below it
    const auto errors = ErrorReports::collect();
    if (!setUpApp(options) || !checkResources()) return false;
    engine().setWindowIcon("Icon-256.png");
    enterLibScenes();
    if (!options.scene.empty() && !scenes().isKnown(options.scene))
        return refuseStart("there is no screen named " + options.scene);
    listenForBackKey(firstScreen);
    listenForCloseButton();
    const auto start = std::make_shared<const Start>(options.scene, firstScreen, std::move(services), errors);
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
