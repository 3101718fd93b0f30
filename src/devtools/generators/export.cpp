/*
 * Remembers a digest for each source between runs as one JSON object. Old digests are read in the
 * constructor and only compared; the ones kept in this run are collected apart and replace the
 * file on saving.
 */
#include "devtools/generators/export.h"

#include "engine/base/error.h"
#include "engine/files/file.h"
#include "engine/files/json.h"
#include "engine/files/listing.h"
#include "lib/system/logger.h"
#include "lib/system/path_info.h"

namespace ruxi::devtools {

Cache::Cache(std::string name) : filename(std::move(name)) {
    const std::optional<std::string> text = readFile(filename);
    if (!text) {
        Log.debug("Cache file: " + filename + " not exists!");
        return;
    }
    const JsonResult result = decodeJson(*text);
    if (!result) throw ProgramError("Decode failed at " + std::to_string(result.end) + ": " + result.message);
    // Entries that are not strings are skipped, so their sources count as changed.
    for (const auto& [source, digest] : result.value->items())
        if (digest.is_string()) stored_[source] = digest.get<std::string>();
}

bool Cache::hasChanged(const std::string& source, const std::string& digest) const {
    const auto stored = stored_.find(source);
    return stored == stored_.end() || stored->second != digest;
}

bool Cache::save() const {
    return makeFolder(pathinfo(filename).dirname) && saveFile(filename, encodeJson(kept_));
}

}  // namespace ruxi::devtools
