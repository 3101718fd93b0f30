/*
 * Exports the pictures of a chosen role, by hand or led by a build server. In the led run each
 * step starts the next from its callback: the server names a role, the export runs, success is
 * reported, and the app exits or asks to be closed. An error at any step is logged and ends the
 * chain there. One request and one run are held at a time, and the controls that start work refuse
 * while either is active.
 */
#include "devtools/generators/gen_record_images.h"

#include <algorithm>
#include <set>

#include "engine/app/engine.h"
#include "lib/assets/course_info.h"
#include "lib/config/app.h"
#include "lib/system/url.h"

namespace ruxi::devtools {

namespace {

const std::vector<CourseInfo>& roles() {
    return courseInfo("");
}

bool isKnownRole(const std::string& name) {
    return std::ranges::find(roles(), name, &CourseInfo::name) != roles().end();
}

// The server expects the closing "&".
std::string withQuery(const std::string& address) {
    // An address that already has a query is continued with "&" instead of a second "?".
    return address + (address.find('?') == address.npos ? "?" : "&") +
           "dir=" + urlEncode(fullPath("").value_or("")) +
           "&platform=" + urlEncode(Device().platformName.substr(0, 3)) + "&";
}

}  // namespace

void GenRecordImages::init(const std::any& params) {
    for (const CourseInfo& role : roles())
        addControl(role.name, [this, name = role.name] {
            if (!refusesWhileBusy()) generate(name);
        });
    addControl("server", [this] {
        if (!refusesWhileBusy()) genStart();
    });
    for (const ExportMode mode : {ExportMode::recordImages, ExportMode::thumbnails, ExportMode::sizes}) {
        const std::string name = "mode " + std::to_string(static_cast<int>(mode));
        addControl(name, [this, mode, name] {
            settings_.mode = mode;
            log(name);
        });
    }
    // The set gives each type one control, in sorted order, however many roles have it.
    std::set<std::string> types;
    // The test looks for the type as a substring, so a type that is part of a longer entry is left
    // out too.
    for (const CourseInfo& role : roles())
        for (const std::string& type : Combination(roleFolder(role.name)).types())
            if (neverMixed.find(type) == neverMixed.npos) types.insert(type);
    for (const std::string& type : types)
        addControl("pin " + type, [this, type] {
            // Pins add up as a list with a comma after each type, and no control here takes one
            // out again.
            settings_.excludeKeys += type + ",";
            log("mode 3 does not mix", settings_.excludeKeys);
        });
    showLine("Mode 1: pictures of parts. Mode 2: thumbnails. Mode 3: sizes. Then choose a role.");
    // Settings passed in start the led run without a touch. This comes last, when the controls are
    // there.
    if (const auto* given = std::any_cast<ExportSettings>(&params)) {
        settings_ = *given;
        genStart();
    }
}

void GenRecordImages::onRemove() {
    // The answer's callback uses this object, so a request must not outlive it.
    if (request_) request_->cancel();
    TestBase::onRemove();
}

bool GenRecordImages::refusesWhileBusy() {
    const bool isBusy = request_ || (run_ && !run_->isFinished());
    if (isBusy) log("A run is under way");
    return isBusy;
}

void GenRecordImages::generate(const std::string& role, std::function<void()> onSuccess) {
    // The pictures of the previous run go before the new run fills the layer.
    layer().removeChildren();
    run_ = RoleExport::start(layer(), role, settings_);
    run_->finished.add([this, onSuccess = std::move(onSuccess)](const ExportReport& report) {
        for (const std::string& failure : report.failed) log("Failed: " + failure);
        log(std::to_string(report.written.size()) + " written");
        // With even one failure the follow-up is not called, so the server is never told that the
        // run went well.
        if (!report.failed.empty()) return;
        log("Gen completed!!!");
        if (onSuccess) onSuccess();
    });
}

void GenRecordImages::genStart() {
    get("copy_res_to_document_dir", [this](const std::string& role) {
        // The whole body must equal a role's name; anything else stops before an export starts.
        if (!isKnownRole(role)) return log("The server named no known role");
        log("response", role);
        // Only this path passes a follow-up. A role chosen by hand leaves the app open when it is
        // done.
        generate(role, [this] { genOk(); });
    });
}

void GenRecordImages::genOk() {
    get("gen_ok", [this](const std::string&) { genExit(); });
}

// A simulator is closed by the server.
void GenRecordImages::genExit() {
    if (app().pf.isSimulator)
        get("exit", [](const std::string&) {});
    else
        engine().exit();
}

void GenRecordImages::get(const std::string& endpoint, std::function<void(const std::string&)> onSuccess) {
    request_ = sendHttp({.url = withQuery(app().settings.buildServer + endpoint)},
                        [this, onSuccess = std::move(onSuccess)](const HttpAnswer& answer) {
                            // This must come before the callback, which may send the next request:
                            // a later reset would drop that new one instead.
                            request_.reset();
                            // No answer at all is told apart from an answer with a bad status, and
                            // neither reaches the callback.
                            if (answer.failed()) return log("Network error: ", answer.error);
                            if (!answer.isSuccess()) return log("Network fail: ", answer.status);
                            onSuccess(answer.body);
                        });
}

}  // namespace ruxi::devtools
