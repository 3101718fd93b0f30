/*
 * Carries drawings between the documents folder and the server in steps that derived classes chain
 * together. For an upload, sendZip() packs the files into a temporary zip, sends it and deletes it
 * again. For a download, fetchDescription() and fetchFiles() come first, then keep() reads and
 * checks the files and passes the drawing to write(), which lists it. The callbacks of one
 * transfer outlive the call that made them, so they share their state through shared pointers.
 */
#include "app/ui/scene_webview/drawing_transfers.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/draw/outside_picture.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "engine/files/zip.h"
#include "services/json_fields.h"
#include "strokes/drawing/course_config.h"
#include "strokes/drawing/pieces.h"
#include "strokes/records/draw_data_pack.h"
#include "strokes/records/draw_data_reader.h"
#include "strokes/sharing/paint_budget.h"

namespace ruxi::webview {

using services::OnOutcome;
using services::Outcome;

namespace {

// Adds the files to the document, unless it has one of that name. Returns whether all are sound.
bool readSources(const std::vector<FileName>& sources, Document& document) {
    for (const FileName& source : sources) {
        // Without a slash rfind() gives npos, and npos + 1 is 0, so the whole name stays.
        // "unpacked/x/1.png" becomes "1.png".
        const std::string name = source.name.substr(source.name.rfind('/') + 1);
        std::optional<std::string> bytes = readFile(source.name, source.folder);
        if (!bytes || !isSoundFile(name, *bytes)) return false;
        // The first file of a name wins, so a "data.json" already in memory is not replaced by one
        // from the sources.
        if (std::ranges::count(document.files, name, &DocumentFile::name) == 0)
            document.files.push_back({name, std::move(*bytes)});
    }
    return true;
}

double areaOf(const std::string& picture, const Placement& placement) {
    const PictureSize size = recordedSize(picture).value_or(PictureSize{});
    // A mirrored piece has a negative scale and would lower the sum. 200 by 100 at scales -2 and 1
    // counts as 40000.
    return std::abs(size.width * placement.scale.x * size.height * placement.scale.y);
}

bool isModest(const DrawingInfo& info) {
    constexpr std::size_t mostPieces = 4 * course::mostStickers;
    constexpr double mostArea = 100e6;  // ten times that of the largest stickers, as many as there can be
    double area = 0;
    for (const AttachmentRecord& sticker : info.attachments)
        area += areaOf(sticker.filename, sticker.transform);
    for (const PhotoRecord& photo : info.photos)
        area += areaOf(photoPicture(photo.filename), photo.transform);
    // Strokes in another file would be unchecked ones.
    return info.drawFile == DrawingInfo().drawFile && area <= mostArea &&
           info.attachments.size() + info.photos.size() <= mostPieces;
}

}  // namespace

// Expects bytes that isSoundFile() has accepted. The layers of a "course.json" are all put to one
// budget, not one each, and a "course.json" whose "data" is not an array is refused.
bool isModestFile(const std::string& name, const std::string& bytes) {
    PaintBudget budget(PaintBudget::wholeDrawing());
    if (name == streamFile) return budget.allows(bytes);
    if (name != "data.json" && name != "course.json") return true;
    const Json document = services::decodeObject(bytes);
    const Json& info = memberOf(document, "info");
    if (name == "data.json") return isModest(readDrawingInfo(info));
    const Json& layers = memberOf(info, "data");
    return layers.is_array() && std::ranges::all_of(layers, [&budget](const Json& layer) {
               return budget.allows(readRecordList(layer));
           });
}

bool isSoundFile(const std::string& name, const std::string& bytes) {
    if (name.ends_with(".png")) return isSoundOutsidePicture(bytes);
    if (name.ends_with(".json")) return static_cast<bool>(decodeJson(bytes));
    return name != streamFile || !wholeStrokes(bytes).empty();
}

void DrawingTransfers::sendZip(const SavedDrawing& drawing, std::vector<std::string> files,
                               HttpHeaders headers, OnOutcome listener, Callback<> onZipped) {
    const FileName zip{drawing.name() + ".zip", Folder::temporary};
    // Holds copies and not `this`, so that the zip is deleted and the upload marked even when this
    // object is gone. The zip goes first, whatever the outcome.
    const auto end = [drawing, zip, listener](const Outcome& outcome) {
        deleteFile(zip.name, zip.folder);
        if (outcome.isOk()) SavedDrawings().markUploaded(drawing);
        listener(outcome);
    };
    // Sending needs this object, so unlike `end` it is bound to the cancelling.
    const auto send = unlessCancelled([this, zip, end, headers] {
        uploadBinaryFile(urlOf(services::Endpoint::upload), zip, end, headers);
    });
    // A zip of this name may be left from an earlier attempt.
    deleteFile(zip.name, zip.folder);
    packZip({.zip = zip.name, .zipFolder = zip.folder, .files = std::move(files)},
            [send, end, onZipped](const ZipAnswer& answer) {
                // Comes before the answer is looked at, so that a caller can drop its own
                // intermediate files after a failed packing too.
                onZipped();
                answer.failed ? end({Outcome::Kind::unusable, "cannot pack the drawing"}) : send();
            });
}

void DrawingTransfers::fetchDescription(const services::OnlineItem& item,
                                        Callback<const Json&, const std::string&> onDone,
                                        Callback<> onError) {
    const auto read = [this, onDone, onError](const Outcome& outcome) {
        const JsonResult description = decodeJson(outcome.answer.body);
        // An array or a bare number decodes as well, but has no fields to read.
        if (!description || !description.value->is_object()) return reject(onError);
        onDone(*description.value, outcome.answer.body);
    };
    peekJson(item, read, onError);
}

// Expects at least one file, as `onDone` comes from the countdown. The paths come in the order of
// arrival, not in that of `files`.
void DrawingTransfers::fetchFiles(const std::string& base, const services::OnlineItem& item,
                                  const std::vector<WantedFile>& files,
                                  Callback<const std::vector<std::string>&> onDone, Callback<> onError) {
    struct Progress {
        std::size_t missing;
        std::vector<std::string> paths;
        bool hasFailed = false;
    };
    const auto progress = std::make_shared<Progress>(files.size());
    const auto count = [progress, onDone] {
        // A failed file is never counted, so after a failure the count cannot reach zero and
        // `onDone` cannot follow `onError`. If one of six files is optional and absent, six counts
        // still come, with five paths.
        if (--progress->missing == 0) onDone(progress->paths);
    };
    for (const WantedFile& file : files) {
        const std::string path = item.pathOf(file.name);
        const auto fetch = [=, this] {
            // The check of an optional file may answer after another file has failed, and then it
            // need not be fetched.
            if (progress->hasFailed) return;
            const auto arrive = [=] {
                progress->paths.push_back(path);
                count();
            };
            // Only the first failure is told: a later one would come after its popup was closed.
            const auto fail = [=, this](const Outcome& failure) {
                if (!std::exchange(progress->hasFailed, true)) tell(failure, {onError});
            };
            requestThumb(base, path, arrive, {.onErrorTip = fail});
        };
        // An absent optional file just counts as done. Once the check has found it, a failed fetch
        // is a failure like that of a required file.
        if (file.isOptional)
            checkUrl(base, path, fetch, {.onErrorTip = count});
        else
            fetch();
    }
}

void DrawingTransfers::keep(Download download) {
    const auto shared = std::make_shared<Download>(std::move(download));
    const auto isSound = std::make_shared<bool>();
    const OnOutcome listener = listen([this, shared] { write(std::move(*shared)); }, {shared->onError});
    // The work has a plain pointer to the document, which the follow-up's `shared` keeps alive.
    // The result travels through `isSound`, which starts as false.
    doFileWork([document = &shared->document, sources = shared->sources,
                isSound] { *isSound = readSources(sources, *document); },
               [shared, isSound, listener] {
                   // Each file must hold its bytes in memory here, since std::get throws for any
                   // other content.
                   const auto isModest = [](const DocumentFile& file) {
                       return isModestFile(file.name, std::get<std::string>(file.content));
                   };
                   // Soundness was checked for the sources alone, but this check also covers the
                   // files that were in memory from the start.
                   if (*isSound && std::ranges::all_of(shared->document.files, isModest)) return listener({});
                   // Left in the cache, the refused files could be met again at the next try.
                   for (const FileName& source : shared->sources) deleteFile(source.name, source.folder);
                   listener(Outcome::invalid());
               });
}

void DrawingTransfers::write(Download download) {
    // Copied first, because the document is moved away below and the cleanup still needs the
    // folder.
    const SavedDrawing entry = download.document.entry;
    // A failure to save has its own message. The caller's `onError` runs after it, unless the
    // transfer was cancelled meanwhile.
    const OnOutcome listener =
        listen([onDone = download.onDone] { onDone(); },
               {.onErrorTip = [tell = download.tellNotSaved, then = unlessCancelled(download.onError)] {
                   tell(then);
               }});
    const auto end = [listener](bool isSaved) { listener(isSaved ? Outcome() : Outcome::invalid()); };
    SavedDrawings drawings;
    // A second download of the same id writes nothing and makes no second entry.
    if (const std::optional<SavedDrawing> known = drawings.findById(entry.id))
        return end(drawings.moveToNewest(*known));
    writeDocument(std::move(download.document), [entry, end](bool isSaved) {
        // Files written before the failure would otherwise stay in a folder that no entry names.
        if (!isSaved) deleteTree(entry.folder());
        end(isSaved);
    });
}

void DrawingTransfers::reject(Callback<> onError) {
    tell(Outcome::invalid(), {std::move(onError)});
}

}  // namespace ruxi::webview
