/*
 * Keeps the list of a role's courses and their folders in step, and exchanges them with the
 * server. The constructor reads the list, dropping entries whose names could not serve as paths,
 * and later changes pass through list(), which saves before it alters memory. Downloads are
 * gathered in a folder beside the final one and are adopted once they prove readable.
 */
#include "devtools/recorder/saved_data_manager.h"

#include <algorithm>
#include <memory>

#include "devtools/recorder/course_document.h"
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "engine/files/folder_exchange.h"
#include "engine/files/json_member.h"
#include "engine/files/listing.h"
#include "lib/start/debug_overlay.h"
#include "lib/storage/data_manager.h"
#include "lib/storage/deferred_deletions.h"

namespace ruxi::recorder {

namespace {

constexpr std::array courseFiles{"data.json", "thumb.png", "body.png"};

bool isPlainName(const std::string& name) {
    // The parameter is an unsigned char because isalnum() is undefined for negative values, and
    // the limit of 128 keeps out letters that a locale might add.
    const auto isPlain = [](unsigned char c) { return c < 128 && (std::isalnum(c) || c == '-' || c == '_'); };
    return !name.empty() && std::ranges::all_of(name, isPlain);
}

// What a character's course is called on the server.
std::string folderOf(std::string target) {
    // "origin.psd" becomes "origin_psd", which passes isPlainName().
    std::ranges::replace(target, '.', '_');
    return target;
}

// A file that can't be read counts as empty text, which does not decode, so a missing file refuses
// the course.
bool canBeRead(const SavedItem& item) {
    const auto bytesOf = [](const std::string& path) { return readFile(path).value_or(""); };
    const JsonResult document = decodeJson(bytesOf(item.dataPath()));
    return document && readCourse(*document.value) && decodePicture(bytesOf(item.thumbPath())) &&
           decodePicture(bytesOf(item.bodyPath()));
}

}  // namespace

SavedDataManager::SavedDataManager(std::string typeName)
    : typeName_(std::move(typeName)),
      savedListName_(typeName_ + "_saved.data"),
      savedDir_(typeName_ + "_data") {
    // Checked before the name is used to reach a file. For the role "animal" the list is
    // "animal_saved.data" and the folder "animal_data".
    if (!isPlainName(typeName_)) throw ProgramError("a role's name must be plain");
    restoreFolders(savedDir_);
    const Json saved = Data.loadJson(savedListName_).value_or(Json());
    for (const Json& each : saved) {
        const Json &name = memberOf(each, "name"), &target = memberOf(each, "target");
        if (!name.is_string() || !target.is_string()) continue;
        const Entry entry{name.get<std::string>(), target.get<std::string>()};
        if (isPlainName(entry.name) && isPlainName(folderOf(entry.target))) list_.push_back(entry);
    }
}

// A random id gives a new recording its own folder, so the course listed so far stays untouched
// until add().
SavedItem SavedDataManager::createSavedItem() const {
    return itemOf(random().id(16));
}

// Puts the entry in place of the one with the same target, at the end: listing A anew in A, B, C
// gives B, C, A. The work is done on a copy, so a failed save leaves the list in memory as it was.
bool SavedDataManager::list(const Entry& entry) {
    std::vector<Entry> entries = list_;
    std::erase_if(entries, [&entry](const Entry& other) { return other.target == entry.target; });
    entries.push_back(entry);
    Json saved = Json::array();
    for (const Entry& each : entries)
        saved.push_back(
            {{"name", each.name}, {"target", each.target}, {"type", "tutorial"}, {"uploaded", false}});
    if (!Data.save(savedListName_, saved)) return false;
    list_ = std::move(entries);
    return true;
}

bool SavedDataManager::add(const std::string& id, const std::string& target) {
    // Looked up first, because list() drops the old entry. Its folder is given up only after the
    // new list is saved, and not at all when the same folder is listed again.
    const std::optional<SavedItem> old = getTargetItemInfo(target);
    if (!list({id, target})) return false;
    if (old && old->id != id) deferDeletion(old->dir);
    return true;
}

std::optional<SavedItem> SavedDataManager::getTargetItemInfo(const std::string& target) const {
    const auto found = std::ranges::find(list_, target, &Entry::target);
    return found == list_.end() ? std::nullopt : std::optional(itemOf(found->name));
}

std::vector<upload_helper::UploadFile> SavedDataManager::getFiles() const {
    std::vector<upload_helper::UploadFile> files;
    // Locally a course lies under its id, on the server under its character:
    // "animal_data/ID/thumb.png" goes up as "origin_psd/thumb.png".
    for (const Entry& entry : list_)
        for (const char* file : courseFiles)
            files.push_back({itemOf(entry.name).dir + "/" + file, folderOf(entry.target) + "/" + file});
    return files;
}

void SavedDataManager::copyCourseToDocuments(const std::vector<std::string>& targets,
                                             Callback<int> done) const {
    // Shared by the callbacks of all downloads. It holds a copy of the manager, so the original
    // need not live until the answers come.
    struct Batch {
        SavedDataManager manager;
        std::size_t awaited = 0;
        int adopted = 0;
    };
    const auto batch = std::make_shared<Batch>(*this);
    for (const std::string& target : targets) {
        const std::string folder = folderOf(target), aside = besideFolder(itemOf(folder).dir);
        // Must stand before the folder is deleted and made, since the name becomes part of that
        // path.
        if (!isPlainName(folder)) continue;
        deleteTree(aside);
        makeFolder(aside);
        ++batch->awaited;
        // A file that did not come is missing there, which is enough to refuse its course.
        const auto onFile = [=, awaited = std::make_shared<std::size_t>(courseFiles.size())](bool) {
            // Counts the files of one course, while the batch counts courses. With two characters
            // six answers come; the third of each course decides on it, and the later of the two
            // decisions calls `done`.
            if (--*awaited > 0) return;
            if (batch->manager.adoptDownload(target)) ++batch->adopted;
            // Clears what is left beside the course's folder, whether the download was adopted or
            // refused.
            deleteTree(aside);
            if (--batch->awaited == 0) done(batch->adopted);
        };
        for (const char* file : courseFiles)
            upload_helper::download(typeName_, folder, file, {aside + "/" + file}, onFile);
    }
    // No name passed, so no answer will come to report the end.
    if (batch->awaited == 0) done(0);
}

// The steps run in this order and stop at the first that fails, so an unreadable download touches
// neither the own folder nor the list. The folder is named after the character, not by a random
// id.
bool SavedDataManager::adoptDownload(const std::string& target) {
    const SavedItem item = itemOf(folderOf(target));
    // An earlier download that was edited since has left this folder's name to be deleted.
    return canBeRead({item.id, besideFolder(item.dir)}) && cancelDeletion(item.dir) &&
           exchangeFolder(item.dir) && list({item.id, target});
}

void SavedDataManager::cleanDrawData() const {
    std::string changed;
    for (const Entry& entry : list_) {
        const SavedItem item = itemOf(entry.name);
        std::optional<Json> document = Data.loadJson(item.dataPath());
        // Saved again only when cleanCourse() returns true, and reported only when that save
        // succeeded.
        if (document && cleanCourse(*document) && Data.save(item.dataPath(), *document))
            changed += item.dir + "\n";
    }
    if (!changed.empty()) logOnScreen(changed);
}

}  // namespace ruxi::recorder
