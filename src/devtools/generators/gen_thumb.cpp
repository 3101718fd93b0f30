/*
 * Turns object templates into small picture files: the source picture is worked out from the
 * template, loaded from the resource folder, scaled and saved below the export folder in the
 * documents folder. genThumbs gathers the target paths in two lists, written and failed. GenThumb
 * runs it over the whole object list and then loads the written files back for its grid, so the
 * screen shows what was really saved.
 */
#include "devtools/generators/gen_thumb.h"

#include "engine/display/capture.h"
#include "engine/files/listing.h"
#include "lib/graphics/display.h"
#include "lib/system/path_info.h"
#include "lib/system/screen.h"

namespace ruxi::devtools {

namespace {

constexpr Vec2 thumbnailSize{320, 320};

// An object described by a layout has its picture beside it: "a/b/layout.json" leads to
// "a/b/images/body.png". Any other file is taken as the picture itself.
std::string bodyOf(const ObjectTemplate& object) {
    const PathInfo path = pathinfo(object.file);
    return path.filename == "layout.json" ? path.dirname + "images/body.png" : object.file;
}

bool shrink(const std::string& source, const std::string& target) {
    const Ref<Image> body = createImageFromFile(source, Folder::resource);
    if (!body) return false;
    // One factor serves both directions, so the proportions stay.
    const double scale = getObjectScaleValue({body->width(), body->height()}, thumbnailSize).x;
    const bool isSaved =
        makeFolder(pathinfo(target).dirname) && saveObject(*body, target, Folder::documents, scale);
    // Also reached after a failed save, because the result is held in isSaved first.
    body->removeSelf();
    return isSaved;
}

}  // namespace

ExportReport genThumbs(const std::vector<ObjectTemplate>& templates) {
    ExportReport report;
    for (const ObjectTemplate& object : templates) {
        const std::string source = bodyOf(object), target = exportFolder + object.thumbFile;
        logLine(source + " " + target);
        (shrink(source, target) ? report.written : report.failed).push_back(target);
    }
    return report;
}

void GenThumb::init(const std::any&) {
    const ExportReport report = genThumbs(objectsList());
    showThumbnails(report.written);
    for (const std::string& file : report.failed) log("Failed: " + file);
    log(std::to_string(report.written.size()) + " written", std::to_string(report.failed.size()) + " failed");
}

void GenThumb::showThumbnails(const std::vector<std::string>& files) {
    constexpr int columns = 5;
    constexpr double spacing = 280, scale = 0.75, top = 420;
    for (const std::string& file : files) {
        const Ref<Image> image = createImageFromFile(file, Folder::documents);
        if (!image) continue;
        // Counted before the insertion, so a file that cannot be loaded leaves no gap. Number 7 is
        // column 2 of row 1: x is CX, y is T + 700.
        const int number = layer().count();
        layer().insert(image);
        image->scale(scale, scale);
        image->x = screen().CX + (number % columns - columns / 2) * spacing;
        image->y = screen().T + top + number / columns * spacing;
    }
}

}  // namespace ruxi::devtools
