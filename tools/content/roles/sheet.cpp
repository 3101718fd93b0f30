#include "sheet.h"

#include <cmath>
#include <iostream>
#include <set>

#include "../build.h"
#include "../contact.h"
#include "../noise.h"

namespace fs = std::filesystem;

namespace content {

namespace {

constexpr int kMixtures = 12;
constexpr double kWhole = 0.42, kMixed = 0.3;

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
        size_t steps = 0;
        for (const auto& [bone, piece] : figure.pieces) steps += piece.recording.outline.size();
        add(std::to_string(figure.number) + ".svg  " + std::to_string(steps) + " steps", whole, kWhole);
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
