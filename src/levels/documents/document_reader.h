#pragma once

#include "levels/documents/infos.h"

// The one place where the texts of documents are checked. What is missing or makes no sense gives
// a console line and a neutral value.

namespace ruxi::levels {

// Nothing for a text that the level editor has not written.
std::optional<LevelDocument> readLevelDocument(std::string_view text);
// `name` is what the document's sprites and animations will know it by.
SheetDocument readSheetDocument(std::string_view text, const std::string& name);

}  // namespace ruxi::levels
