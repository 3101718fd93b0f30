/*
 * Prepares things to draw on: a layout, a body picture and a thumbnail for each group of
 * templates.svg, and a thumbnail alone for each numbered photo role. templateJobs makes at most
 * one job for each of these two sources and leaves out a source that does not exist. Both jobs fit
 * their pictures into the picker's cell through thumbnail(). objectsJob loads its drawing while
 * the job is built, because the groups decide the outputs; photoBodiesJob opens its drawings only
 * when it runs.
 */
#include "templates.h"

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>

#include "pictures.h"

namespace fs = std::filesystem;
using nlohmann::ordered_json;

namespace content {

namespace {

constexpr Size kScreen{1536, 2048};
constexpr int kMiddleY = 838;  // of the drawing area above the tray
// What a cell of the picker shows, and the room that stays free inside it so that nothing touches the frame.
constexpr Size kThumbnail{576, 656};
constexpr int kThumbnailMargin = 28;
constexpr const char* kThumbnails = "assets/psd/objects_thumb";

Picture thumbnail(const Drawing& drawing, const Group& group, const HouseStyle& style) {
    // The free room is 520 by 600. A group of 1040 by 600 gets min(0.5, 1) = 0.5 and becomes 520
    // by 300; one of 260 by 200 is enlarged by 2, since there is no upper limit.
    const double scale = std::min(double(kThumbnail.width - 2 * kThumbnailMargin) / group.width,
                                  double(kThumbnail.height - 2 * kThumbnailMargin) / group.height);
    const Picture small = drawing.render(group, style, {.scale = scale});
    Picture cell(kThumbnail.width, kThumbnail.height);
    const Pen pen(cell);
    // Centres the picture in the cell. Integer division keeps the offset on whole pixels, so
    // painting does not blur it.
    cairo_set_source_surface(pen, small.cairo(), (cell.width() - small.width()) / 2,
                             (cell.height() - small.height()) / 2);
    cairo_paint(pen);
    return cell;
}

std::string layoutOf(const Group& group) {
    const ordered_json body{{"name", "body"},         {"key", "body"}, {"type", "body"},
                            {"x", kScreen.width / 2}, {"y", kMiddleY}, {"width", group.width},
                            {"height", group.height}, {"order", 1}};
    const ordered_json document{{"contentWidth", kScreen.width},
                                {"contentHeight", kScreen.height},
                                {"layout", ordered_json::array({body})}};
    return document.dump(1) + "\n";
}

Job objectsJob(const fs::path& svg, const fs::path& resourceDir,
               const std::shared_ptr<const HouseStyle>& style) {
    const auto drawing = std::make_shared<const Drawing>(svg);
    // Used both to declare the outputs and to write them, so the two cannot drift apart. It copies
    // resourceDir because run keeps this lambda after the function has returned.
    const auto filesOf = [resourceDir](const Group& group) {
        const fs::path folder = resourceDir / "assets/psd/objects" / group.id;
        return std::array{folder / "layout.json", folder / "images/body.png",
                          resourceDir / kThumbnails / (group.id + "-body.png")};
    };
    Job job{.name = svg.filename(), .sources = {svg, svg.parent_path() / "house.css"}};
    for (const Group& group : drawing->groups())
        std::ranges::copy(filesOf(group), std::back_inserter(job.outputs));
    job.run = [=] {
        std::vector<std::string> faults = drawing->faults(*style);
        for (const Group& group : drawing->groups()) {
            // Unpacks in the order in which filesOf lists the paths.
            const auto [layout, body, small] = filesOf(group);
            writeFile(layout, layoutOf(group));
            writePicture(drawing->render(group, *style), body);
            writePicture(thumbnail(*drawing, group, *style), small);
            std::ranges::move(edgeFaults(*drawing, group, *style), std::back_inserter(faults));
        }
        // Comes after the loop, so that all groups are written and their faults reported together.
        if (!faults.empty()) throw Faults(std::move(faults));
    };
    return job;
}

Job photoBodiesJob(const fs::path& contentDir, const fs::path& resourceDir,
                   const std::shared_ptr<const HouseStyle>& style) {
    Job job{.name = "templates/photo"};
    // Numbers must run from 0 without a gap: with 0, 1 and 3 present, the loop ends at 2 and 3
    // gets no thumbnail.
    for (int number = 0;; ++number) {
        const fs::path svg = contentDir / "roles/photo" / (std::to_string(number) + ".svg");
        if (!fs::exists(svg)) break;
        job.sources.push_back(svg);
        job.outputs.push_back(resourceDir / kThumbnails / (attachmentName("body", number) + ".png"));
    }
    // Takes its copies while sources and outputs still match one to one, as the loop pairs them by
    // index.
    job.run = [style, drawings = job.sources, files = job.outputs] {
        for (size_t i = 0; i < drawings.size(); ++i) {
            const Drawing drawing(drawings[i]);
            const Group* body = drawing.find("body");
            if (!body) throw std::runtime_error(drawings[i].string() + ": \"body\" has no frame");
            writePicture(thumbnail(drawing, *body, *style), files[i]);
        }
    };
    // Must stay below the capture above, or run would try to open the style sheet as a drawing.
    job.sources.push_back(contentDir / "house.css");
    return job;
}

}  // namespace

std::vector<Job> templateJobs(const fs::path& contentDir, const fs::path& resourceDir,
                              const std::shared_ptr<const HouseStyle>& style) {
    std::vector<Job> jobs;
    if (const fs::path svg = contentDir / "templates.svg"; fs::exists(svg))
        jobs.push_back(objectsJob(svg, resourceDir, style));
    if (fs::exists(contentDir / "roles/photo/0.svg"))
        jobs.push_back(photoBodiesJob(contentDir, resourceDir, style));
    return jobs;
}

}  // namespace content
