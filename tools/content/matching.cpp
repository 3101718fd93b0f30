/*
 * Renders every group of one drawing into four numbered pictures: the motif, a stone version, and
 * a silhouette for each. All of it is a single job, whose list of outputs and whose writing share
 * one function for file names and so must go through the same sets, kinds and groups. Faults are
 * collected along the way and thrown together at the end.
 */
#include "matching.h"

#include <algorithm>

#include "pictures.h"

namespace fs = std::filesystem;

namespace content {

namespace {

// "#F2563C"
void setColour(cairo_t* pen, const std::string& colour, double alpha = 1) {
    const auto channel = [&](int index) {
        // Skips the "#" and reads two digits per channel: F2 is 242, or about 0.95. A short form
        // such as "#FFF" throws.
        return std::stoi(colour.substr(1 + 2 * index, 2), nullptr, 16) / 255.0;
    };
    cairo_set_source_rgba(pen, channel(0), channel(1), channel(2), alpha);
}

Picture silhouette(const Picture& motif, const std::string& colour, double alpha) {
    Picture result(motif.width(), motif.height());
    const Pen pen(result);
    setColour(pen, colour, alpha);
    // Only the motif's opacity counts here, not its colours: a half covered pixel with an alpha of
    // 0.7 ends at 0.35.
    cairo_mask_surface(pen, motif.cairo(), 0, 0);
    return result;
}

// Light and dark stay as they are drawn, so that the face can still be seen.
Picture inStone(const Picture& motif, const std::string& colour) {
    Picture result(motif.width(), motif.height());
    const Pen pen(result);
    cairo_set_source_surface(pen, motif.cairo(), 0, 0);
    cairo_paint(pen);
    // Takes hue and saturation from the stone colour and keeps the lightness beneath. It also
    // fills the empty surroundings.
    cairo_set_operator(pen, CAIRO_OPERATOR_HSL_COLOR);
    setColour(pen, colour);
    cairo_paint(pen);
    // Cuts the result back to the motif's own opacity, which removes that fill.
    cairo_set_operator(pen, CAIRO_OPERATOR_DEST_IN);
    cairo_set_source_surface(pen, motif.cairo(), 0, 0);
    cairo_paint(pen);
    return result;
}

}  // namespace

std::vector<Job> matchingJobs(const fs::path& contentDir, const fs::path& resourceDir,
                              const std::shared_ptr<const HouseStyle>& style) {
    const fs::path source = contentDir / "matching.svg",
                   folder = resourceDir / "assets/images/scene/game/match";
    if (!fs::exists(source)) return {};
    // Read now and not in the job, because the number of groups decides the outputs.
    const auto drawing = std::make_shared<const Drawing>(source);
    const auto fileOf = [folder](const char* set, const char* kind, std::size_t index) {
        // Numbers start at 1 and have at least two digits: index 0 gives "shape01.png", index 9
        // "shape10.png".
        return folder / set / (kind + std::string(index < 9 ? "0" : "") + std::to_string(index + 1) + ".png");
    };

    Job job{.name = "matching.svg", .sources = {source, contentDir / "house.css"}};
    for (const char* set : {"flat_shape", "stone_shape"})
        for (const char* kind : {"shape", "shade"})
            for (std::size_t i = 0; i < drawing->groups().size(); ++i)
                job.outputs.push_back(fileOf(set, kind, i));
    // Captures copies, since the job runs after this function has returned.
    job.run = [=] {
        constexpr double shadeAlpha = 0.7;
        const std::string ink = style->fill("ink");
        std::vector<std::string> faults = drawing->faults(*style);
        for (std::size_t i = 0; i < drawing->groups().size(); ++i) {
            const Group& group = drawing->groups()[i];
            const Picture motif = drawing->render(group, *style);
            writePicture(motif, fileOf("flat_shape", "shape", i));
            writePicture(silhouette(motif, ink, shadeAlpha), fileOf("flat_shape", "shade", i));
            writePicture(inStone(motif, style->fill("stone")), fileOf("stone_shape", "shape", i));
            writePicture(silhouette(motif, ink, 1), fileOf("stone_shape", "shade", i));
            std::ranges::move(edgeFaults(*drawing, group, *style), std::back_inserter(faults));
        }
        if (!faults.empty()) throw Faults(std::move(faults));
    };
    return {job};
}

}  // namespace content
