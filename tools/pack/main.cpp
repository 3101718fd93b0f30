// Packs a resource folder for a release: everything into one archive but the
// sounds, which stay files. The program uses such a folder like a loose one.
// All but the tiniest pictures get a palette, where that can't be seen.
//
//     ruxi-pack build/resources release/resources [settings.json]
//
// With the archiveKey of the settings the archive is enciphered; the program then
// needs the same settings.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <vector>

#include "engine/base/error.h"
#include "engine/files/archive.h"
#include "lib/config/settings.h"
#include "palette.h"

namespace fs = std::filesystem;

namespace {

const char* const sounds = "assets/audios";
constexpr std::size_t smallestShrunk = 4'000;  // bytes

std::vector<std::string> namesBelow(const fs::path& folder) {
    std::vector<std::string> names;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            names.push_back(entry.path().lexically_relative(folder).generic_string());
    std::ranges::sort(names);
    return names;
}

std::string packedBytes(const fs::path& folder, const std::string& name) {
    std::ifstream file(folder / name, std::ios::binary);
    if (!file) throw ruxi::ProgramError("cannot read " + name);
    const std::string bytes(std::istreambuf_iterator<char>(file), {});
    // Tips and masks are read as numbers, and stay exact.
    const bool isData = name.find("/brushes/") != name.npos || name.ends_with("mask.png");
    if (!name.ends_with(".png") || isData || bytes.size() < smallestShrunk) return bytes;
    return ruxi::pack::withPalette(bytes).value_or(bytes);
}

void pack(const fs::path& from, const fs::path& to, const std::string& key) {
    const std::vector<std::string> names = namesBelow(from);
    fs::create_directories(to / sounds);
    ruxi::ArchiveWriter archive(to / "data.bin", {.key = key.empty() ? std::nullopt : std::optional(key)});
    for (const std::string& name : names)
        if (!name.starts_with(std::string(sounds) + "/")) archive.add(name, packedBytes(from, name));
    fs::copy(from / sounds, to / sounds, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    if (!archive.finish()) throw ruxi::ProgramError("cannot write the archive");
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3 || count > 4) {
        ruxi::logLine("ruxi-pack FROM TO [SETTINGS]");
        return 2;
    }
    const auto settings = count == 4 ? ruxi::readSettings(arguments[3]) : ruxi::Settings();
    if (!settings) return 2;
    try {
        pack(arguments[1], arguments[2], settings->archiveKey);
    } catch (const std::exception& error) {
        ruxi::logLine(error.what());
        return 1;
    }
    return 0;
}
