#pragma once

#include <filesystem>
#include <set>
#include <vector>

#include "engine/files/archive.h"
#include "lib/system/callback.h"

// A developer's tools for archives. They take full paths, and a failure leaves the old archive as it was.
namespace ruxi::spare {

struct ArchiveRecipe {
    std::filesystem::path baseDir, output = "data.bin";
    ArchiveOptions options;
    std::optional<std::vector<std::string>> fileList;  // below `baseDir`; nothing: all that the filters pass
    std::set<std::string> include;                     // what follows the first "." of a file's name
    std::function<bool(const std::filesystem::path&)> excludeCheck;  // with `include`: true skips the file
    std::set<std::string> exclude;                                   // without it: what follows the last "."
    bool noOverwriteAlert = false;
    Callback<bool> onComplete;  // whether it was built
};

// Asks before it replaces a file.
void buildArchive(ArchiveRecipe recipe);

// No archive tells whether it is enciphered, so the caller says it: with its key, or with std::nullopt for
// a plain one. False for a name that it has already or cannot hold, and for a key that is not its own.
// Open it again to see the new entry.
bool appendData(const std::string& archive, const std::string& name, std::string_view bytes,
                const std::optional<std::string>& key,
                const std::string& signature = ArchiveOptions().signature);
bool appendFileTo(const std::string& archive, const std::string& name, const std::filesystem::path& file,
                  const std::optional<std::string>& key,
                  const std::string& signature = ArchiveOptions().signature);

// Writes an entry into a folder, under the last part of its name. Out of an archive that was opened
// without its key it comes as it is stored.
bool extract(const Archive& archive, const std::string& name, const std::filesystem::path& folder);

}  // namespace ruxi::spare
