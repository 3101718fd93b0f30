#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/courses/cutout.h"
#include "app/drawings/document_writer.h"

namespace ruxi::spare {

// The "data.json" of a figure that was cut out of paper.
struct FreeMorph {
    std::string roleName;
    CutoutData cutouts;  // all of them exact
};

// Whether that is the name of a role with pictures of its parts, which give the lines to cut along.
bool canBeCutOut(const std::string& roleName);

// Nothing, and a line in the log, for a document that is missing, damaged or of another kind.
std::optional<FreeMorph> loadFreeMorph(const SavedDrawing& entry);
// Writes it with its pictures, as writeDocument() does. `done` tells whether it is safe.
void saveFreeMorph(const SavedDrawing& entry, const FreeMorph& morph, std::vector<DocumentFile> pictures,
                   std::function<void(bool)> done);

}  // namespace ruxi::spare
