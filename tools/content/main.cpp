// Compiles content/ into the resource folder. See README.md.

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <iostream>
#include <optional>

#include "build.h"
#include "contact.h"
#include "pictures.h"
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

void writeContacts(const std::vector<content::Job>& jobs, const fs::path& folder) {
    for (const content::Job& job : jobs) {
        std::vector<content::ContactPicture> pictures;
        for (const fs::path& output : job.outputs) {
            if (!fs::exists(output) || (output.extension() != ".png" && output.extension() != ".jpg"))
                continue;
            const auto marks = job.marks.find(output);
            pictures.push_back(
                {output, output.stem(), marks == job.marks.end() ? std::set<std::string>{} : marks->second});
        }
        if (pictures.empty()) continue;
        std::string name = fs::path(job.name).replace_extension().string();
        std::ranges::replace(name, '/', '-');
        writeContactSheet(pictures, job.name, folder / (name + ".png"));
        std::cout << (folder / (name + ".png")).string() << "\n";
    }
}

int run(const Options& options) {
    const fs::path source = options.folders[0], target = options.folders[1].lexically_normal();
    const content::Lock lock(target.string() + ".lock");
    const auto style = std::make_shared<const content::HouseStyle>(source / "house.css");

    std::vector<content::Job> jobs = content::pictureJobs(source, target, style);
#ifdef CONTENT_SOUNDS
    std::ranges::move(content::soundJobs(source, target), std::back_inserter(jobs));
#endif
    std::erase_if(jobs,
                  [&](const content::Job& job) { return job.name.find(options.only) == std::string::npos; });

    const content::BuildResult result =
        content::build(jobs, target.string() + ".stamps", options.only.empty());
    for (const std::string& fault : result.faults) std::cerr << fault << "\n";
    if (!options.contact.empty()) writeContacts(jobs, options.contact);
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
