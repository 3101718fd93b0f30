/*
 * Sends and fetches drawings whose extra files travel in a zip within the zip. An upload packs the
 * inner zip first and the main one after it. A download fetches the description, the thumbnail and
 * the inner zip, unpacks that, and gives its files to keep() together with the thumbnail.
 */
#include "app/ui/scene_webview/older_transfers.h"

#include "engine/files/file.h"
#include "engine/files/zip.h"
#include "lib/storage/storage_status.h"

namespace ruxi::webview {

namespace {

// Marks free mode in a drawing's name. On upload the prefix becomes a header, and on download the
// "isFreeMode" field becomes the prefix again.
const std::string freePrefix = "free_";

}  // namespace

void OlderTransfers::upload(const SavedDrawing& drawing, std::vector<std::string> extraFiles,
                            Callback<> onDone, Callback<> onError) {
    // requestJson() insists on a "custom.zip", so a drawing without extras gets an empty file to
    // pack.
    if (extraFiles.empty()) {
        extraFiles = {drawing.dataDir + "There_is_no_custom_draw.txt"};
        writeFile(extraFiles.front(), "");
    }
    HttpHeaders headers;
    if (drawing.name().starts_with(freePrefix)) headers["x-ruxi-ext1"] = "isFreeMode";
    const std::string custom = drawing.dataDir + "custom.zip";
    // Runs before packing, against a leftover, and again once sendZip() has packed the main zip or
    // failed to.
    const auto dropCustom = [custom] { deleteFile(custom); };
    const services::OnOutcome listener = listen([onDone] { onDone(); }, {onError});
    // Without its "custom.zip" the main one fails, and that is told.
    dropCustom();
    packZip({.zip = custom, .files = std::move(extraFiles)}, unlessCancelled([=, this](const ZipAnswer&) {
                sendZip(drawing, {drawing.dataDir + "thumb.png", drawing.dataDir + "data.json", custom},
                        headers, listener, dropCustom);
            }));
}

void OlderTransfers::requestJson(const std::string& thumbUrl, const services::OnlineItem& item,
                                 Callback<> onDone, Callback<> onError) {
    const auto fetch = [=, this](const Json& description, const std::string& served) {
        // The mere presence of the field counts, whatever its value.
        SavedDrawing entry = SavedDrawing::makeNew("", description.contains("isFreeMode") ? freePrefix : "");
        entry.uploaded = true;
        entry.id = item.id;
        const Download download{
            .document = {.entry = entry, .files = {{"data.json", served}}},
            .sources = {{item.pathOf("thumb.png"), Folder::temporary}},
            .onDone = onDone,
            .onError = onError,
            .tellNotSaved = [](std::function<void()> then) { showSaveFailure(std::move(then)); }};
        // Both files are required, so their paths are known and the list of arrivals is not
        // needed.
        fetchFiles(
            thumbUrl, item, {{"thumb.png"}, {"custom.zip"}},
            [=, this] { unpack(item.pathOf("custom.zip"), download); }, onError);
    };
    fetchDescription(item, fetch, onError);
}

// Into the temporary folder, so that the next start clears it away whatever happens.
void OlderTransfers::unpack(const std::string& zipPath, Download download) {
    // The entry's name gives each download a folder of its own, so that files of two do not mix.
    const std::string into = "unpacked/" + download.document.entry.name();
    unpackZip({.zip = zipPath,
               .zipFolder = Folder::temporary,
               .into = into,
               .intoFolder = Folder::temporary,
               .mostBytes = services::mostFileBytes},
              unlessCancelled([=, this](const ZipAnswer& answer) {
                  if (answer.failed) {
                      // A zip that cannot be unpacked must not stay in the cache for the next try.
                      deleteFile(zipPath, Folder::temporary);
                      return reject(download.onError);
                  }
                  // The captured download is const in this lambda, so the sources are added to a
                  // copy.
                  Download whole = download;
                  for (const std::string& name : answer.names)
                      whole.sources.push_back({into + "/" + name, Folder::temporary});
                  keep(std::move(whole));
              }));
}

}  // namespace ruxi::webview
