/*
 * Renders level documents into images and remembers a digest of each document, so that a later run
 * can pass over the unchanged ones. captureLevels chooses the folders, walks the level files and
 * hands each changed one to capture, which loads the level, saves its view as one image and writes
 * the sheet document beside it. A digest is kept for a level that is unchanged or whose two files
 * were both written.
 */
#include "devtools/generators/level_capture.h"

#include "devtools/generators/export.h"
#include "devtools/trials/quiltsheet_template.h"
#include "engine/app/engine.h"
#include "engine/files/digest.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "engine/scene/scenes.h"
#include "levels/documents/load_level.h"
#include "levels/documents/road_folder.h"
#include "lib/graphics/display.h"

namespace ruxi::devtools {

namespace {

constexpr std::string_view levelEnding = ".plhs";
constexpr double largestSide = 4032;

bool capture(const std::string& levelName, const levels::VandemapSettings& settings) {
    const Ref<levels::VandemapLoader> piece = levels::loadLevel(levelName, {.settings = settings});
    if (!piece) return false;
    const Bounds bounds = piece->view()->contentBounds();
    // The same factor goes to the image and to the sheet, whose sizes must match the saved pixels.
    // With a fit of 0.5, a content width of 8064 is entered as 4032.
    const double fit =
        getObjectScaleValue({bounds.width(), bounds.height()}, {largestSide, largestSide}, ZoomMode::clamp).x;
    const std::string folder = exportFolder + settings.imagesSubfolder + "/captures";
    // "level2" gives "level2_level2.png", while its sheet is "level2.pshs".
    const std::string image = levelName + "_" + levelName + ".png";
    // The folder has to exist before the image is saved. The level is removed whether or not this
    // works; bounds was copied before that and is still used below.
    const bool isSaved =
        makeFolder(folder) && saveObject(*piece->view(), folder + "/" + image, Folder::documents, fit);
    piece->removeSelf();
    // Written last, so that no sheet is made for an image that could not be saved.
    return isSaved && saveFile(folder + "/" + levelName + ".pshs",
                               captureSheetDocument(levelName, image, fit, roundHalfUp(bounds.width() * fit),
                                                    roundHalfUp(bounds.height() * fit)));
}

}  // namespace

CaptureReport captureLevels(const std::string& roadFolder, Folder folder) {
    const std::string pieces = roadFolder + "/pieces";
    // Levels come from "pieces" if that folder can be listed, even if the list is empty, and
    // otherwise from the road folder itself.
    const levels::VandemapSettings settings{listFolder(pieces, folder) ? pieces : roadFolder,
                                            roadFolder + "/sprites", folder};
    Cache cache(exportFolder + "app/level_test/level_capture_cache.json");
    CaptureReport report;
    for (const std::string& file :
         listFolder(settings.levelsSubfolder, folder, levelEnding).value_or(std::vector<std::string>())) {
        const std::string digest = md5(readFile(settings.levelsSubfolder + "/" + file, folder).value_or(""));
        const bool hasChanged = cache.hasChanged(file, digest);
        // An unchanged level counts as done without being loaded. The ending is cut by length,
        // which fits because the listing was filtered by it: "level2.plhs" becomes "level2".
        const bool isDone =
            !hasChanged || capture(file.substr(0, file.size() - levelEnding.size()), settings);
        if (isDone) cache.keep(file, digest);
        if (hasChanged) (isDone ? report.captured : report.failed).push_back(file);
    }
    // Also after failures alone: their images may be newer than the digests that were stored for them.
    const bool hasTried = !report.captured.empty() || !report.failed.empty();
    // A cache that cannot be saved is listed under its own file name, so an entry of failed need
    // not be a level.
    if (hasTried && !cache.save()) report.failed.push_back(cache.filename);
    return report;
}

void CaptureLevels::init(const std::any&) {
    // Without a previous scene the program was started for this. The exit is requested before the
    // work, because captureLevels may throw and leave the rest of this method undone.
    if (scenes().previousName().empty()) engine().exit();  // after this tick, whatever happens
    const CaptureReport report = captureLevels(levels::roadFolder());
    for (const std::string& file : report.failed) reportError("Could not capture " + file);
    if (report.failed.empty()) log(report.captured.empty() ? "No level changed!" : "Gen capture success!");
}

}  // namespace ruxi::devtools
