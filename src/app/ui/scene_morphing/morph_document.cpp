/*
 * Converts between morph documents and their JSON, and replaces a stored document together with
 * its pictures. Reading is tolerant in details and strict in essentials: a doubtful field of a
 * part is blanked, while a JSON exception gives up the whole document. Saving loads the stored
 * document once more to find paintings that the new one no longer uses, and gives them up only
 * after the new files are safe.
 */
#include "app/ui/scene_morphing/morph_document.h"

#include <algorithm>
#include <set>

#include "app/courses/morphing_config.h"
#include "engine/files/file.h"
#include "engine/files/json_member.h"
#include "lib/storage/data_manager.h"
#include "lib/storage/deferred_deletions.h"
#include "lib/system/logger.h"
#include "lib/system/path_info.h"
#include "lib/system/split.h"

namespace ruxi::morphing {

namespace {

const std::string fileName = "data.json";
constexpr int version = 1;

SavedPart readPart(const Json& json) {
    // The name later becomes part of a path in the document's folder, so one that isn't bare
    // counts as absent.
    const auto bareName = [&json](const char* key) {
        const std::string name = strict::textOr(json, key, "");
        return isBareName(name) ? name : "";
    };
    const std::string texture = strict::textOr(json, "fillColor", "");
    const std::vector<double> size = strict::numbersOf(json, "wh");
    // A list of other than two numbers gives the default size.
    return {.savedName = bareName("savedName"),
            .name = strict::textOr(json, "name", ""),
            .slotName = strict::textOr(json, "slotName", ""),
            .fillColor = findTexture(texture) ? texture : "",
            .wh = size.size() == 2 ? Vec2{size[0], size[1]} : Vec2(),
            .paintPath = bareName("paintPath")};
}

std::optional<MorphDocument> readDocument(const Json& json) {
    try {
        MorphDocument document{{.typeName = strict::textOf(json, "name"),
                                .combinationKey = splitText(strict::textOf(json, "combination"), ',')}};
        // Pictures of one name would overwrite each other at the next save.
        std::set<std::string> pictures{thumbnailFile};
        // Two parts saved as "head" would both paint to "head.png", so the second loses its name
        // but keeps its fill and slot. "thumb" is lost in the same way, because the set begins
        // with the thumbnail's file.
        for (const Json& entry : memberOf(json, "info")) {
            SavedPart part = readPart(entry);
            if (!pictures.insert(part.paintingFile()).second) part.savedName.clear();
            document.info.push_back(std::move(part));
        }
        // The catch below also covers what readPart() throws: one entry that raises a JSON
        // exception costs the whole document.
        return document;
    } catch (const Json::exception&) {
        return std::nullopt;
    }
}

Json toJson(const MorphDocument& document) {
    Json info = Json::array();
    // Empty fills are left out, which readPart() takes as never filled. The paintPath isn't
    // written, so after a save no document refers to the older painting.
    for (const SavedPart& part : document.info) {
        Json entry{{"savedName", part.savedName}, {"name", part.name}, {"slotName", part.slotName}};
        if (!part.fillColor.empty()) entry["fillColor"] = part.fillColor;
        entry["wh"] = {part.wh.x, part.wh.y};
        info.push_back(std::move(entry));
    }
    return {{"version", version},
            {"info", info},
            {"combination", getCombinationKey(document.character.combinationKey)},
            {"name", document.character.typeName}};
}

// The paintings of the stored document that these files don't replace.
std::vector<std::string> obsoletePaintings(const SavedDrawing& entry,
                                           const std::vector<DocumentFile>& files) {
    // A first save has nothing stored; without this check loadMorphDocument() would log an error
    // for it.
    if (!fileExists(entry.dataDir + fileName)) return {};
    std::vector<std::string> paths;
    // A stored document that can't be loaded yields no paths, so its paintings are left alone.
    for (const SavedPart& part : loadMorphDocument(entry).value_or(MorphDocument()).info)
        if (!part.paintPath.empty() &&
            std::ranges::find(files, part.paintPath, &DocumentFile::name) == files.end())
            paths.push_back(entry.dataDir + part.paintPath);
    return paths;
}

}  // namespace

std::optional<MorphDocument> loadMorphDocument(const SavedDrawing& entry) {
    // The entry is checked before its folder is read at all.
    const std::optional<Json> json = entry.isSafe() ? Data.loadJson(entry.dataDir + fileName) : std::nullopt;
    const std::optional<MorphDocument> document = json ? readDocument(*json) : std::nullopt;
    if (!document || document->character.combinationKey.empty()) {
        Log.error("there is no valid morph document in " + entry.dataDir);
        return std::nullopt;
    }
    return document->character.isValid() ? document : std::nullopt;
}

void saveMorphDocument(const SavedDrawing& entry, const MorphDocument& document,
                       std::vector<DocumentFile> pictures, std::function<void(bool)> done) {
    Document whole{entry, std::move(pictures)};
    whole.files.push_back({fileName, encodeJson(toJson(document))});
    // Has to be found out before writing, as afterwards the stored document is the new one and its
    // paintPaths are gone.
    const std::vector<std::string> obsolete = obsoletePaintings(entry, whole.files);
    writeDocument(std::move(whole), [obsolete, done = std::move(done)](bool isSafe) {
        // After a failed save the stored document may still need its old paintings, so they are
        // kept.
        if (isSafe) std::ranges::for_each(obsolete, deferDeletion);
        done(isSafe);
    });
}

}  // namespace ruxi::morphing
