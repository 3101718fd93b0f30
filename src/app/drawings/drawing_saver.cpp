#include "app/drawings/drawing_saver.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "engine/base/random.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/folder_exchange.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/storage/crypto.h"
#include "lib/storage/data_manager.h"

namespace ruxi {

namespace {

constexpr const char* listName = "saved.data";
constexpr std::string_view drawingsFolder = "data/";

// --- What happens beside the main thread

struct Changes {
    std::string folder;
    std::size_t place;             // where in the stream …
    std::string strokes;           // … these follow
    std::string document, course;  // JSON; empty where there is nothing new
    std::function<bool()> enter;   // into the list, unless it stands there

    bool write() const {
        // The list never names a new drawing without its files, nor shows the old
        // pictures of one that has new strokes.
        const bool isNew = !fileExists(folder);
        if (!isNew && enter && !enter()) return false;
        return makeFolder(folder) && writeFiles() && (!isNew || !enter || enter());
    }

  private:
    bool writeFiles() const {
        const std::string pack = folder + "/draw.pack";
        if (!document.empty() && !saveFile(folder + "/data.json", document)) return false;
        if (!course.empty() && !fileExists(folder + "/course.json") &&
            !saveFile(folder + "/course.json", course))
            return false;
        if (place == 0) return saveFile(pack, strokes);
        const std::optional<FileInfo> old = fileInfo(pack);
        return old && old->size == place && appendFile(pack, strokes);
    }
};

struct Whole {
    std::string folder;
    DrawingSaver::Pictures pictures;
    std::string document, strokes, course;
    std::string digestPrefix;
    std::function<bool()> enter;

    bool write() const {
        const std::string beside = besideFolder(folder);
        deleteTree(beside);
        const bool isWritten = makeFolder(beside) && writeFiles(beside) && exchangeFolder(folder);
        deleteTree(beside);
        return isWritten && enter();
    }

  private:
    struct File {
        const char* name;
        std::string bytes;
    };

    bool writeFiles(const std::string& beside) const {
        std::vector<File> files;
        for (const char* name : {"1.png", "2.png", "thumb.png"}) {
            const std::optional<Pixels>& picture = pictures[files.size()];
            const std::optional<std::string> png = picture ? encodePng(*picture) : std::nullopt;
            if (!png) return false;
            files.push_back({name, *png});
        }
        files.push_back({"data.json", document});
        files.push_back({"draw.pack", strokes});
        if (!course.empty()) files.push_back({"course.json", course});

        std::string digests;
        for (const File& file : files)
            digests += (digests.empty() ? "" : ",") + digestOf(file.bytes, digestPrefix);
        files.push_back({"check.sign", digests});
        return std::ranges::all_of(
                   files, [&](const File& file) { return saveFile(beside + "/" + file.name, file.bytes); }) &&
               carryOver(beside);
    }

    // What others put beside the drawing stays with it.
    bool carryOver(const std::string& beside) const {
        for (const std::string& name : listFolder(folder).value_or(std::vector<std::string>())) {
            const std::string to = beside + "/" + name;
            const std::optional<FileInfo> info = fileInfo(folder + "/" + name);
            if (!info || info->isFolder || name.ends_with("@tmp") || fileExists(to)) continue;
            if (!copyFile(folder + "/" + name, Folder::documents, to, Folder::documents)) return false;
        }
        return true;
    }
};

}  // namespace

// --- The drawing and its folder

bool SavedDrawing::isSafe() const {
    if (!dataDir.starts_with(drawingsFolder) || !dataDir.ends_with('/')) return false;
    const std::string_view path = dataDir;
    const std::string_view name = path.substr(drawingsFolder.size(), path.rfind('/') - drawingsFolder.size());
    return !name.empty() && name != "." && name.find('/') == std::string_view::npos && isSafeName(dataDir);
}

DrawingSaver::DrawingSaver(SavedDrawing reopened) {
    folder_ = std::string(drawingsFolder) + random().id(12);
    if (reopened.dataDir.empty()) return;
    if (!reopened.isSafe()) throw ProgramError("no folder of a drawing: " + reopened.dataDir);
    reopened_ = reopened.dataDir.substr(0, reopened.dataDir.size() - 1);
    kept_.isListed = reopened.type == "temp";
    if (kept_.isListed) folder_ = std::exchange(reopened_, "");
}

DrawingSaver::~DrawingSaver() {
    isLeaving_ = true;
    finishWork();
}

void DrawingSaver::load(const std::string& stream, std::size_t picturedBytes) {
    packer_->load(stream);
    picturedBytes_ = picturedBytes;
    const std::string& folder = reopened_.empty() ? folder_ : reopened_;
    const std::optional<FileInfo> pack = fileInfo(folder + "/draw.pack");
    if (pack && pack->size == packer_->stream().size()) kept_.bytes = packer_->stream().size();
}

std::string DrawingSaver::documentText(DrawingDocument document, std::size_t picturedBytes) const {
    document.info.picturedBytes = picturedBytes;
    return encodeJson(toJson(document));
}

// The newest drawing stands last.
std::function<bool()> DrawingSaver::prepareEntry(const char* type) const {
    const std::string name = folder_.substr(drawingsFolder.size());
    Json list = Data.loadJson(listName).value_or(Json::array());
    if (!list.is_array()) list = Json::array();
    const auto isThis = [&name](const Json& entry) {
        return entry.is_object() && entry.contains("name") && entry["name"] == name;
    };
    list.erase(std::remove_if(list.begin(), list.end(), isThis), list.end());
    list.push_back({{"name", name}, {"uploaded", false}, {"type", type}});
    return Data.prepareSave(listName, list);
}

// --- Saving

void DrawingSaver::doWork(std::function<bool()> work, std::function<void(bool)> done) {
    isWorking_ = true;
    const auto isDone = std::make_shared<bool>(false);
    doFileWork([work = std::move(work), isDone] { *isDone = work(); },
               [this, done = std::move(done), isDone] {
                   isWorking_ = false;
                   done(*isDone);
               });
}

void DrawingSaver::finishWork() {
    while (isWorking_) finishFileWork();
}

void DrawingSaver::quickSave(const DrawingDocument& document) {
    hasQuickSaved_ = true;
    waiting_ = document;
    if (!isWorking_) writeChanges();
}

void DrawingSaver::writeChanges() {
    if (!reopened_.empty()) folder_ = std::exchange(reopened_, "");
    const std::string& stream = packer_->stream();
    Kept next{stream.size(), documentText(*std::exchange(waiting_, std::nullopt), picturedBytes_), true};
    auto changes = std::make_shared<Changes>(Changes{
        .folder = folder_, .place = kept_.bytes, .strokes = stream.substr(kept_.bytes), .course = course_});
    if (next.document != kept_.document) changes->document = next.document;
    // A drawing that its strokes can't show goes on showing its pictures.
    if (!kept_.isListed && picturedBytes_ == 0) changes->enter = prepareEntry("temp");
    doWork([changes] { return changes->write(); },
           [this, next = std::move(next)](bool isDone) {
               kept_ = isDone ? next : Kept{};
               if (!isDone && !isLeaving_ && onFailure) onFailure();
               if (waiting_) writeChanges();
           });
}

void DrawingSaver::save(const DrawingDocument& document, Pictures pictures, std::function<void(bool)> done) {
    finishWork();
    const std::string& stream = packer_->stream();
    const std::size_t pictured = picturedBytes_ > 0 ? stream.size() : 0;
    Kept next{stream.size(), documentText(document, pictured), false};
    const auto whole = std::make_shared<const Whole>(Whole{.folder = folder_,
                                                           .pictures = std::move(pictures),
                                                           .document = next.document,
                                                           .strokes = stream,
                                                           .course = course_,
                                                           .digestPrefix = app().settings.digestPrefix,
                                                           .enter = prepareEntry("tutorial_draw")});
    doWork([whole] { return whole->write(); },
           [this, next = std::move(next), pictured, done = std::move(done)](bool isDone) {
               kept_ = isDone ? next : Kept{};
               if (isDone) {
                   picturedBytes_ = pictured;
                   reopened_.clear();
               }
               if (!isLeaving_) done(isDone);
           });
}

}  // namespace ruxi
