/*
 * Turns the folders under roles/ into build jobs and does the work of those that make characters.
 * One style and one painter are shared by the roles through a Workshop; each drawing gets a job of
 * its own, and each role one more for what its characters have in common. A character's job reads
 * the drawing, makes a picture for each bone and puts them together into a thumbnail, with the
 * skeleton files beside it. Faults found on the way are gathered and thrown together after the
 * files are written.
 */
#include "roles.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <nlohmann/json.hpp>
#include <numeric>

#include "../build.h"
#include "../version.h"
#include "documents.h"
#include "painter.h"
#include "puppet.h"
#include "sheet.h"
#include "showcase.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {

namespace {

// The messages in figureFaults spell these limits out again, so a new limit has to be changed
// there too.
constexpr int kLargestWidth = 1120, kLargestHeight = 1200, kLeast = 1000;
constexpr int kMostStepPlaces = 900, kFewestStepPlaces = 60;  // of a step

// Character 0 has no suffix: 0 gives "skeleton.png", 2 gives "skeleton-2.png". finishedFigures in
// sheet.cpp builds the same names and must agree.
std::string suffixOf(int number) {
    return number ? "-" + std::to_string(number) : "";
}

// What all characters of a role have in common while they are made.
struct Workshop {
    Role role;
    fs::path target;  // assets/spine/shape/<role>
    // Shared, because each job keeps its own copy of the Workshop: style and painter live until
    // the last of these jobs is gone.
    std::shared_ptr<const HouseStyle> style;
    std::shared_ptr<Painter> painter;

    fs::path file(const std::string& folder, const std::string& name) const { return target / folder / name; }
};

// Checks the size of the whole figure and the number of points in each step. It returns what it
// finds instead of throwing, so that one run reports everything.
std::vector<std::string> figureFaults(const Role& role, const Character& character, const Figure& figure) {
    std::vector<std::string> faults;
    const std::string file = character.file.string();
    // The list of zeros takes the only figure given, index 0, for each part, which is the unmixed
    // character.
    const Extent extent = extentOf(mix(role, {figure}, std::vector<int>(role.parts.size())));
    const int width = int(extent.width()) - 16, height = int(extent.height()) - 16;
    // One side of 1000 is enough: 700 x 1000 passes, 999 x 999 does not. The 16 is already taken
    // off, so an extent 1136 wide still fits and 1137 is too much.
    if (width > kLargestWidth || height > kLargestHeight || (width < kLeast && height < kLeast))
        faults.push_back(file + ": the figure is " + std::to_string(width) + " x " + std::to_string(height) +
                         "; it fits into 1120 x 1200 and is at least 1000 wide or high");
    for (const auto& [bone, art] : character.bones) {
        int step = 0;
        for (const auto& strokes : figure.at(bone).recording.outline) {
            ++step;
            // The points of all strokes in the step are added up, so a step of three strokes with
            // 25 points each has 75 and passes. 60 and 900 themselves are allowed.
            const size_t count = std::accumulate(
                strokes.begin(), strokes.end(), size_t(0),
                [](size_t sum, const CrayonStroke& stroke) { return sum + stroke.places.size(); });
            if (count < kFewestStepPlaces || count > kMostStepPlaces)
                faults.push_back(file + ":" + std::to_string(art.line) + ": step " + std::to_string(step) +
                                 " of \"" + bone + "\" has " + std::to_string(count) +
                                 " points; 60 to 900 can be followed by a child");
        }
    }
    return faults;
}

// Pictures are drawn on and fall through machines: they must hold together.
bool isOneShape(const Picture& picture) {
    // A flood fill over pixels that are at least half opaque (alpha 128 and more). Neighbours
    // share an edge, so two areas that touch only at a corner count as two. An empty picture has
    // no shape at all and fails as well.
    const int width = picture.width(), height = picture.height();
    std::vector<bool> seen(size_t(width) * height);
    int shapes = 0;
    std::vector<std::pair<int, int>> open;
    // Tells whether the pixel is new and opaque. It is marked when it goes on the stack, not when
    // it leaves, so no pixel is stacked twice. The bounds come first, since the neighbours of
    // border pixels lie outside.
    const auto visit = [&](int x, int y) {
        if (x < 0 || y < 0 || x >= width || y >= height || picture.alpha(x, y) < 128) return false;
        if (seen[size_t(y) * width + x]) return false;
        seen[size_t(y) * width + x] = true;
        open.emplace_back(x, y);
        return true;
    };
    // Each pixel that is still unseen here begins a new shape, and the inner loop then empties the
    // stack, marking that whole shape before the scan goes on. With a width of 5, i = 7 is the
    // pixel (2, 1).
    for (int i = 0; i < width * height; ++i) {
        if (visit(i % width, i / width)) ++shapes;
        while (!open.empty()) {
            const auto [x, y] = open.back();
            open.pop_back();
            visit(x - 1, y), visit(x + 1, y), visit(x, y - 1), visit(x, y + 1);
        }
    }
    return shapes == 1;
}

// `pictures` must already hold each attachment the figure places, drawn bones and pictures alike,
// because at() throws for a missing name.
Picture thumbnail(const Workshop& shop, const Figure& figure,
                  const std::map<std::string, Picture>& pictures) {
    const std::vector<Placement> placements =
        mix(shop.role, {figure}, std::vector<int>(shop.role.parts.size()));
    return assemble(placements, [&](const std::string& name) -> const Picture& { return pictures.at(name); })
        .scaled(0.25);
}

// Expects the rendered pictures of the character in `pictures` and adds the painted ones. The
// thumbnail needs both kinds, so it comes after the loop.
void makeFigure(const Workshop& shop, const Character& character, std::map<std::string, Picture>& pictures,
                std::vector<std::string>& faults) {
    const int number = character.number;
    const Figure figure = buildFigure(shop.role, character, *shop.style);
    for (const auto& [bone, art] : character.bones) {
        const std::string name = attachmentName(bone, number);
        const Recording& recording = figure.at(bone).recording;
        writeFile(shop.file("record_data", name + ".json"), recording.toJson());
        Picture picture = shop.painter->paint(recording);
        writePicture(picture, shop.file("record_images", name + ".png"), true);
        // Moved only after it was written: `picture` must not be used below this line.
        pictures.emplace(name, std::move(picture));
    }
    writePicture(thumbnail(shop, figure, pictures),
                 shop.file("record_thumbs", "skeleton" + suffixOf(number) + ".png"), true);
    writeFile(shop.file("export", "skeleton" + suffixOf(number) + ".json"),
              skeletonOf(shop.role, figure).dump(1));
    // json::array() spells out the empty list; plain braces would not give one.
    writeFile(shop.file("export", "psd" + suffixOf(number) + ".json"),
              json{{"skeleton", {{"config", ""}}}, {"slots", json::array()}}.dump(1));
    // Checked last, so the files of a figure with faults are there to look at, although its job
    // fails.
    std::ranges::move(figureFaults(shop.role, character, figure), std::back_inserter(faults));
}

// Bones that are pictures are rendered straight from the drawing, drawn bones are painted in
// makeFigure. A drawing numbered role.characters or higher ends after its pictures.
void makeCharacter(const Workshop& shop, int number) {
    const Character character = readCharacter(shop.role, number, *shop.style);
    std::map<std::string, Picture> pictures;
    std::vector<std::string> faults;
    if (!character.pictures.empty()) {
        const Drawing drawing(character.file);
        for (const auto& [bone, group] : character.pictures) {
            Picture picture = drawing.render(group, *shop.style);
            writePicture(picture, shop.file("images", attachmentName(bone, number) + ".png"));
            // A fault does not stop the loop: the picture is still kept for the thumbnail, and the
            // other pictures are checked too.
            if (!isOneShape(picture)) faults.push_back(drawing.where(group) + "is not one connected shape");
            pictures.emplace(attachmentName(bone, number), std::move(picture));
        }
    }
    if (number < shop.role.characters) makeFigure(shop, character, pictures, faults);
    if (!faults.empty()) throw Faults(std::move(faults));
}

// Foretells what makeCharacter writes for this number, and has to change together with it and
// makeFigure. With 3 characters and 5 drawings, numbers 3 and 4 yield nothing but files in images.
std::vector<fs::path> characterFiles(const Workshop& shop, int number) {
    const Role& role = shop.role;
    std::vector<fs::path> files;
    for (const std::string& bone : role.backToFront) {
        const std::string name = attachmentName(bone, number);
        if (!role.partOf(bone).drawn) {
            files.push_back(shop.file("images", name + ".png"));
        } else if (number < role.characters) {
            files.push_back(shop.file("record_data", name + ".json"));
            files.push_back(shop.file("record_images", name + ".png"));
        }
    }
    if (number >= role.characters) return files;
    files.push_back(shop.file("record_thumbs", "skeleton" + suffixOf(number) + ".png"));
    files.push_back(shop.file("export", "skeleton" + suffixOf(number) + ".json"));
    files.push_back(shop.file("export", "psd" + suffixOf(number) + ".json"));
    return files;
}

// Reads all characters of the role, so one that is unreadable ends this job before wh.json. The
// faults of merging come after both files.
void makeCommonFiles(const Workshop& shop) {
    writeFile(shop.file("export", "bones.json"), bonesOf(shop.role).dump(1));
    const std::vector<Figure> figures = allFigures(shop.role, *shop.style);
    writeFile(shop.target / "wh.json", sizesOf(shop.role, figures).dump());
    if (std::vector<std::string> faults = mergeFaults(shop.role, figures); !faults.empty())
        throw Faults(std::move(faults));
}

std::vector<Job> jobsOf(const Workshop& shop, const std::vector<fs::path>& tips) {
    const fs::path roleFile = shop.role.folder / "role.json", css = shop.role.folder / "../../house.css";
    const std::string name = "roles/" + shop.role.name + "/";
    std::vector<Job> jobs;
    // Set up before the loop, which adds each drawing to its sources, and handed over last. The
    // sizes in wh.json come from the figures, so a changed drawing concerns this job too.
    Job common{.name = name + "role.json",
               .sources = {roleFile, css},
               .outputs = {shop.file("export", "bones.json"), shop.target / "wh.json"},
               .run = [shop] { makeCommonFiles(shop); }};
    for (int i = 0; i < shop.role.drawings; ++i) {
        Job job{.name = name + std::to_string(i) + ".svg",
                .sources = {shop.role.drawing(i), roleFile, css},
                .outputs = characterFiles(shop, i),
                .run = [shop, i] { makeCharacter(shop, i); }};
        // Only the jobs of drawings depend on the brush files; the common job paints nothing.
        job.sources.insert(job.sources.end(), tips.begin(), tips.end());
        jobs.push_back(std::move(job));
        common.sources.push_back(shop.role.drawing(i));
    }
    jobs.push_back(std::move(common));
    return jobs;
}

// Looks through roles/ at any depth. A folder counts if it is a puppet or has both role.json and
// 0.svg. Without a roles folder there are no jobs.
std::vector<Job> roleJobs(const fs::path& source, const fs::path& target) {
    std::vector<Job> jobs;
    if (!fs::exists(source / "roles")) return jobs;
    const auto style = std::make_shared<const HouseStyle>(source / "house.css");
    const auto painter = std::make_shared<Painter>(target);
    std::vector<fs::path> tips;
    for (const char* tip : {"02.png", "02.json", "06.png", "06.json"})
        tips.push_back(target / "assets/images/brushes/sprites" / (std::string("brush_random_crayon") + tip));
    // The standard leaves the order of the folders open, so nothing may rely on the order of roles
    // in the list.
    for (const fs::path& folder : fs::recursive_directory_iterator(source / "roles")) {
        const bool moves = isPuppet(folder);
        if (!moves && (!fs::exists(folder / "role.json") || !fs::exists(folder / "0.svg"))) continue;
        const std::string name = folder.lexically_relative(source / "roles").string();
        const fs::path made = target / "assets/spine/shape" / name;
        try {
            if (moves) {
                // A puppet is one job and has no role.json to read, so the rest of the loop is not
                // for it.
                jobs.push_back(puppetJob(source, name, made, style));
                continue;
            }
            const Role role = readRole(folder);
            for (Job& job : jobsOf({role, made, style, painter}, tips)) {
                job.settings = roleCode;
                jobs.push_back(std::move(job));
            }
            for (Job& job : showcaseJobs(role, source, target, style)) {
                job.settings = std::string(roleCode) + pictureCode;
                job.sources.insert(job.sources.end(), tips.begin(), tips.end());
                jobs.push_back(std::move(job));
            }
        } catch (const std::exception& error) {
            // A role that cannot be read becomes a job that carries the message, and the other
            // roles are still built.
            jobs.push_back(unreadable("roles/" + name, error.what()));
        }
    }
    return jobs;
}

}  // namespace

// A const at namespace scope is private to its file unless declared extern before, so the include
// of roles.h is what makes this one visible to others.
const Stage roleStage{
    .stamps = kRoleStamps, .jobs = roleJobs, .writeSheets = writeRoleSheets, .makesRoles = true};

}  // namespace content
