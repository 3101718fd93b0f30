/*
 * Starts the program and turns its outcome into an exit status. main() reads the options, answers
 * a call for help, and lets runProgram() set up the engine, the scenes and the services and run
 * them. A start failure noted on the way is shown in a message box once runProgram() is over and
 * its engine gone. The status is 2 for unreadable options, a refused start or an unreadable play
 * file, and 1 after a ProgramError.
 */
#include <cstdio>
#include <fstream>
#include <iostream>

#include "app/connect/connect_service.h"
#include "app/scenes.h"
#include "app/tools/color_picker.h"
#include "devtools/scenes.h"
#include "engine/app/engine.h"
#include "engine/app/message_box.h"
#include "engine/app/window.h"
#include "engine/base/error.h"
#include "engine/base/start_failure.h"
#include "engine/files/folders.h"
#include "lib/start/start.h"
#include "services/start_services.h"

namespace {

int runProgram(const ruxi::Options& options) {
    // Locals are destroyed in reverse order, so the engine, made first, outlasts the connect
    // service.
    ruxi::Engine engine(options);
    ruxi::enterScenes();
    ruxi::devtools::enterDeveloperScenes();
    ruxi::connect::Service connect(options);
    ruxi::StartServices services = ruxi::services::startServices();
    services.onContinue = [&] { return connect.onContinue(); };
    if (!ruxi::checkCrayons() || !ruxi::startProgram(options, "home", std::move(services))) return 2;
    if (!options.headless) return engine.run();
    // Without a window the input comes from a file, or from standard input when none is named or
    // the name is "-".
    if (options.play.empty() || options.play == "-") return engine.play(std::cin);
    std::ifstream lines(options.play);
    if (lines) return engine.play(lines);
    ruxi::logLine("cannot read " + options.play);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    const std::optional<ruxi::Options> options = ruxi::readOptions({arguments + 1, arguments + count});
    if (!options) return 2;
    if (options->help) {
        std::puts(ruxi::optionsHelp);
        return 0;
    }
    // Kept for the message box: an X server may reset, and drop a new client, when its last one leaves.
    std::optional<ruxi::DisplayConnection> display;
    if (!options->headless) display.emplace();
    int status = 1;
    try {
        status = runProgram(*options);
    } catch (const ruxi::ProgramError& error) {
        // When the other copy has been called, this one ends as a success and shows no box.
        if (ruxi::otherCopy() == ruxi::OtherCopy::called) return 0;
        // A reason noted earlier is kept; the error's own text only fills the gap.
        if (ruxi::startFailure().empty()) ruxi::refuseStart(error.what());
    }
    // Someone who starts it from a menu sees no error stream.
    if (options->headless || ruxi::startFailure().empty()) return status;
    if (ruxi::otherCopy() == ruxi::OtherCopy::silent)
        ruxi::showMessageBox("Ruxi Pintamo is open already");
    else
        ruxi::showMessageBox("Ruxi Pintamo cannot start", ruxi::startFailure());
    return status;
}
