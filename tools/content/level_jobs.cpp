#include "level_jobs.h"

#include <algorithm>

#include "engine/files/property_list.h"
#include "level_compiler.h"
#include "pictures.h"

namespace fs = std::filesystem;

namespace content {

namespace {

constexpr struct {
    const char *sources, *outputs;
    bool holdsSections;
} kDocumentFolders[] = {{"", "road", true},
                        {"ui", "road/ui", false},
                        {"trials", "trials", false},
                        {"scenery", "road", false},
                        {"background", "background", false}};

std::vector<fs::path> filesIn(const fs::path& folder, const char* extension) {
    std::vector<fs::path> files;
    if (!fs::exists(folder)) return files;
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == extension) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

Job sheetJob(const std::shared_ptr<const Kit>& kit, const fs::path& folder,
             const std::shared_ptr<const HouseStyle>& style) {
    const fs::path picture = folder / (kit->name + ".png"), document = folder / (kit->name + ".pshs");
    const std::string text = ruxi::writePropertyList(kit->sheetDocument());
    return {.name = "levels/" + kit->name + ".svg",
            .sources = {kit->drawing.path()},
            .settings = style->css + text,
            .outputs = {picture, document},
            .run = [=] {
                writePicture(kit->paint(*style), picture);
                writeFile(document, text);
                std::vector<std::string> faults = kit->drawing.faults(*style);
                for (const Group& group : kit->drawing.groups())
                    std::ranges::move(edgeFaults(kit->drawing, group, *style), std::back_inserter(faults));
                if (!faults.empty()) throw Faults(std::move(faults));
            }};
}

// Compiling takes a moment, and its result is the best test of whether anything has changed.
Job documentJob(const std::string& name, const fs::path& source, const std::vector<fs::path>& outputs,
                const Kits& kits, bool isSection) {
    try {
        const CompiledLevel level = compileLevel(Json::parse(readFile(source), nullptr, true, true), kits);
        if (isSection) checkSection(source.stem(), level.sprites);
        const std::string text = ruxi::writePropertyList(level.document);
        return {.name = name, .settings = text, .outputs = outputs, .run = [=] {
                    for (const fs::path& output : outputs) writeFile(output, text);
                }};
    } catch (const std::exception& error) {
        return unreadable(name, source.string() + ": " + error.what());
    }
}

}  // namespace

std::vector<Job> levelJobs(const fs::path& contentDir, const fs::path& resourceDir,
                           const std::shared_ptr<const HouseStyle>& style) {
    const fs::path from = contentDir / "levels", to = resourceDir / "assets/levels";
    const auto kits = std::make_shared<Kits>();
    std::vector<Job> jobs;
    for (const fs::path& svg : filesIn(from, ".svg")) {
        try {
            const Kit& kit = kits->emplace(svg.stem(), svg).first->second;
            jobs.push_back(sheetJob({kits, &kit}, to / "road/sprites", style));
        } catch (const std::exception& error) {
            throw std::runtime_error(svg.string() + ": " + error.what());
        }
    }
    for (const auto& [sources, outputs, isSection] : kDocumentFolders)
        for (const fs::path& source : filesIn(from / sources, ".json"))
            jobs.push_back(documentJob(source.lexically_relative(contentDir), source,
                                       {to / outputs / source.filename().replace_extension(".plhs")}, *kits,
                                       isSection));
    return jobs;
}

}  // namespace content
