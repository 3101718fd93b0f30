// Packs a resource folder for a release: everything into one archive but the
// sounds, which stay files. The program uses such a folder like a loose one.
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

namespace fs = std::filesystem;

namespace {

const char* const sounds = "assets/audios";

std::vector<std::string> namesBelow(const fs::path& folder) {
    std::vector<std::string> names;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            names.push_back(entry.path().lexically_relative(folder).generic_string());
    std::ranges::sort(names);
    return names;
}

void pack(const fs::path& from, const fs::path& to, const std::string& key) {
    const std::vector<std::string> names = namesBelow(from);
    fs::create_directories(to / sounds);
    ruxi::ArchiveWriter archive(to / "data.bin", {.key = key.empty() ? std::nullopt : std::optional(key)});
    for (const std::string& name : names) {
        if (name.starts_with(std::string(sounds) + "/")) continue;
        std::ifstream file(from / name, std::ios::binary);
        if (!file) throw ruxi::ProgramError("cannot read " + name);
        archive.add(name, std::string(std::istreambuf_iterator<char>(file), {}));
    }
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
