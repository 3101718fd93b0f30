/*
 * Keeps a saved JSON array of paths and works it off later. Adding a path and taking it off both
 * rebuild the array through listWithout(), so adding one twice leaves a single entry.
 * deleteDeferred() checks each entry afresh before it touches the disk, then saves those that
 * failed for another try.
 */
#include "lib/storage/deferred_deletions.h"

#include <algorithm>

#include "engine/files/json_member.h"
#include "engine/files/listing.h"
#include "lib/storage/data_manager.h"
#include "lib/system/logger.h"
#include "lib/system/split.h"

namespace ruxi {

namespace {

const char* const listName = "delete.data";

// Empty pieces are not counted, so "drawings/" has one part and is refused, as is "a/./b".
// "drawings/7" has two and passes if isSafeName() agrees.
bool mayDelete(const std::string& path) {
    const std::vector<std::string> parts = splitText(path, '/');
    return isSafeName(path) && parts.size() >= 2 && std::ranges::count(parts, ".") == 0;
}

Json listWithout(const std::string& path) {
    Json rest = Json::array();
    if (const std::optional<Json> listed = Data.loadJson(listName); listed && listed->is_array())
        for (const Json& entry : *listed)
            if (entry != path) rest.push_back(entry);
    return rest;
}

}  // namespace

bool deferDeletion(const std::string& path) {
    Json listed = listWithout(path);
    listed.push_back(path);
    return Data.save(listName, listed);
}

bool cancelDeletion(const std::string& path) {
    return Data.save(listName, listWithout(path));
}

void deleteDeferred() {
    const Json listed = Data.load(listName, Json::array());
    if (!listed.is_array() || listed.empty()) return;
    Json rest = Json::array();
    for (const Json& entry : listed) {
        const std::string path = textOr(entry, "");
        // A refused entry is logged but not kept, so it does not come back at the next run.
        if (!mayDelete(path))
            Log.error("not deleted: " + entry.dump());
        else if (!deleteTree(path))
            rest.push_back(path);
    }
    Data.save(listName, rest);
}

}  // namespace ruxi
