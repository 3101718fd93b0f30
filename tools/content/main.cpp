// Compiles content/ into the resource folder. See README.md.

#include <iostream>
#include <optional>
#include <vector>

#include "compile.h"

namespace {

constexpr const char* kUsage =
    "ruxi-content CONTENT RESOURCES [--partial] [--only PATTERN] [--contact DIR]\n"
    "  --partial         report missing and faulty artwork, but succeed\n"
    "  --only PATTERN    only sources whose path below CONTENT contains PATTERN\n"
    "  --contact DIR     also write contact sheets, one picture for each source\n";

std::optional<content::Options> parse(int argc, char** argv) {
    content::Options options;
    std::vector<std::string> folders;
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (word == "--partial")
            options.partial = true;
        else if (word == "--only" && i + 1 < argc)
            options.only = argv[++i];
        else if (word == "--contact" && i + 1 < argc)
            options.contact = argv[++i];
        else if (word.starts_with("--"))
            return std::nullopt;
        else
            folders.push_back(word);
    }
    if (folders.size() != 2) return std::nullopt;
    options.source = folders[0];
    options.target = folders[1];
    return options;
}

}  // namespace

int main(int argc, char** argv) {
    const std::optional<content::Options> options = parse(argc, argv);
    if (!options) {
        std::cerr << kUsage;
        return 2;
    }
    try {
        return content::compile(*options, std::cerr) ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << "content: " << error.what() << "\n";
        return 1;
    }
}
