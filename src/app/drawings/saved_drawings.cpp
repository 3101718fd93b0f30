#include "app/drawings/saved_drawings.h"

#include <algorithm>
#include <future>
#include <map>
#include <memory>
#include <set>
#include <utility>

#include "engine/base/error.h"
#include "engine/base/random.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/json_member.h"
#include "engine/files/listing.h"
#include "lib/scenes/scene_helper.h"
#include "lib/storage/crypto.h"
#include "lib/storage/data_manager.h"
#include "lib/storage/deferred_deletions.h"
#include "strokes/records/draw_data_pack.h"

namespace ruxi {

namespace {

const char* const listName = "saved.data";
const char* const deletedName = "delete.data";
const char* const searchedVariable = "hasSearchedForDrawings";
constexpr std::string_view drawingsFolder = "data/", downloadPrefix = "dw_";

// The last write of the list that was handed to the file thread.
std::shared_future<bool> pendingWrite;

// --- Entries

std::string dataDirOf(const std::string& name) {
    return std::string(drawingsFolder) + name + "/";
}

SavedDrawing readEntry(const Json& entry) {
    return {dataDirOf(textOf(entry, "name")), textOf(entry, "type"), memberOf(entry, "uploaded") == true,
            idOf(entry, "id")};
}

std::vector<SavedDrawing> readEntries(const Json& list) {
    std::vector<SavedDrawing> drawings;
    for (auto entry = list.rbegin(); entry != list.rend(); ++entry)
        if (SavedDrawing drawing = readEntry(*entry); drawing.isSafe())
            drawings.push_back(std::move(drawing));
    return drawings;
}

// Removes a drawing's entry from the list and returns it; an empty one if there is none.
Json takeEntry(Json& list, const SavedDrawing& drawing) {
    const auto isThis = [name = drawing.name()](const Json& entry) { return textOf(entry, "name") == name; };
    const auto found = std::find_if(list.begin(), list.end(), isThis);
    Json entry = found == list.end() ? Json::object() : *found;
    list.erase(std::remove_if(list.begin(), list.end(), isThis), list.end());
    return entry;
}

void putLast(Json& list, const SavedDrawing& drawing) {
    Json entry = takeEntry(list, drawing);
    const auto setOrErase = [&entry](const char* key, const std::string& text) {
        if (text.empty())
            entry.erase(key);
        else
            entry[key] = text;
    };
    entry["name"] = drawing.name();
    entry["uploaded"] = drawing.uploaded;
    if (readEntry(entry).id != drawing.id) setOrErase("id", drawing.id);  // a number stays a number
    setOrErase("type", drawing.type);
    list.push_back(std::move(entry));
}

// --- Folders without an entry

// An "@" marks a folder in the middle of an exchange, and the list can only hold UTF-8.
bool canBeListed(const std::string& name) {
    try {
        return encodeJson(name).find('@') == std::string::npos;
    } catch (const ProgramError&) {
        return false;
    }
}

// By digest, not by time: a copy from a backup has new times.
bool isSigned(const std::string& dataDir) {
    const std::optional<std::string> digest = calculateMD5(dataDir + streamFile);
    return digest && readFile(dataDir + "check.sign").value_or("").find(*digest) != std::string::npos;
}

SavedDrawing describeFolder(const std::string& dataDir) {
    const Json document = Data.loadJson(dataDir + "data.json").value_or(Json());
    const Json& info = memberOf(document, "info");
    SavedDrawing drawing{dataDir, textOf(info, "type")};
    // One whose strokes got lost keeps its type: only its pictures show it.
    if (fileExists(dataDir + streamFile) && !isSigned(dataDir) && memberOf(info, "picturedBytes").is_null())
        drawing.type = SavedDrawing::unfinished;
    if (const std::string origin = textOf(document, "fromTpl"); origin.starts_with(downloadPrefix)) {
        drawing.uploaded = true;
        drawing.id = origin.substr(downloadPrefix.size());
    }
    return drawing;
}

Json loadDeleted() {
    Json list = Data.loadJson(deletedName).value_or(Json());
    return list.is_array() ? list : Json::array();
}

// Appends them, oldest first. Returns whether there were any.
bool addUnlistedFolders(Json& list, const Json& deleted) {
    std::set<std::string> known;
    for (const Json& entry : list) known.insert(dataDirOf(textOf(entry, "name")));
    for (const Json& folder : deleted)
        if (folder.is_string()) known.insert(folder.get<std::string>() + "/");

    std::multimap<std::int64_t, std::string> found;  // by the time of the last change
    for (const std::string& name : listFolder("data").value_or(std::vector<std::string>())) {
        const std::string dataDir = dataDirOf(name);
        if (known.contains(dataDir) || !canBeListed(name)) continue;
        std::optional<FileInfo> file = fileInfo(dataDir + streamFile);
        if (!file) file = fileInfo(dataDir + "data.json");
        if (file) found.emplace(file->changed, dataDir);
    }
    for (const auto& [time, dataDir] : found) putLast(list, describeFolder(dataDir));
    return !found.empty();
}

// As it is stored: oldest first.
Json loadList() {
    if (pendingWrite.valid()) std::exchange(pendingWrite, {}).wait();
    Json list = Data.loadJson(listName).value_or(Json());
    if (list.is_array() && getVariable(searchedVariable, 0) != 0) return list;
    const Json deleted = loadDeleted();
    if (list.is_array() && Data.isUnreadable(deletedName)) return list;  // or binned drawings would return
    if (!list.is_array()) list = Json::array();
    // Until the result is stored, every reader searches again.
    const bool isStored = !addUnlistedFolders(list, deleted) || Data.save(listName, list);
    setVariable(searchedVariable, isStored ? 1 : 0);
    return list;
}

bool changeList(std::vector<SavedDrawing>& shown, const std::function<void(Json&)>& change) {
    Json list = loadList();
    change(list);
    if (!Data.save(listName, list)) return false;
    shown = readEntries(list);
    return true;
}

}  // namespace

// --- One drawing

SavedDrawing SavedDrawing::makeNew(std::string type, const std::string& prefix) {
    constexpr int nameLength = 12;
    SavedDrawing drawing{.type = std::move(type)};
    do drawing.dataDir = dataDirOf(prefix + random().id(nameLength));
    while (fileExists(drawing.folder()));
    return drawing;
}

std::string SavedDrawing::folder() const {
    return dataDir.substr(0, dataDir.rfind('/'));
}

std::string SavedDrawing::name() const {
    const std::string path = folder();
    return path.substr(std::min(drawingsFolder.size(), path.size()));
}

bool SavedDrawing::isPictureOnly() const {
    if (!type.empty()) return false;
    if (fileExists(dataDir + "body.png")) return true;
    const Json document = Data.loadJson(dataDir + "data.json").value_or(Json());
    return memberOf(document, "combination").is_string() || memberOf(document, "isFreeMode") == true;
}

bool SavedDrawing::isSafe() const {
    const std::string own = name();
    return dataDir == dataDirOf(own) && !own.empty() && own != "." && own.find('/') == std::string::npos &&
           isSafeName(dataDir);
}

// --- The list

SavedDrawings::SavedDrawings() : all_(readEntries(loadList())) {}

std::optional<SavedDrawing> SavedDrawings::findById(const std::string& id) const {
    const auto found = std::ranges::find(all_, id, &SavedDrawing::id);
    return id.empty() || found == all_.end() ? std::nullopt : std::optional(*found);
}

bool SavedDrawings::moveToNewest(const SavedDrawing& drawing) {
    return changeList(all_, [&drawing](Json& list) { putLast(list, drawing); });
}

bool SavedDrawings::markUploaded(const SavedDrawing& drawing) {
    return changeList(all_, [name = drawing.name()](Json& list) {
        for (Json& entry : list)
            if (textOf(entry, "name") == name) entry["uploaded"] = true;
    });
}

bool SavedDrawings::remove(const SavedDrawing& drawing) {
    const std::string folder = drawing.folder();  // `drawing` may be one of all()
    const Json before = loadList();
    // The list comes first: what it still names must not lose its files.
    if (!changeList(all_, [&drawing](Json& list) { takeEntry(list, drawing); })) return false;
    if (deferDeletion(folder)) return true;
    changeList(all_, [&before](Json& list) { list = before; });  // or it would come back by itself
    return false;
}

void SavedDrawings::enter(const SavedDrawing& drawing, Order order, std::function<bool()> writeFiles,
                          std::function<void(bool)> done) {
    if (!drawing.isSafe()) throw ProgramError("no folder of a drawing: " + drawing.dataDir);
    Json list = loadList();
    putLast(list, drawing);
    const auto work = std::make_shared<std::packaged_task<bool()>>(
        [order, writeFiles = std::move(writeFiles), writeList = Data.prepareSave(listName, list)]() mutable {
            const auto write = std::exchange(writeFiles, nullptr);  // the result outlives the pictures in it
            return order == Order::filesFirst ? write() && writeList() : writeList() && write();
        });
    pendingWrite = work->get_future();
    doFileWork([work] { (*work)(); },
               [result = pendingWrite, done = std::move(done)] {
                   bool isDone = false;
                   guarded([&] { isDone = result.get(); });
                   done(isDone);
               });
}

}  // namespace ruxi
