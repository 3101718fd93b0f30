#pragma once

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "app/drawings/saved_drawings.h"
#include "engine/display/capture.h"

namespace ruxi {

// A picture on which nothing was painted.
struct BlankPicture {
    int width = 0, height = 0;
};

struct DocumentFile {
    std::string name;  // without a folder
    // Bytes, or a picture that becomes a PNG. A picture that could not be captured fails the save.
    std::variant<std::string, std::optional<Pixels>, BlankPicture> content;
};

// What a canvas shows. Nothing is read from an empty one: its tens of MB would only hold up the child.
DocumentFile pictureFile(std::string name, CanvasTexture& canvas);

// All that one folder of the gallery holds: a drawing, a download, a car.
struct Document {
    SavedDrawing entry;  // SavedDrawing::makeNew(), or one to write over
    std::vector<DocumentFile> files;
    bool isSigned = false;  // adds "check.sign": the digests of the files, in their order
};

// Writes the folder on a worker thread, puts it in the place of the old one in one step,
// and then makes it the newest in the list. A crash or a failure leaves the old folder or the
// new one, whole. Other files of the old folder are kept.
//
// `done` tells whether all is safe. It comes in a later tick, also when the screen has been left;
// finishFileWork() waits for it. Start a second document there, not earlier: the main thread would have to
// wait for the first.
void writeDocument(Document document, std::function<void(bool)> done);

}  // namespace ruxi
