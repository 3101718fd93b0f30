#include "sheet.h"

#include <cmath>
#include <iostream>
#include <iterator>
#include <set>

#include "../build.h"
#include "../contact.h"
#include "../noise.h"

namespace fs = std::filesystem;

namespace content {

namespace {

constexpr int kMixtures = 12;
constexpr double kWhole = 0.42, kMixed = 0.3, kLesson = 0.25;

// The finished pictures of a role.
class Album {
  public:
    explicit Album(fs::path folder) : folder(std::move(folder)) {}
    const Picture& operator()(const std::string& attachment) {
        const auto [entry, isNew] = pictures.try_emplace(attachment);
        if (isNew) {
            const fs::path drawn = folder / "record_images" / (attachment + ".png");
            entry->second =
                readPicture(fs::exists(drawn) ? drawn : folder / "images" / (attachment + ".png"));
        }
        return entry->second;
    }

  private:
    fs::path folder;
    std::map<std::string, Picture> pictures;
};

std::string nameOf(const std::vector<int>& choice) {
    std::string name;
    for (const int number : choice) name += (name.empty() ? "" : " ") + std::to_string(number);
    return name;
}

// The lines of a character in the order of the lesson: each step has a colour of its own and a number where
// it begins, each line a dot.
Picture lesson(const Role& role, const Figure& figure) {
    constexpr double colours[][3] = {{0.95, 0.34, 0.24}, {0.21, 0.40, 0.79}, {0.30, 0.62, 0.29},
                                     {0.54, 0.36, 0.82}, {0.90, 0.50, 0.10}, {0.12, 0.55, 0.48}};
    const Extent extent = extentOf(mix(role, {figure}, std::vector<int>(role.parts.size())));
    Picture picture(int(extent.width() * kLesson), int(extent.height() * kLesson));
    const Pen pen(picture);
    cairo_select_font_face(pen, "Quicksand", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
    cairo_set_font_size(pen, 18);
    cairo_set_line_width(pen, 3);
    int number = 0;
    for (const Part& part : role.parts) {
        for (const std::string& bone : part.bones) {
            const Figure::Piece& piece = figure.at(bone);
            const auto place = [&](const CrayonStroke::Place& p) {
                return Point{(p.x + piece.middle.x - figure.root.x - extent.left) * kLesson,
                             (p.y + piece.middle.y - figure.root.y - extent.top) * kLesson};
            };
            for (const auto& step : piece.recording.outline) {
                const auto& colour = colours[number++ % std::size(colours)];
                cairo_set_source_rgb(pen, colour[0], colour[1], colour[2]);
                for (const CrayonStroke& stroke : step) {
                    cairo_new_path(pen);
                    for (const auto& p : stroke.places) cairo_line_to(pen, place(p).x, place(p).y);
                    cairo_stroke(pen);
                    const Point start = place(stroke.places.front());
                    cairo_arc(pen, start.x, start.y, 5, 0, 7);
                    cairo_fill(pen);
                }
                const Point start = place(step.front().places.front());
                cairo_move_to(pen, start.x + 8, start.y + 22);
                cairo_show_text(pen, std::to_string(number).c_str());
            }
        }
    }
    return picture;
}

void writeRoleSheet(const Role& role, const fs::path& resources, const HouseStyle& style,
                    const fs::path& file) {
    const std::vector<Figure> figures = allFigures(role, style);
    Album album(resources / "assets/spine/shape" / role.name);
    std::vector<Cell> cells;
    const auto add = [&](const std::string& name, const std::vector<int>& choice, double scale) {
        cells.push_back(wholeCell(name, assemble(mix(role, figures, choice), std::ref(album)).scaled(scale)));
    };
    std::set<std::vector<int>> shown;
    for (const Figure& figure : figures) {
        const std::vector<int> whole(role.parts.size(), figure.number);
        add(std::to_string(figure.number) + ".svg", whole, kWhole);
        cells.push_back(wholeCell("its lesson", lesson(role, figure)));
        shown.insert(whole);
    }
    Random random(role.name.size());
    std::vector<int> choice(role.parts.size());
    for (int tries = 0; tries < 200 && shown.size() < figures.size() + kMixtures; ++tries) {
        for (int& number : choice) number = random.whole(0, int(figures.size()) - 1);
        if (shown.insert(choice).second) add(nameOf(choice), choice, kMixed);
    }
    std::string title = "roles/" + role.name + "   mixtures:";
    for (const Part& part : role.parts) title += " " + part.type;
    writeSheet(std::move(cells), title, file);
}

}  // namespace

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

std::vector<Figure> allFigures(const Role& role, const HouseStyle& style) {
    std::vector<Figure> figures;
    for (int i = 0; i < role.characters; ++i)
        figures.push_back(buildFigure(role, readCharacter(role, i, style), style));
    return figures;
}

void writeRoleSheets(const Options& options, const std::vector<Job>& jobs) {
    std::set<std::string> names;
    for (const Job& job : jobs)
        if (!job.outputs.empty()) names.insert(fs::path(job.name).parent_path().filename().string());
    const HouseStyle style(options.source / "house.css");
    for (const std::string& name : names) {
        const fs::path file = options.contact / ("roles-" + name + ".png");
        try {
            writeRoleSheet(readRole(options.source / "roles" / name), options.target, style, file);
            std::cout << file.string() << "\n";
        } catch (const std::exception& error) {
            std::cerr << "content: no sheet for " << name << ": " << error.what() << "\n";
        }
    }
}

}  // namespace content
