/*
 * Makes one job for each motif of the pattern drawing, which writes it in all colourings as a
 * large sheet of repeated tiles and as a small single tile. The drawing and the table are read
 * while the jobs are made; rendering and the check of the edges wait until a job runs. Drawing and
 * style are shared pointers that the jobs hold on to.
 */
#include "patterns.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "pictures.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {

namespace {

// A tile in the large sheet is 1024 / 4 = 256 pixels wide, a multiple of 16 as jpegBytes asks of
// its repeat.
constexpr int kPatternSize = 1024, kTilesAcross = 4, kPatternThumbnail = 192;

// Rules that give the four parts of a pattern their colours, as areas and as lines.
std::string colouringRules(const json& colouring, const HouseStyle& style) {
    std::string css;
    for (const char* part : {"ground", "motif", "pale", "spark"}) {
        const std::string colour = style.fill(colouring.at(part));
        css += std::string(".") + part + " { fill: " + colour + " } .in-" + part + " { stroke: " + colour +
               " }\n";
    }
    return css;
}

// Repeats the tile from the top left corner; the last one is whole only if size is a multiple of
// the tile's side.
Picture sheetOf(const Picture& tile, int size) {
    Picture sheet(size, size);
    const Pen pen(sheet);
    cairo_set_source_surface(pen, tile.cairo(), 0, 0);
    cairo_pattern_set_extend(cairo_get_source(pen), CAIRO_EXTEND_REPEAT);
    cairo_paint(pen);
    return sheet;
}

}  // namespace

std::vector<Job> patternJobs(const fs::path& contentDir, const fs::path& resourceDir,
                             const std::shared_ptr<const HouseStyle>& style) {
    const fs::path svg = contentDir / "patterns.svg", list = contentDir / "patterns.json";
    if (!fs::exists(svg)) return {};
    const auto drawing = std::make_shared<const Drawing>(svg);
    // The last argument allows comments in the table.
    const json table = json::parse(readFile(list), nullptr, true, true);
    const json &colourings = table.at("colourings"), &names = table.at("names");
    const size_t motifs = drawing->groups().size();
    if (names.size() != motifs * colourings.size())
        throw std::runtime_error(list.string() + ": there must be a name for each motif in each colouring");

    std::vector<Job> jobs;
    for (size_t motif = 0; motif < motifs; ++motif) {
        const Group& group = drawing->groups()[motif];
        Job job{.name = "patterns/" + group.id, .sources = {svg, contentDir / "house.css", list}};
        // All large files come first, then all thumbnails; run finds its files by that order.
        // Names go colouring by colouring: with 5 motifs, motif 2 in colouring 1 has the name at 1
        // * 5 + 2 = 7.
        for (const char* size : {"large", "thumbnail"})
            for (size_t i = 0; i < colourings.size(); ++i)
                job.outputs.push_back(resourceDir / "assets/images/textures" / size /
                                      (names[i * motifs + motif].get<std::string>() + ".jpg"));
        job.run = [=, files = job.outputs] {
            const Group& group = drawing->groups()[motif];
            for (size_t i = 0; i < colourings.size(); ++i) {
                const std::string css = colouringRules(colourings[i], *style);
                const auto tile = [&](int size) {
                    // Only the width sets the scale: a group 128 wide is drawn at 2 for a side of
                    // 256.
                    return drawing->render(group, *style, {.scale = double(size) / group.width, .css = css});
                };
                const int side = kPatternSize / kTilesAcross;
                writeFile(files[i], jpegBytes(sheetOf(tile(side), kPatternSize), side));
                writePicture(tile(kPatternThumbnail), files[colourings.size() + i]);
            }
            std::vector<std::string> faults = edgeFaults(*drawing, group, *style);
            // Faults of the drawing as a whole would repeat with each motif, so the first job
            // alone reports them.
            if (motif == 0) std::ranges::move(drawing->faults(*style), std::back_inserter(faults));
            if (!faults.empty()) throw Faults(std::move(faults));
        };
        jobs.push_back(std::move(job));
    }
    return jobs;
}

}  // namespace content
