/*
 * Converts a cut-out figure to and from its JSON document. Loading runs from the entry's safety
 * check through the JSON to readMorph(), and a failure at any stage ends as an empty result with
 * one line in the log. Saving adds the JSON to the pictures and passes everything to
 * writeDocument() as one document. canBeCutOut() guards reading as well as the making of new
 * figures, so a stored role name has to pass the same test.
 */
#include "spare/free_morphing/free_document.h"

#include <algorithm>

#include "engine/display/image.h"
#include "engine/files/file.h"
#include "engine/files/json_member.h"
#include "lib/storage/data_manager.h"
#include "lib/system/logger.h"
#include "lib/system/path_info.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/variants/role_files.h"

namespace ruxi::spare {

namespace {

const std::string fileName = "data.json";
// Written into each document; readMorph() goes by "isFreeMode" and doesn't look at it.
constexpr int version = 1;

// The texture's name is required, while most other members have defaults. A "wh" without exactly
// two numbers becomes a zero size; a restored part measures its own picture anyway.
Cutout readCutout(const Json& json) {
    const std::vector<double> size = strict::numbersOf(json, "wh");
    return {.isAcurrateCut = strict::boolOr(json, "isAcurrateCut", false),
            .textureFile = strict::textOf(json, "textureFile"),
            .offsetX = strict::numberOr(json, "offsetX", 0),
            .offsetY = strict::numberOr(json, "offsetY", 0),
            .wh = size.size() == 2 ? Vec2{size[0], size[1]} : Vec2(),
            .paintPath = strict::textOr(json, "paintPath", "")};
}

std::optional<FreeMorph> readMorph(const Json& json, const std::string& dataDir) {
    try {
        FreeMorph morph{strict::textOf(json, "name"), {dataDir}};
        if (!strict::boolOr(json, "isFreeMode", false) || !canBeCutOut(morph.roleName)) return std::nullopt;
        for (const auto& [slotName, record] : memberOf(json, "dict").items())
            morph.cutouts.dict[slotName] = readCutout(record);
        return morph;
    } catch (const Json::exception&) {
        return std::nullopt;
    }
}

Json toJson(const FreeMorph& morph) {
    // An explicit object, so that a figure without parts is written as {} and not as null.
    Json dict = Json::object();
    // Lists of pairs that start with a string become JSON objects, while the two numbers of "wh"
    // become an array, which is the form readCutout() expects.
    for (const auto& [slotName, cutout] : morph.cutouts.dict)
        dict[slotName] = {{"isAcurrateCut", cutout.isAcurrateCut},
                          {"textureFile", cutout.textureFile},
                          {"offsetX", cutout.offsetX},
                          {"offsetY", cutout.offsetY},
                          {"wh", {cutout.wh.x, cutout.wh.y}},
                          {"paintPath", cutout.paintPath}};
    return {{"version", version}, {"isFreeMode", true}, {"name", morph.roleName}, {"dict", dict}};
}

}  // namespace

bool canBeCutOut(const std::string& roleName) {
    const std::string file = roleFolder(roleName) + "/export/skeleton.json";
    // The bare name is tested first, so a name containing a path never reaches the file check.
    if (!isBareName(roleName) || !fileExists(file, Folder::resource)) return false;
    const Json skeleton = loadSkeletonDocument(file);
    // A single slot with a recorded picture is enough. Slots are matched by their attachment's
    // name, which is also the picture's file name.
    return std::ranges::any_of(memberOf(skeleton, "slots"), [&roleName](const Json& slot) {
        return recordedSize(roleFolder(roleName) + "/images/" + strict::textOr(slot, "attachment", "") +
                            ".png")
            .has_value();
    });
}

std::optional<FreeMorph> loadFreeMorph(const SavedDrawing& entry) {
    // An entry that isn't safe is never read.
    const std::optional<Json> json = entry.isSafe() ? Data.loadJson(entry.dataDir + fileName) : std::nullopt;
    std::optional<FreeMorph> morph = json ? readMorph(*json, entry.dataDir) : std::nullopt;
    if (!morph) Log.error("there is no valid free morph in " + entry.dataDir);
    return morph;
}

void saveFreeMorph(const SavedDrawing& entry, const FreeMorph& morph, std::vector<DocumentFile> pictures,
                   std::function<void(bool)> done) {
    Document whole{entry, std::move(pictures)};
    // The JSON carries the paintPath of each part, so the pictures passed in must use those same
    // names.
    whole.files.push_back({fileName, encodeJson(toJson(morph))});
    writeDocument(std::move(whole), std::move(done));
}

}  // namespace ruxi::spare
