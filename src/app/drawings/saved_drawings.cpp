#include "app/drawings/saved_drawings.h"

#include <algorithm>
#include <iterator>
#include <map>

#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/storage/data_manager.h"

namespace ruxi {

namespace {

const char* const listName = "saved.data";
const char* const deletedName = "delete.data";

std::string textOf(const Json& entry, const char* key) {
    return entry.is_object() && entry.contains(key) && entry[key].is_string() ? entry[key].get<std::string>()
                                                                              : "";
}

std::string folderOf(const Json& entry) {
    return "data/" + textOf(entry, "name");
}

Json loadList(const char* name) {
    Json list = Data.loadJson(name).value_or(Json::array());
    return list.is_array() ? list : Json::array();
}

// A list that is missing or damaged takes no drawing away: their folders tell as much,
// but for those that were thrown away.
Json findDrawings() {
    const Json deleted = loadList(deletedName);
    std::multimap<std::int64_t, Json> found;  // by the time of the last stroke
    for (const std::string& name : listFolder("data").value_or(std::vector<std::string>())) {
        const std::string folder = "data/" + name;
        const std::optional<FileInfo> strokes = fileInfo(folder + "/draw.pack");
        if (!strokes || std::ranges::count(deleted, Json(folder)) > 0) continue;
        // The signature is the last file of a finished drawing.
        const std::optional<FileInfo> signature = fileInfo(folder + "/check.sign");
        const bool isFinished = signature && signature->changed >= strokes->changed;
        found.insert(
            {strokes->changed,
             {{"name", name}, {"uploaded", false}, {"type", isFinished ? "tutorial_draw" : "temp"}}});
    }
    Json list = Json::array();
    for (const auto& [time, entry] : found) list.push_back(entry);
    if (!list.empty()) Data.save(listName, list);
    return list;
}

}  // namespace

SavedDrawings::SavedDrawings() {
    const std::optional<Json> list = Data.loadJson(listName);
    entries_ = list && list->is_array() ? *list : findDrawings();
    for (auto entry = entries_.rbegin(); entry != entries_.rend(); ++entry) {
        const SavedDrawing drawing{folderOf(*entry) + "/", textOf(*entry, "type")};
        if (drawing.isSafe()) all_.push_back(drawing);
    }
}

bool SavedDrawings::remove(const SavedDrawing& drawing) {
    const std::string folder = drawing.dataDir.substr(0, drawing.dataDir.size() - 1);
    Json rest = Json::array();
    std::ranges::copy_if(entries_, std::back_inserter(rest),
                         [&folder](const Json& entry) { return folderOf(entry) != folder; });
    // The list comes first: what it still names must not lose its files.
    if (!Data.save(listName, rest)) return false;
    entries_ = std::move(rest);
    Json deleted = loadList(deletedName);
    deleted.push_back(folder);
    Data.save(deletedName, deleted);
    std::erase_if(all_,
                  [dataDir = drawing.dataDir](const SavedDrawing& each) { return each.dataDir == dataDir; });
    return true;
}

}  // namespace ruxi
