/*
 * Packs files into an archive, adds single entries to one and takes entries out. buildArchive()
 * settles whether the output may be replaced; build() then gets the names from filesOf(), reads
 * the files one after another and hands them to an ArchiveWriter. The archive is completed by
 * finish(), which build() reaches only when each file was read and added.
 */
#include "spare/archive/archive_tools.h"

#include <fcntl.h>

#include <algorithm>

#include "engine/base/error.h"
#include "engine/dialogs/alert.h"
#include "engine/files/folders.h"

namespace ruxi::spare {

namespace {

namespace fs = std::filesystem;

std::optional<std::string> readWhole(const fs::path& path) {
    // Without O_NONBLOCK, opening a named pipe that has no writer would hang here.
    const Descriptor file(path.string(), O_RDONLY | O_NONBLOCK);
    const std::optional<std::uint64_t> size = file.size();
    return size ? file.read(0, *size) : std::nullopt;
}

bool fitsAnArchive(const std::string& name) {
    return !name.empty() && isSafeName(name) && name.find('\n') == std::string::npos;
}

// For "a.tar.gz" `include` is asked for "tar.gz", but `exclude` for "gz". A name without a dot
// counts as the empty ending, which either set may contain.
bool passes(const ArchiveRecipe& recipe, const fs::path& path) {
    const std::string name = path.filename().string();
    const auto after = [&](std::size_t dot) { return dot == std::string::npos ? "" : name.substr(dot + 1); };
    if (recipe.include.empty()) return !recipe.exclude.contains(after(name.rfind('.')));
    return recipe.include.contains(after(name.find('.'))) &&
           !(recipe.excludeCheck && recipe.excludeCheck(path));
}

std::optional<std::vector<std::string>> filesOf(const ArchiveRecipe& recipe) {
    // A given list is used as it stands: neither filtered nor sorted.
    if (recipe.fileList) return recipe.fileList;
    std::vector<std::string> names;
    std::error_code error, ignored;
    // The overloads with an error code don't throw. A failure to read a folder ends the loop and
    // is told apart from the normal end below.
    for (fs::recursive_directory_iterator entry(recipe.baseDir, error), end; !error && entry != end;
         entry.increment(error)) {
        const fs::path& path = entry->path();
        // The output may lie below `baseDir` and must not be packed into itself. Errors about a
        // single entry go to `ignored`, so they don't stop the walk.
        if (entry->is_regular_file(ignored) && passes(recipe, path) &&
            !fs::equivalent(path, recipe.output, ignored))
            names.push_back(path.lexically_relative(recipe.baseDir).string());
    }
    if (error) return std::nullopt;
    // Folders are listed in no fixed order; sorting gives the same files the same order each time.
    std::ranges::sort(names);
    return names;
}

bool build(const ArchiveRecipe& recipe) {
    const auto names = filesOf(recipe);
    if (!names) return false;
    ArchiveWriter writer(recipe.output.string(), recipe.options);
    for (const std::string& name : *names) {
        const auto bytes = fitsAnArchive(name) ? readWhole(recipe.baseDir / name) : std::nullopt;
        if (!bytes || !writer.add(name, *bytes)) return false;
    }
    return writer.finish();
}

}  // namespace

// `onComplete` runs before this returns if nothing has to be asked, and otherwise when the dialog
// is answered. It gets false for "Cancel" and for a dialog closed without an answer.
void buildArchive(ArchiveRecipe recipe) {
    if (recipe.baseDir.empty()) throw ProgramError("Parameter 'baseDir' must be provided.");
    std::error_code ignored;
    if (recipe.noOverwriteAlert || !fs::exists(recipe.output, ignored))
        return recipe.onComplete(build(recipe));
    showAlert(
        {.title = "BinaryArchiveModule",
         .message = "File '" + recipe.output.filename().string() + "' already exists.",
         .buttons = {"Overwrite", "Cancel"},
         .onAnswer = [recipe](std::optional<int> button) { recipe.onComplete(button == 0 && build(recipe)); },
         .greenButton = 0});
}

// Readers map the file, so it is replaced as a whole. The old entries are copied as they are stored.
bool appendData(const std::string& archive, const std::string& name, std::string_view bytes,
                const std::optional<std::string>& key, const std::string& signature) {
    // No key is set here, so old entries are read and written back as stored and are not
    // enciphered twice.
    const ArchiveOptions stored{.signature = signature};
    const std::optional<Archive> old = Archive::open(archive, stored);
    if (!old || old->has(name)) return false;
    const std::vector<std::string> names = old->names();
    // The old names are checked too, since all of them are written again.
    if (!fitsAnArchive(name) || !std::ranges::all_of(names, fitsAnArchive)) return false;
    std::string payload(bytes);
    if (key) {
        const Cipher cipher(*key);
        // Under another key than the rest, the new entry could never be read with them.
        if (!names.empty() && !cipher.decipher(*old->read(names.front()))) return false;
        payload = cipher.encipher(bytes);
    }
    ArchiveWriter writer(archive, stored);
    for (const std::string& entry : names) writer.add(entry, *old->read(entry));
    writer.add(name, payload);
    return writer.finish();
}

bool appendFileTo(const std::string& archive, const std::string& name, const fs::path& file,
                  const std::optional<std::string>& key, const std::string& signature) {
    const std::optional<std::string> bytes = readWhole(file);
    return bytes && appendData(archive, name, *bytes, key, signature);
}

// Only the last part of the name is kept: "a/b.png" and "c/b.png" both become "b.png", and the
// later one replaces the earlier. The folder must exist, because O_CREAT makes files only.
bool extract(const Archive& archive, const std::string& name, const fs::path& folder) {
    const std::optional<std::string> bytes = archive.read(name);
    if (!bytes) return false;
    Descriptor file((folder / fs::path(name).filename()).string(), O_WRONLY | O_CREAT | O_TRUNC);
    // Some write errors show up only on closing, so its result counts as well.
    return file.write(*bytes) && file.close();
}

}  // namespace ruxi::spare
