#include "layouts.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "pictures.h"

namespace fs = std::filesystem;
using nlohmann::json;
using nlohmann::ordered_json;

namespace content {

namespace {

// Reads the nodes of one layout and finds the group that each leaf is drawn by.
class Layout {
  public:
    Layout(const fs::path& svg, const fs::path& tree) : drawing(svg), tree(tree) {
        const json source = json::parse(readFile(tree), nullptr, true, true);
        to = source.at("to");
        file = source.value("file", "layout.json");
        width = source.at("size").at(0);
        height = source.at("size").at(1);
        nodes = convert(source.at("nodes"), "");
        for (const Group& group : drawing.groups())
            if (!undrawn.contains(group.id) && group.drawn) pictures.push_back(&group);
    }

    std::string text() const {
        const ordered_json document{{"contentWidth", width}, {"contentHeight", height}, {"layout", nodes}};
        return document.dump(1) + "\n";
    }

    // Nothing shows beyond the screen, so pictures may be cut there.
    Sides screenSides(const Group& group) const {
        return {group.x <= 0, group.y <= 0, group.x + group.width >= width, group.y + group.height >= height};
    }

    Drawing drawing;
    std::string to, file;
    std::vector<const Group*> pictures;
    std::vector<std::string> faults;

  private:
    ordered_json convert(const json& list, const std::string& above) {
        ordered_json result = ordered_json::array();
        std::set<std::string> keys;
        int order = int(list.size());
        for (const json& node : list) {
            const std::string key = node.at("key"), path = above + key, set = node.value("set", "");
            if (!keys.insert(key).second) fault("two siblings have the key \"" + path + "\"");
            ordered_json entry{{"name", set.empty() ? key : key + ";" + set}, {"key", key}};
            if (node.contains("children")) {
                entry["isGroup"] = true;
                entry["children"] = convert(node["children"], path + ".");
            } else if (const Group* group = find(path)) {
                if (!taken.insert(group->id).second)
                    fault("two nodes are drawn by the group \"" + group->id + "\"; name it by its path, \"" +
                          path + "\"");
                const bool empty = set.find("placeholder=1") != std::string::npos ||
                                   set.find("rect=") != std::string::npos ||
                                   set.find("ref=") != std::string::npos;
                if (empty)
                    undrawn.insert(group->id);
                else if (!group->drawn)
                    fault("the group \"" + group->id + "\" draws nothing");
                entry["type"] = group->id;
                entry["x"] = group->x + group->width / 2.0;
                entry["y"] = group->y + group->height / 2.0;
                entry["width"] = group->width;
                entry["height"] = group->height;
            } else {
                fault("no group draws the node \"" + path + "\"");
            }
            entry["order"] = order--;
            result.push_back(std::move(entry));
        }
        return result;
    }

    // The group named by the most keys: "tabs.left" before "left".
    const Group* find(const std::string& path) const {
        for (size_t start = 0;; start = path.find('.', start) + 1) {
            if (const Group* group = drawing.find(path.substr(start))) return group;
            if (path.find('.', start) == std::string::npos) return nullptr;
        }
    }

    void fault(const std::string& reason) { faults.push_back(tree.string() + ": " + reason); }

    fs::path tree;
    int width = 0, height = 0;
    ordered_json nodes;
    std::set<std::string> taken, undrawn;
};

void draw(cairo_t* pen, const json& nodes, const fs::path& images) {
    std::vector<const json*> list;
    for (const json& node : nodes) list.push_back(&node);
    std::ranges::stable_sort(list,
                             [](const json* a, const json* b) { return a->at("order") > b->at("order"); });
    for (const json* node : list) {
        if (node->contains("children")) {
            draw(pen, node->at("children"), images);
            continue;
        }
        if (!node->contains("x")) continue;
        const double width = node->at("width"), height = node->at("height");
        const double x = node->at("x").get<double>() - width / 2,
                     y = node->at("y").get<double>() - height / 2;
        const std::string name = node->at("name");
        const fs::path file = images / (node->at("type").get<std::string>() + ".png");
        const bool place =
            name.find("placeholder=1") != std::string::npos || name.find("rect=") != std::string::npos;
        if (!place && fs::exists(file)) {
            const Picture picture = readPicture(file);
            cairo_set_source_surface(pen, picture.cairo(), x, y);
            cairo_paint_with_alpha(pen, name.find("hide=1") == std::string::npos ? 1 : 0.3);
            continue;
        }
        const double dashes[] = {16, 16};
        cairo_set_source_rgba(pen, 0.541, 0.357, 0.820, 1);
        cairo_set_dash(pen, dashes, 2, 0);
        cairo_set_line_width(pen, 4);
        cairo_rectangle(pen, x, y, width, height);
        cairo_stroke(pen);
        cairo_set_font_size(pen, 36);
        cairo_move_to(pen, x + 12, y + 40);
        cairo_show_text(pen, node->at("key").get<std::string>().c_str());
    }
}

}  // namespace

std::vector<Job> layoutJobs(const fs::path& contentDir, const fs::path& resourceDir,
                            const std::shared_ptr<const HouseStyle>& style) {
    std::vector<Job> jobs;
    if (!fs::exists(contentDir / "layouts")) return jobs;
    for (const auto& entry : fs::directory_iterator(contentDir / "layouts")) {
        const fs::path svg = entry.path();
        if (svg.extension() != ".svg") continue;
        const fs::path tree = fs::path(svg).replace_extension(".json");
        Job job{.name = svg.lexically_relative(contentDir), .sources = {svg, tree, contentDir / "house.css"}};
        std::shared_ptr<const Layout> layout;
        try {
            layout = std::make_shared<const Layout>(svg, tree);
        } catch (const std::exception& error) {
            std::string reason = error.what();
            if (reason.find(svg.stem().string()) == std::string::npos) reason = tree.string() + ": " + reason;
            jobs.push_back(unreadable(job.name, reason));
            continue;
        }
        const fs::path folder = resourceDir / layout->to;
        job.outputs.push_back(folder / layout->file);
        for (const Group* group : layout->pictures) {
            job.outputs.push_back(folder / "images" / pictureName(*group));
            job.marks[job.outputs.back()] = group->marks;
        }
        job.run = [=] {
            std::vector<std::string> faults = layout->drawing.faults(*style);
            std::ranges::copy(layout->faults, std::back_inserter(faults));
            writeFile(folder / layout->file, layout->text());
            for (const Group* group : layout->pictures) {
                writePicture(layout->drawing.render(*group, *style), folder / "images" / pictureName(*group));
                std::ranges::move(edgeFaults(layout->drawing, *group, *style, layout->screenSides(*group)),
                                  std::back_inserter(faults));
            }
            if (!faults.empty()) throw Faults(std::move(faults));
        };
        jobs.push_back(std::move(job));
    }
    return jobs;
}

Picture layoutScreen(const fs::path& layoutJson) {
    const json layout = json::parse(readFile(layoutJson));
    Picture screen(layout.at("contentWidth"), layout.at("contentHeight"));
    const Pen pen(screen);
    cairo_select_font_face(pen, "Quicksand", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
    draw(pen, layout.at("layout"), layoutJson.parent_path() / "images");
    return screen;
}

}  // namespace content
