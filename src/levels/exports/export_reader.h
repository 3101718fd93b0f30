#pragma once

#include "engine/files/json.h"
#include "levels/exports/records.h"

namespace ruxi::levels {

// Checks a scene export and returns its root. Whatever is wrong with it is a
// ProgramError that names `source` and the record.
GroupRecord readExport(const Json& document, const std::string& source);
// The same from a file.
GroupRecord readExportFile(const std::string& path, Folder folder = Folder::resource);

}  // namespace ruxi::levels
