#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/courses/character.h"
#include "app/drawings/document_writer.h"

namespace ruxi::morphing {

// What a morph document keeps of one painted part.
struct SavedPart {
    std::string savedName;  // its painting is this and ".png"
    std::string name, slotName;
    std::string fillColor;  // a texture's name; empty: never filled
    Vec2 wh;                // of the painting
    std::string paintPath;  // only read: a painting of older documents, deleted by the next save
};

// The "data.json" of a character that was put together and painted.
struct MorphDocument {
    Character character;
    std::vector<SavedPart> info;
};

// Nothing, and a line in the log, for a document that is missing, damaged or of an unknown character.
// Names of files in the result are bare, and textures are known; others are dropped.
std::optional<MorphDocument> loadMorphDocument(const SavedDrawing& entry);

// Writes it with its pictures, as writeDocument() does. `done` tells whether it is safe.
void saveMorphDocument(const SavedDrawing& entry, const MorphDocument& document,
                       std::vector<DocumentFile> pictures, std::function<void(bool)> done);

}  // namespace ruxi::morphing
