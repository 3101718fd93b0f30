/*
 * Turns each SVG file of two content folders into a job that draws its groups, and finds the
 * faults of a drawn group by looking at its pixels. The drawings are loaded while the jobs are
 * made, but rendered only when these run. A job writes all its pictures first and then throws the
 * faults it gathered, so one run shows them together. patterns.cpp uses edgeFaults for its tiles
 * as well.
 */
#include "pictures.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace fs = std::filesystem;

namespace content {

namespace {

// Mean difference of two lines of pixels, each given by a start and a step.
double difference(const Picture& picture, int from, int to, bool columns) {
    const int length = columns ? picture.height() : picture.width();
    long sum = 0;
    for (int i = 0; i < length; ++i) {
        const uint32_t a = columns ? picture.row(i)[from] : picture.row(from)[i];
        const uint32_t b = columns ? picture.row(i)[to] : picture.row(to)[i];
        // Alpha counts like the colours: a step of 10 in all four channels adds 40.
        for (int shift = 0; shift < 32; shift += 8)
            sum += std::abs(int(a >> shift & 255) - int(b >> shift & 255));
    }
    return double(sum) / length;
}

// Judges a seam by the picture itself: the step from the last line back to the first may be as
// large as the roughest step between neighbours inside, plus 1. If that is 6, a seam of 7 passes
// and one of 8 does not.
bool joins(const Picture& picture, bool columns) {
    const int last = (columns ? picture.width() : picture.height()) - 1;
    double inside = 0;
    for (int i = 0; i < last; ++i) inside = std::max(inside, difference(picture, i, i + 1, columns));
    return difference(picture, last, 0, columns) <= inside + 1;
}

// Connected areas that are opaque, or that are not. What lies beyond the picture is not opaque.
int countAreas(const Picture& picture, bool opaque) {
    // A rim of one pixel surrounds the picture. When the areas that are not opaque are counted, it
    // links those that touch an edge, so a background cut in two by a shape still counts as one.
    const int width = picture.width() + 2, height = picture.height() + 2;
    std::vector<char> isLeft(width * height, !opaque);
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            isLeft[(y + 1) * width + x + 1] = (picture.alpha(x, y) > 127) == opaque;
    int areas = 0;
    for (int start = 0; start < width * height; ++start) {
        if (!isLeft[start]) continue;
        ++areas;
        // Fills an area from a stack of its own, as recursion could go as deep as the area has
        // pixels. A pixel may be pushed several times, but exchange lets only its first visit
        // through.
        for (std::vector<int> next{start}; !next.empty();) {
            const int at = next.back();
            next.pop_back();
            if (at < 0 || at >= width * height || !std::exchange(isLeft[at], false)) continue;
            // Pixels that touch only at a corner are not connected. A step past the end of a row
            // lands in the rim of the next one, which does no harm because the whole rim is alike.
            for (const int step : {-1, 1, -width, width}) next.push_back(at + step);
        }
    }
    return areas;
}

// The one area that is not opaque is the surroundings; a hole would be a second.
bool isOneSolidShape(const Picture& picture) {
    return countAreas(picture, true) == 1 && countAreas(picture, false) == 1;
}

}  // namespace

std::string pictureName(const Group& group) {
    return group.id.ends_with(".jpg") ? group.id : group.id + ".png";
}

// Number 0 means the plain name of the bone.
std::string attachmentName(const std::string& bone, int number) {
    return number ? bone + "@" + std::to_string(number) : bone;
}

std::vector<std::string> edgeFaults(const Drawing& drawing, const Group& group, const HouseStyle& style,
                                    Sides free) {
    const std::string where = drawing.where(group);
    std::vector<std::string> faults;
    // A "tile" must join in both directions, a "tile-x" only sideways; the latter is still checked
    // for being cut off at top and bottom.
    const bool tile = group.has("tile"), sideways = tile || group.has("tile-x");
    if (sideways) {
        const Picture picture = drawing.render(group, style);
        if (!joins(picture, true)) faults.push_back(where + "the tile does not join from left to right");
        if (tile && !joins(picture, false))
            faults.push_back(where + "the tile does not join from top to bottom");
    }
    if (group.has("traced") && !isOneSolidShape(drawing.render(group, style)))
        faults.push_back(where + "a traced picture must be one connected shape without holes");
    if (tile || group.has("open")) return faults;

    const Picture wide = drawing.render(group, style, {.margin = 2});
    // Only the outermost line of pixels on a side is looked at, which lies in the margin: what
    // shows there has left the frame. Alpha up to 16 is let pass.
    const auto covered = [&](int x, int y, int width, int height) {
        for (int j = y; j < y + height; ++j)
            for (int i = x; i < x + width; ++i)
                if (wide.alpha(i, j) > 16) return true;
        return false;
    };
    const int w = wide.width(), h = wide.height();
    std::string sides;
    if (!sideways && !free.left && covered(0, 0, 1, h)) sides += " left";
    if (!free.top && covered(0, 0, w, 1)) sides += " top";
    if (!sideways && !free.right && covered(w - 1, 0, 1, h)) sides += " right";
    if (!free.bottom && covered(0, h - 1, w, 1)) sides += " bottom";
    if (!sides.empty())
        faults.push_back(where + "it is cut off at its frame:" + sides +
                         " (if that is meant, give the frame the class \"open\")");
    return faults;
}

std::vector<Job> pictureJobs(const fs::path& contentDir, const fs::path& resourceDir,
                             const std::shared_ptr<const HouseStyle>& style) {
    std::vector<Job> jobs;
    const auto add = [&](const fs::path& svg, const fs::path& folder, const std::string& name) {
        Job job{.name = name, .sources = {svg, contentDir / "house.css"}};
        std::shared_ptr<const Drawing> drawing;
        // A drawing that fails to load is replaced by a job that carries the message, so the other
        // drawings still get theirs.
        try {
            drawing = std::make_shared<const Drawing>(svg);
            if (drawing->groups().empty()) {
                // The drawing's own faults go along, as they may explain why no frame was found.
                std::vector<std::string> faults = drawing->faults(*style);
                faults.push_back(svg.string() + ": no group has a frame");
                throw Faults(std::move(faults));
            }
        } catch (const std::exception& error) {
            jobs.push_back(unreadable(name, error.what()));
            return;
        }
        // Takes the folder by value, because the job keeps a copy of this function after add has
        // returned.
        const auto fileOf = [folder](const Group& group) { return folder / pictureName(group); };
        for (const Group& group : drawing->groups()) {
            job.outputs.push_back(fileOf(group));
            job.marks[fileOf(group)] = group.marks;
        }
        job.run = [=] {
            std::vector<std::string> faults = drawing->faults(*style);
            for (const Group& group : drawing->groups()) {
                writePicture(drawing->render(group, *style), fileOf(group));
                std::ranges::move(edgeFaults(*drawing, group, *style), std::back_inserter(faults));
            }
            if (!faults.empty()) throw Faults(std::move(faults));
        };
        jobs.push_back(std::move(job));
    };

    const auto addFolder = [&](const fs::path& from, const fs::path& to) {
        if (!fs::exists(from)) return;
        std::vector<fs::path> files;
        for (const auto& entry : fs::recursive_directory_iterator(from))
            if (entry.path().extension() == ".svg") files.push_back(entry.path());
        // The order in which a directory is listed is not specified; sorting keeps the order of
        // the jobs steady.
        std::ranges::sort(files);
        for (const fs::path& svg : files) {
            // images/menu/back.svg fills the folder assets/images/menu/back, while images/root.svg
            // puts its pictures straight into assets/images. Only a root.svg at the top is treated
            // so.
            fs::path inside = svg.lexically_relative(from).replace_extension();
            const std::string name = svg.lexically_relative(contentDir).string();
            add(svg, inside == "root" ? to : to / inside, name);
        }
    };
    addFolder(contentDir / "images", resourceDir / "assets/images");
    addFolder(contentDir / "other", resourceDir);
    return jobs;
}

}  // namespace content
