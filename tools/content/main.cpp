// Compiles content/ into the resource folder. See README.md.

#include <algorithm>
#include <filesystem>
#include <iostream>
#include <optional>

#include "build.h"
#include "contact.h"
#include "generated.h"
#include "layouts.h"
#include "pictures.h"
#include "stickers.h"
#ifdef CONTENT_SOUNDS
#include "sounds.h"
#endif

namespace fs = std::filesystem;

namespace {

constexpr const char* kUsage =
    "ruxi-content CONTENT RESOURCES [--partial] [--only PATTERN] [--contact DIR]\n"
    "  --partial         report missing and faulty artwork, but succeed\n"
    "  --only PATTERN    only sources whose path below CONTENT contains PATTERN\n"
    "  --contact DIR     also write contact sheets, one picture for each source\n";

struct Options {
    std::vector<fs::path> folders;
    bool partial = false;
    std::string only;
    fs::path contact;
};

std::optional<Options> parse(int argc, char** argv) {
    Options options;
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
            options.folders.push_back(word);
    }
    if (options.folders.size() != 2) return std::nullopt;
    return options;
}

int run(const Options& options) {
    const fs::path source = options.folders[0], target = options.folders[1].lexically_normal();
    const content::Lock lock(target.string() + ".lock");
    const auto style = std::make_shared<const content::HouseStyle>(source / "house.css");

    std::vector<content::Job> jobs = content::pictureJobs(source, target, style);
    std::ranges::move(content::layoutJobs(source, target, style), std::back_inserter(jobs));
    std::ranges::move(content::stickerJobs(source, target, style), std::back_inserter(jobs));
    std::ranges::move(content::generatedJobs(source, target), std::back_inserter(jobs));
#ifdef CONTENT_SOUNDS
    std::ranges::move(content::soundJobs(source, target), std::back_inserter(jobs));
#endif
    std::erase_if(jobs,
                  [&](const content::Job& job) { return job.name.find(options.only) == std::string::npos; });

    const content::BuildResult result =
        content::build(jobs, target.string() + ".stamps", options.only.empty());
    for (const std::string& fault : result.faults) std::cerr << fault << "\n";
    if (!options.contact.empty()) content::writeContactSheets(jobs, options.contact);
    return result.faults.empty() || options.partial ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
    const std::optional<Options> options = parse(argc, argv);
    if (!options) {
        std::cerr << kUsage;
        return 2;
    }
    try {
        return run(*options);
    } catch (const std::exception& error) {
        std::cerr << "content: " << error.what() << "\n";
        return 1;
    }
}
