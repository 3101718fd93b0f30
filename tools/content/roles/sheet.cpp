/*
 * Puts pictures of attachments together into whole characters and lays these out on contact sheets
 * for people to look at. writeRoleSheets learns from the names of the jobs which characters of
 * which role to show, then reads each role and its finished figures anew. A sheet has the chosen
 * characters with their lessons first, then random mixtures with at least one chosen character in
 * them. assemble serves these sheets and also the thumbnails of the build.
 */
#include "sheet.h"

#include <cmath>
#include <iostream>
#include <iterator>
#include <set>

#include "../build.h"
#include "../contact.h"
#include "../noise.h"
#include "album.h"
#include "sheet_puppet.h"

namespace fs = std::filesystem;

namespace content {

namespace {

constexpr int kMixtures = 12;
constexpr double kLarge = 0.75, kWhole = 0.32, kMixed = 0.25, kLesson = 0.18;

// The lines of a character in the order of the lesson: each step has a colour of its own and a number where
// it begins, each line a dot.
Picture lesson(const Role& role, const Figure& figure, double scale) {
    constexpr double colours[][3] = {{0.95, 0.34, 0.24}, {0.21, 0.40, 0.79}, {0.30, 0.62, 0.29},
                                     {0.54, 0.36, 0.82}, {0.90, 0.50, 0.10}, {0.12, 0.55, 0.48}};
    // The same extent as that of the assembled character, so the lesson has its proportions at
    // another scale.
    const Extent extent = extentOf(mix(role, {figure}, std::vector<int>(role.parts.size())));
    Picture picture(int(extent.width() * scale), int(extent.height() * scale));
    const Pen pen(picture);
    cairo_select_font_face(pen, "Quicksand", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
    cairo_set_font_size(pen, 18);
    cairo_set_line_width(pen, 3);
    // Runs on through all parts, so the numbers tell the order of the whole lesson. It picks the
    // colour before it is raised and is written after: the first step has colour 0 and the label
    // 1, the seventh has colour 0 again.
    int number = 0;
    for (const Part& part : role.parts) {
        for (const std::string& bone : part.bones) {
            const Figure::Piece& piece = figure.at(bone);
            // From the piece's own coordinates to the root's, then to the corner of the picture.
            // With p.x = 10, middle 200, root 50, left -300 and scale 0.18, the point lands at 460
            // * 0.18 = 82.8.
            const auto place = [&](const CrayonStroke::Place& p) {
                return Point{(p.x + piece.middle.x - figure.root.x - extent.left) * scale,
                             (p.y + piece.middle.y - figure.root.y - extent.top) * scale};
            };
            for (const auto& step : piece.recording.outline) {
                const auto& colour = colours[number++ % std::size(colours)];
                cairo_set_source_rgb(pen, colour[0], colour[1], colour[2]);
                for (const CrayonStroke& stroke : step) {
                    // Writing a number leaves cairo's current point behind the text. Without a new
                    // path, the next step would begin with a line from there.
                    cairo_new_path(pen);
                    for (const auto& p : stroke.places) cairo_line_to(pen, place(p).x, place(p).y);
                    cairo_stroke(pen);
                    const Point start = place(stroke.places.front());
                    // 7 is a little more than a full turn of 6.28, so the circle is closed.
                    cairo_arc(pen, start.x, start.y, 5, 0, 7);
                    cairo_fill(pen);
                }
                // Needs a step with at least one stroke and strokes with at least one place.
                const Point start = place(step.front().places.front());
                cairo_move_to(pen, start.x + 8, start.y + 22);
                cairo_show_text(pen, std::to_string(number).c_str());
            }
        }
    }
    return picture;
}

// Characters that were not made yet, or cannot be read, are left out: the build has told why.
std::vector<Figure> finishedFigures(const Role& role, const HouseStyle& style, const fs::path& folder) {
    // The position in this list is not the number of the character: if 1 of 0, 1 and 2 is left
    // out, index 1 is character 2. Use Figure::number for names.
    std::vector<Figure> figures;
    for (int i = 0; i < role.characters; ++i) {
        const std::string thumbnail = "skeleton" + (i ? "-" + std::to_string(i) : "") + ".png";
        // The thumbnail is written after the pictures of the bones, so where it exists they were
        // made too.
        if (!fs::exists(folder / "record_thumbs" / thumbnail)) continue;
        try {
            figures.push_back(buildFigure(role, readCharacter(role, i, style), style));
        } catch (const std::exception&) {
        }
    }
    return figures;
}

// `chosen`: the characters to look at, large when they are not all there are.
void writeRoleSheet(const Role& role, const std::set<int>& chosen, const fs::path& resources,
                    const HouseStyle& style, const fs::path& file) {
    const fs::path folder = resources / "assets/spine/shape" / role.name;
    const std::vector<Figure> figures = finishedFigures(role, style, folder);
    // With 2 of 8 chosen, these two are shown at 0.75 and their lessons at 0.32; with all 8 it is
    // 0.32 and 0.18.
    const bool isWhole = int(chosen.size()) >= role.characters;
    Album album(folder);
    std::vector<Cell> cells;
    const auto show = [&](const std::vector<int>& choice, double scale) {
        // std::function would copy the album; std::ref lets all calls use this one.
        return assemble(mix(role, figures, choice), std::ref(album)).scaled(scale);
    };
    std::set<std::vector<int>> shown;
    for (int i = 0; i < int(figures.size()); ++i) {
        const std::vector<int> all(role.parts.size(), i);
        // Also for characters that were not chosen, so that no unmixed one turns up among the
        // mixtures.
        shown.insert(all);
        if (!chosen.contains(figures[i].number)) continue;
        Cell cell = wholeCell(std::to_string(figures[i].number) + ".svg and its lesson",
                              show(all, isWhole ? kWhole : kLarge));
        cell.pictures.push_back(lesson(role, figures[i], isWhole ? kLesson : kWhole));
        // The cell was measured for one picture, so it has to grow by the lesson and a gap of 8.
        cell.width += cell.pictures.back().width() + 8;
        cells.push_back(std::move(cell));
    }
    // The seed comes from the length of the name and not from the clock.
    Random random(role.name.size());
    std::vector<int> choice(role.parts.size());
    const size_t enough = shown.size() + kMixtures;
    // The limit on tries ends the search where too few mixtures exist: 2 figures and 2 parts allow
    // 4 choices, 2 of them unmixed, so no more than 2 cells can come.
    for (int tries = 0; tries < 1000 && shown.size() < enough && !figures.empty(); ++tries) {
        std::string name;
        bool isAsked = false;
        for (int& index : choice) {
            index = random.whole(0, int(figures.size()) - 1);
            name += (name.empty() ? "" : " ") + std::to_string(figures[index].number);
            isAsked = isAsked || chosen.contains(figures[index].number);
        }
        // isAsked is tested first, so a mixture without a chosen character is not put into `shown`
        // and does not use up one of the twelve.
        if (isAsked && shown.insert(choice).second) cells.push_back(wholeCell(name, show(choice, kMixed)));
    }
    std::string title = "roles/" + role.name + "   mixtures:";
    for (const Part& part : role.parts) title += " " + part.type;
    writeSheet(std::move(cells), title, file);
}

}  // namespace

// Paints in the order of the placements, so later ones cover earlier ones. The size is rounded up
// to keep the last partly covered row and column.
Picture assemble(const std::vector<Placement>& placements,
                 const std::function<const Picture&(const std::string&)>& picture) {
    const Extent extent = extentOf(placements);
    Picture whole(int(std::ceil(extent.width())), int(std::ceil(extent.height())));
    const Pen pen(whole);
    for (const Placement& p : placements) {
        cairo_set_source_surface(pen, picture(p.attachment).cairo(),
                                 std::round(p.middle.x - p.size.width / 2.0 - extent.left),
                                 std::round(p.middle.y - p.size.height / 2.0 - extent.top));
        cairo_paint(pen);
    }
    return whole;
}

// Unlike finishedFigures it leaves nobody out: an unreadable character throws, and index and
// number are the same.
std::vector<Figure> allFigures(const Role& role, const HouseStyle& style) {
    std::vector<Figure> figures;
    for (int i = 0; i < role.characters; ++i)
        figures.push_back(buildFigure(role, readCharacter(role, i, style), style));
    return figures;
}

void writeRoleSheets(const Options& options, const std::vector<Job>& jobs) {
    std::map<std::string, std::set<int>> chosen;
    for (const Job& job : jobs) {
        const fs::path drawing = job.name;
        // A puppet has its sheet written at once, provided its first output exists.
        if (drawing.filename() == "puppet" && fs::exists(job.outputs.front())) {
            const fs::path folder = drawing.parent_path();
            const fs::path file = options.contact / ("roles-" + folder.filename().string() + ".png");
            writePuppetSheet(
                folder, options.target / "assets/spine/shape" / folder.lexically_relative("roles"), file);
            std::cout << file.string() << "\n";
        }
        if (drawing.extension() == ".svg")
            chosen[drawing.parent_path().filename().string()].insert(std::stoi(drawing.stem().string()));
    }
    const HouseStyle style(options.source / "house.css");
    for (const auto& [name, numbers] : chosen) {
        const fs::path file = options.contact / ("roles-" + name + ".png");
        writeRoleSheet(readRole(options.source / "roles" / name), numbers, options.target, style, file);
        std::cout << file.string() << "\n";
    }
}

}  // namespace content
