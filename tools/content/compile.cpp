/*
 * Turns the content folder into the resource folder, one stage at a time. runStage reads the
 * command line and hands the options to compile, which takes a lock, asks the stage for its jobs,
 * drops those that --only leaves out, and lets build do the work. Afterwards it renews the table
 * of picture sizes, looks for needed files and prints the problems. Contact sheets come last
 * because they show the finished files.
 */
#include "compile.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>

#include "build.h"
#include "car.h"
#include "contact.h"
#include "exports.h"
#include "generated.h"
#include "layouts.h"
#include "level_jobs.h"
#include "matching.h"
#include "movies.h"
#include "needed.h"
#include "patterns.h"
#include "pictures.h"
#include "sounds.h"
#include "stickers.h"
#include "templates.h"
#include "texts.h"
#include "version.h"

namespace fs = std::filesystem;

namespace content {

namespace {

// Asks each kind of content for its jobs. The style is read once and shared by pointer, so jobs
// can keep it after this function returns.
std::vector<Job> allJobs(const fs::path& source, const fs::path& target) {
    const auto style = std::make_shared<const HouseStyle>(source / "house.css");
    std::vector<Job> all;
    const auto add = [&](const std::string& name, const std::string& code, const auto& list) {
        std::vector<Job> jobs;
        try {
            jobs = list();
        } catch (const std::exception& error) {
            // A list that throws becomes a single job carrying the message, so the other kinds are
            // still listed.
            jobs = {unreadable(name, error.what())};
        }
        for (Job& job : jobs) {
            // The code joins the job's settings, so another librsvg version gives picture jobs
            // different settings even where the sources are the same.
            job.settings += code;
            all.push_back(std::move(job));
        }
    };
    const std::string pictures = std::string(pictureCode) + LIBRSVG_VERSION;
    add("images", pictures, [&] { return pictureJobs(source, target, style); });
    add("layouts", pictures, [&] { return layoutJobs(source, target, style); });
    add("stickers", pictures, [&] { return stickerJobs(source, target, style); });
    add("car", pictures, [&] { return carJobs(source, target, style); });
    add("templates", pictures, [&] { return templateJobs(source, target, style); });
    add("patterns.svg", pictures, [&] { return patternJobs(source, target, style); });
    add("matching.svg", pictures, [&] { return matchingJobs(source, target, style); });
    add("images/generated.json", pictures, [&] { return generatedJobs(source, target); });
    add("movies", pictures, [&] { return movieJobs(source, target, style); });
    add("exports", "", [&] { return exportJobs(source, target); });
    add("texts", "", [&] { return textJobs(source, target); });
    add("levels", pictures, [&] { return levelJobs(source, target, style); });
    add("sounds", soundCode, [&] { return soundJobs(source, target); });
    return all;
}

// The program takes the size of every picture from this table, and a picture without a row does not exist for
// it.
void writeSizes(const fs::path& target) {
    // The map sorts by path and keeps one row for each, so equal files give equal text whatever
    // order the stamps have.
    std::map<std::string, Size> sizes;
    // Both stamp files are read, because the table also covers pictures recorded under the other
    // stamps.
    for (const char* stamps : {kPictureStamps, kRoleStamps})
        for (const fs::path& file : madeFiles(target.string() + stamps))
            if (file.extension() == ".png" || file.extension() == ".jpg")
                sizes[file.lexically_relative(target).generic_string()] = pictureSize(file);
    // Only the opening brace makes the text one character long, so the first row gets no comma
    // before it.
    std::string text = "{";
    for (const auto& [path, size] : sizes) {
        text += text.size() > 1 ? ",\n" : "\n";
        text += nlohmann::json(path).dump() + ": [" + std::to_string(size.width) + ", " +
                std::to_string(size.height) + "]";
    }
    writeFile(target / "assets/image_info.json", text + "\n}\n");
}

constexpr const char* kUsage =
    "CONTENT RESOURCES [--partial] [--only PATTERN] [--contact DIR]\n"
    "  --partial         report missing and faulty artwork, but succeed\n"
    "  --only PATTERN    only sources whose path below CONTENT contains PATTERN\n"
    "  --contact DIR     also write contact sheets, one picture for each source\n";

// Gives nothing unless exactly two folders remain after the options. An option that lacks its
// value, such as a final --only, falls through to the "--" test and is refused too.
std::optional<Options> parse(int argc, char** argv) {
    Options options;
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

// The extern declaration in the header gives this constant external linkage; a plain const here
// would be private to one translation unit.
const Stage pictureStage{.stamps = kPictureStamps,
                         .jobs = allJobs,
                         .writeSheets = [](const Options& options, const std::vector<Job>& jobs) {
                             writeContactSheets(jobs, options.contact);
                         }};

bool compile(const Options& given, std::ostream& out, const Stage& stage) {
    // However the folders were named, the same files have the same names.
    Options options = given;
    // weakly_canonical also accepts a folder that does not exist yet. The lock and stamp names are
    // built from this path, so two spellings of one folder meet at the same lock.
    options.source = fs::weakly_canonical(given.source);
    options.target = fs::weakly_canonical(given.target);
    const fs::path& target = options.target;
    // Lives until the function returns, so listing, building, the size table and the sheets all
    // happen under it.
    const Lock lock(target.string() + ".lock");
    std::vector<Job> jobs = stage.jobs(options.source, target);
    // An empty pattern is found at position 0 of any name, so without --only nothing is erased.
    std::erase_if(jobs, [&](const Job& job) { return job.name.find(options.only) == std::string::npos; });

    // Tells build whether it sees the complete list of jobs or a selection.
    const bool whole = options.only.empty();
    BuildResult result = build(jobs, target.string() + stage.stamps, whole);
    // A missing table is written even when no job changed anything.
    if (result.changed || !fs::exists(target / "assets/image_info.json")) writeSizes(target);

    std::vector<std::string> problems = std::move(result.faults);
    // Checked only in a whole run. The list is found beside the content folder: for /p/content it
    // is /p/tools/content/needed.txt.
    if (whole)
        std::ranges::move(
            missingFiles(options.source.parent_path() / "tools/content/needed.txt", target, stage.makesRoles),
            std::back_inserter(problems));
    for (const std::string& problem : problems) out << "content: " << problem << "\n";
    if (!options.contact.empty()) stage.writeSheets(options, jobs);
    // --partial changes only the result; the problems have been printed by then.
    return problems.empty() || options.partial;
}

// Returns 2 for a command line it cannot read, 1 for problems or an exception, and 0 otherwise.
// --partial does not cover exceptions: they end in 1 as well.
int runStage(int argc, char** argv, const Stage& stage) {
    const std::optional<Options> options = parse(argc, argv);
    if (!options) {
        std::cerr << argv[0] << " " << kUsage;
        return 2;
    }
    try {
        return compile(*options, std::cerr, stage) ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << "content: " << error.what() << "\n";
        return 1;
    }
}

}  // namespace content
