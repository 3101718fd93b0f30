#include "app/drawings/drawing_saver.h"

#include <memory>
#include <utility>

#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "lib/storage/set_aside.h"
#include "strokes/records/draw_data_reader.h"

namespace ruxi {

namespace {

// One quick save, as the file thread sees it.
struct Changes {
    std::string dataDir;
    std::size_t place;             // where in the stream …
    std::string strokes;           // … these follow
    std::string document, course;  // JSON; empty where there is nothing new

    // The program may be killed after each file. A new drawing begins with its strokes, which can be
    // opened alone. Later the document goes first: it tells what only the pictures still show.
    bool write() const {
        const std::string pack = dataDir + streamFile, lesson = dataDir + "course.json";
        if (!makeFolder(dataDir)) return false;
        if (!course.empty() && !fileExists(lesson) && !saveFile(lesson, course)) return false;
        if (place == 0 && !fileExists(pack)) return saveFile(pack, strokes) && writeDocument();
        if (!writeDocument()) return false;
        if (place == 0) return saveFile(pack, strokes);
        const std::optional<FileInfo> old = fileInfo(pack);
        return old && old->size == place && appendFile(pack, strokes);
    }
    bool writeDocument() const { return document.empty() || saveFile(dataDir + "data.json", document); }
};

std::string documentText(DrawingDocument document, std::size_t picturedBytes) {
    document.info.picturedBytes = picturedBytes;
    return encodeJson(toJson(document));
}

// All strokes of a finished drawing are whole. An unfinished one may break off in a stroke, where the program
// was ended.
bool isDamaged(const std::string& stored, const std::string& readable, bool isFinished) {
    if (isFinished || readable.empty()) return stored != readable;
    DrawDataReader reader(stored);
    for (;;) {
        const DrawRecord::Kind kind = reader.read().kind;
        if (kind == DrawRecord::Kind::end || kind == DrawRecord::Kind::error)
            return kind == DrawRecord::Kind::error;
    }
}

}  // namespace

DrawingSaver::DrawingSaver(SavedDrawing reopened) : dataDir_(SavedDrawing::makeNew().dataDir) {
    if (reopened.dataDir.empty()) return;
    if (!reopened.isSafe()) throw ProgramError("no folder of a drawing: " + reopened.dataDir);
    kept_.isListed = reopened.isUnfinished();
    (kept_.isListed ? dataDir_ : reopenedDir_) = reopened.dataDir;
}

DrawingSaver::~DrawingSaver() {
    isLeaving_ = true;
    flush();
}

void DrawingSaver::load(const std::string& stream, std::size_t picturedBytes) {
    packer_->load(stream);
    picturedBytes_ = picturedBytes;
    const std::string pack = sourceDir() + streamFile;
    const std::optional<std::string> stored = readFile(pack);
    const bool isWhole = stored == packer_->stream(),
               hasLostStrokes =
                   !isWhole && (stored ? isDamaged(*stored, stream, !kept_.isListed) : fileExists(pack));
    if (isWhole) kept_.bytes = stored->size();
    if (hasLostStrokes) damagedFiles_.push_back(pack);
    const std::string document = sourceDir() + "data.json";
    if (fileExists(document) && !readFile(document)) damagedFiles_.push_back(document);
    // What neither strokes nor pictures could bring back shows only in a picture that is left.
    if (picturedBytes > 0 || (!stream.empty() && !hasLostStrokes)) return;
    for (const char* picture : {"1.png", "2.png", "thumb.png"})
        if (fileExists(sourceDir() + picture)) damagedFiles_.push_back(sourceDir() + picture);
}

// Before they are written over. False when one can't be kept.
bool DrawingSaver::keepDamagedFiles() {
    if (!reopenedDir_.empty()) return true;
    std::erase_if(damagedFiles_, [](const std::string& name) {
        // A copy where possible: what can still be read stays in place if the next write fails.
        const std::optional<std::string> stored = readFile(name);
        return stored ? saveFile(asideName(name), *stored) : renameFile(name, asideName(name));
    });
    return damagedFiles_.empty();
}

void DrawingSaver::finishWork() {
    while (isWorking_) finishFileWork();
}

void DrawingSaver::flush() {
    finishWork();
    if (!unsaved_) return;
    writeChanges();
    finishWork();
}

void DrawingSaver::quickSave(const DrawingDocument& document) {
    hasQuickSaved_ = hasNewChanges_ = true;
    unsaved_ = document;
    if (!isWorking_) writeChanges();
}

void DrawingSaver::writeChanges() {
    if (!reopenedDir_.empty()) dataDir_ = std::exchange(reopenedDir_, "");
    hasNewChanges_ = false;
    const std::string& stream = packer_->stream();
    const Kept next{stream.size(), documentText(*unsaved_, picturedBytes_), true};
    const Changes changes{.dataDir = dataDir_,
                          .place = kept_.bytes,
                          .strokes = stream.substr(kept_.bytes),
                          .document = next.document == kept_.document ? "" : next.document,
                          .course = course_};
    // One that has lost strokes is not listed as unfinished: it still needs its pictures.
    const bool needsEntry = !kept_.isListed && picturedBytes_ == 0;
    const auto write = [changes, mayWrite = keepDamagedFiles()] { return mayWrite && changes.write(); };
    const auto done = [this, next, needsEntry](bool isDone) {
        isWorking_ = false;
        kept_ = isDone ? next : Kept{};
        hasMovedToNewest_ |= isDone && needsEntry;
        if (isDone && !hasNewChanges_) unsaved_.reset();
        if (!isDone && !isLeaving_ && onFailure) onFailure();
        if (hasNewChanges_) writeChanges();
    };
    isWorking_ = true;
    if (needsEntry) {
        // The list never names a new drawing without its files, nor shows the old pictures
        // of one that has new strokes.
        using enum SavedDrawings::Order;
        const SavedDrawing entry{dataDir_, SavedDrawing::unfinished};
        return SavedDrawings::enter(entry, fileExists(dataDir_ + streamFile) ? listFirst : filesFirst, write,
                                    done);
    }
    const auto isDone = std::make_shared<bool>(false);
    doFileWork([write, isDone] { *isDone = write(); }, [done, isDone] { done(*isDone); });
}

void DrawingSaver::save(const DrawingDocument& document, std::vector<DocumentFile> pictures,
                        std::function<void(bool)> done) {
    finishWork();
    if (!keepDamagedFiles()) return done(false);
    const std::string& stream = packer_->stream();
    const std::size_t pictured = picturedBytes_ > 0 ? stream.size() : 0;
    const Kept next{stream.size(), documentText(document, pictured), false};
    Document whole{.entry = {dataDir_, document.info.type}, .files = std::move(pictures), .isSigned = true};
    whole.files.push_back({"data.json", next.document});
    whole.files.push_back({streamFile, stream});
    if (!course_.empty()) whole.files.push_back({"course.json", course_});
    isWorking_ = true;
    const bool wasThere = fileExists(dataDir_);
    writeDocument(std::move(whole), [this, next, pictured, wasThere, done = std::move(done)](bool isDone) {
        isWorking_ = false;
        kept_ = isDone ? next : Kept{};
        if (isDone) {
            picturedBytes_ = pictured;
            reopenedDir_.clear();
            damagedFiles_.clear();
            hasMovedToNewest_ |= wasThere;
            if (!hasNewChanges_) unsaved_.reset();
        }
        if (hasNewChanges_) writeChanges();
        if (!isLeaving_) done(isDone);
    });
}

}  // namespace ruxi
