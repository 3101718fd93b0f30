#pragma once

#include "devtools/recorder/saved_data_manager.h"

namespace ruxi {

// The character whose course is recorded.
struct RecorderParams {
    int pageNo = 1;  // of the character list
    std::string typeName;
    std::vector<std::string> bonesToDraw;
    std::string name;  // "origin.psd", "1.psd" …
    std::string jsonPath;
    std::optional<recorder::SavedItem> savedItemInfo;  // the course to edit
};

namespace recorder {

// The characters of a role; without a name, of the first one in the catalogue. A course that has lost its
// thumbnail counts as none. Throws for a role that is not in the catalogue.
std::vector<RecorderParams> charactersOf(std::string typeName);

}  // namespace recorder

}  // namespace ruxi
