#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/courses/character.h"
#include "app/drawings/document_writer.h"

namespace ruxi::morphing {

inline const std::string thumbnailFile = "thumb.png";

// What a morph document keeps of one painted part.
struct SavedPart {
    std::string savedName;
    std::string name, slotName;
    std::string fillColor;  // a texture's name; empty: never filled
    Vec2 wh;                // of the painting
    std::string paintPath;  // only read: a painting of older documents, deleted by the next save

    std::string paintingFile() const { return savedName + ".png"; }
};

// The "data.json" of a character that was put together and painted.
struct MorphDocument {
    Character character;
    std::vector<SavedPart> info;
};

// Nothing, and a line in the log, for a document that is missing, damaged or of an unknown character.
// Names of files in the result are bare, no two pictures share one, and textures are known; others are
// dropped.
std::optional<MorphDocument> loadMorphDocument(const SavedDrawing& entry);

// Writes it with its pictures, as writeDocument() does. `done` tells whether it is safe.
void saveMorphDocument(const SavedDrawing& entry, const MorphDocument& document,
                       std::vector<DocumentFile> pictures, std::function<void(bool)> done);

}  // namespace ruxi::morphing
