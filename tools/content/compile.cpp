#include "compile.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "build.h"
#include "contact.h"
#include "generated.h"
#include "layouts.h"
#include "needed.h"
#include "pictures.h"
#include "sounds.h"
#include "stickers.h"
#include "version.h"

namespace fs = std::filesystem;

namespace content {

namespace {

std::vector<Job> allJobs(const fs::path& source, const fs::path& target) {
    const auto style = std::make_shared<const HouseStyle>(source / "house.css");
    std::vector<Job> all;
    const auto add = [&](const std::string& name, const std::string& code, const auto& list) {
        std::vector<Job> jobs;
        try {
            jobs = list();
        } catch (const std::exception& error) {
            jobs = {unreadable(name, error.what())};
        }
        for (Job& job : jobs) {
            job.settings += code;
            all.push_back(std::move(job));
        }
    };
    const std::string pictures = std::string(pictureCode) + LIBRSVG_VERSION;
    add("images", pictures, [&] { return pictureJobs(source, target, style); });
    add("layouts", pictures, [&] { return layoutJobs(source, target, style); });
    add("stickers", pictures, [&] { return stickerJobs(source, target, style); });
    add("images/generated.json", pictures, [&] { return generatedJobs(source, target); });
    add("sounds", soundCode, [&] { return soundJobs(source, target); });
    return all;
}

// The program takes the size of every picture from this table, and a picture without a row does not exist for
// it.
void writeSizes(const std::vector<fs::path>& files, const fs::path& target) {
    std::map<std::string, Size> sizes;
    for (const fs::path& file : files)
        if (file.extension() == ".png" || file.extension() == ".jpg")
            sizes[file.lexically_relative(target).generic_string()] = pictureSize(file);
    std::string text = "{";
    for (const auto& [path, size] : sizes) {
        text += text.size() > 1 ? ",\n" : "\n";
        text += nlohmann::json(path).dump() + ": [" + std::to_string(size.width) + ", " +
                std::to_string(size.height) + "]";
    }
    writeFile(target / "assets/image_info.json", text + "\n}\n");
}

}  // namespace

bool compile(const Options& options, std::ostream& out) {
    // However the folders were named, the same files have the same names.
    const fs::path source = fs::weakly_canonical(options.source),
                   target = fs::weakly_canonical(options.target);
    const Lock lock(target.string() + ".lock");
    std::vector<Job> jobs = allJobs(source, target);
    std::erase_if(jobs, [&](const Job& job) { return job.name.find(options.only) == std::string::npos; });

    const bool whole = options.only.empty();
    BuildResult result = build(jobs, target.string() + ".stamps", whole);
    if (result.changed || !fs::exists(target / "assets/image_info.json")) writeSizes(result.files, target);

    std::vector<std::string> problems = std::move(result.faults);
    if (whole)
        std::ranges::move(missingFiles(source.parent_path() / "tools/content/needed.txt", target),
                          std::back_inserter(problems));
    for (const std::string& problem : problems) out << "content: " << problem << "\n";
    if (!options.contact.empty()) writeContactSheets(jobs, options.contact);
    return problems.empty() || options.partial;
}

}  // namespace content
