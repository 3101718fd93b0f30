/*
 * Builds the gallery's uploads, downloads and replays from the inherited steps. An upload gathers
 * the files and headers and leaves the rest to sendZip(). A download goes from the description
 * over the files to keep(). A replay saves no document: it fetches two files one after the other,
 * checks each, and leaves them in the temporary folder.
 */
#include "app/ui/scene_webview/network_manager.h"

#include "engine/files/file.h"
#include "lib/config/hints.h"
#include "lib/storage/storage_status.h"
#include "services/json_fields.h"
#include "strokes/records/draw_data_pack.h"

namespace ruxi::webview {

using services::OnlineItem;

void NetworkManager::upload(const SavedDrawing& drawing, Callback<> onDone, Callback<> onError) {
    std::vector<std::string> files;
    // A drawing need not have all of these, and those it lacks are left out of the zip.
    for (const char* name :
         {"thumb.png", "data.json", streamFile, "1.png", "2.png", "check.sign", "course.json"})
        if (fileExists(drawing.dataDir + name)) files.push_back(drawing.dataDir + name);
    const Json description = services::decodeObject(readFile(drawing.dataDir + "data.json").value_or(""));
    HttpHeaders headers{{"x-ruxi-edit_times", encodeJson(numberOf(description, "editTimes"))}};
    // Set for drawings that began as a download: requestJson() stores "dw_abc" for the item "abc",
    // and a later upload sends that on.
    if (const std::string origin = textOf(description, "fromTpl"); !origin.empty())
        headers["x-ruxi-from_tpl"] = origin;
    sendZip(drawing, std::move(files), std::move(headers), listen([onDone] { onDone(); }, {onError}));
}

void NetworkManager::requestJson(const std::string& thumbUrl, const OnlineItem& item, Callback<> onDone,
                                 Callback<> onError) {
    // Takes the description by value because it adds a field, so what is saved is encoded anew and
    // is not the served text.
    const auto save = [=, this](Json description, const std::vector<std::string>& paths) {
        description["fromTpl"] = "dw_" + item.id;
        SavedDrawing entry = SavedDrawing::makeNew(textOf(memberOf(description, "info"), "type"));
        // Marked as uploaded, the copy stays out of the tab of the child's own drawings. The id
        // puts it among the downloads and lets write() recognise it next time.
        entry.uploaded = true;
        entry.id = item.id;
        Download download{
            .document = {.entry = entry, .files = {{"data.json", encodeJson(description)}}},
            .onDone = onDone,
            .onError = onError,
            .tellNotSaved = [](std::function<void()> then) { showHint(saveHint, std::move(then)); }};
        for (const std::string& path : paths) download.sources.push_back({path, Folder::temporary});
        keep(std::move(download));
    };
    const auto fetch = [=, this](const Json& description, const std::string&) {
        // Without its "info" it would be listed, and never open.
        if (!memberOf(description, "info").is_object()) return reject(onError);
        fetchFiles(
            thumbUrl, item,
            {{"thumb.png"},
             {streamFile},
             {"1.png", true},
             {"2.png", true},
             {"course.json", true},
             {"check.sign"}},
            [save, description](const std::vector<std::string>& paths) { save(description, paths); },
            onError);
    };
    fetchDescription(item, fetch, onError);
}

void NetworkManager::requestReplay(const std::string& thumbUrl, const OnlineItem& item,
                                   Callback<const std::string&> onDone, Callback<> onError) {
    const auto fetch = [=, this](const std::string& name, Callback<> then) {
        const std::string path = item.pathOf(name);
        const auto check = [=] {
            const std::string bytes = readFile(path, Folder::temporary).value_or("");
            // Soundness comes first, since the second check reads the contents. A refused file is
            // deleted so that it does not stay for the next replay.
            if (isSoundFile(name, bytes) && isModestFile(name, bytes)) return then();
            deleteFile(path, Folder::temporary);
            onError();
        };
        requestThumb(thumbUrl, path, check, {.onErrorTip = [onError] { onError(); }});
    };
    // The strokes are asked for only after the description has passed both checks.
    fetch("data.json", [=] { fetch(streamFile, [=] { onDone(item.pathOf("data.json")); }); });
}

}  // namespace ruxi::webview
