#include "lib/layout/layout_decode.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <tuple>

#include "engine/base/error.h"
#include "engine/display/image.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "lib/system/path_info.h"
#include "lib/system/screen.h"
#include "lib/system/split.h"

namespace ruxi {

namespace {

std::string layoutPath(const std::string& name) {
    return name.ends_with(".json") ? name : "assets/psd/" + name + "/layout.json";
}

struct Decoder {
    double contentWidth, contentHeight;
    std::string imagePath;

    std::vector<LayoutRecord> siblings(const Json& list) const {
        // A smaller order lies further in front.
        std::vector<const Json*> sorted;
        for (const Json& node : list) sorted.push_back(&node);
        std::ranges::stable_sort(sorted, std::greater(),
                                 [](const Json* node) { return node->value("order", 0.0); });
        std::vector<LayoutRecord> records;
        for (const Json* node : sorted) records.push_back(record(*node));
        return records;
    }

    LayoutRecord record(const Json& node) const {
        const std::string name = node.at("name");
        LayoutRecord record;
        record.key = node.value("key", name);
        record.setting = LayoutSetting(name);
        record.isGroup = node.value("isGroup", false);
        if (record.isGroup) {
            record.children = siblings(node.at("children"));
            return record;
        }
        record.x = node.at("x");
        record.y = node.at("y");
        record.width = node.at("width");
        record.height = node.at("height");
        if (node.contains("xScale") && node.contains("yScale"))
            record.scale = Vec2{node["xScale"], node["yScale"]};
        findPicture(record, node.value("type", ""));
        keepToEdges(record);
        return record;
    }

    void findPicture(LayoutRecord& record, const std::string& type) const {
        const std::string extension = record.setting.has("ext") ? record.setting.get("ext") : "png";
        record.filePath = imagePath + type + "." + extension;
        const std::vector<std::string> ref = splitText(record.setting.get("ref"), ',');
        if (ref.size() < 2) return;
        const std::string document = ref[0].ends_with(".psd") ? ref[0].substr(0, ref[0].size() - 4) : ref[0];
        record.filePath = getImagePath(document) + ref[1] + "." + extension;
        const std::optional<PictureSize> size = recordedSize(record.filePath);
        if (!size) return;
        record.width = size->width;
        record.height = size->height;
    }

    void keepToEdges(LayoutRecord& record) const {
        const Screen area = screen();
        const std::set<std::string>& anchor = record.setting.anchor();
        if (anchor.contains("L")) record.x += area.L;
        if (anchor.contains("R")) record.x = area.R - (contentWidth - record.x);
        if (anchor.contains("T")) record.y += area.T;
        if (anchor.contains("B")) record.y = area.B - (contentHeight - record.y);
    }
};

std::shared_ptr<const Layout> decode(const std::string& path) {
    const std::optional<Json> json = Data.loadJson(path, Folder::resource);
    if (!json) throw ProgramError("cannot read the layout " + path);
    try {
        const Layout size{json->at("contentWidth"), json->at("contentHeight")};
        const Decoder decoder{size.contentWidth, size.contentHeight, getImagePath(path)};
        return std::make_shared<Layout>(size.contentWidth, size.contentHeight,
                                        decoder.siblings(json->at("layout")));
    } catch (const Json::exception& error) {
        throw ProgramError("the layout " + path + " makes no sense: " + error.what());
    }
}

}  // namespace

LayoutSetting::LayoutSetting(const std::string& text) {
    for (const std::string& piece : splitText(text, ';')) {
        const std::size_t sign = piece.find('=');
        if (sign == std::string::npos) continue;
        const std::string value = piece.substr(sign + 1);
        values_[piece.substr(0, sign)] = value.substr(0, value.find('='));
    }
    for (std::string edge : splitText(get("anchor"), ',')) {
        std::ranges::transform(edge, edge.begin(), [](unsigned char letter) { return std::toupper(letter); });
        anchor_.insert(edge);
    }
}

std::string LayoutSetting::get(std::string_view key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? "" : found->second;
}

double LayoutSetting::number(std::string_view key) const {
    return std::strtod(get(key).c_str(), nullptr);
}

std::shared_ptr<const Layout> createLayoutJson(const std::string& name) {
    // Its layers keep to the edges of the screen.
    static std::map<std::tuple<std::string, double, double>, std::weak_ptr<const Layout>> cache;
    const std::string path = layoutPath(name);
    std::weak_ptr<const Layout>& cached = cache[{path, screen().RW, screen().RH}];
    // Whoever works on a layout wants to see it as it is now.
    std::shared_ptr<const Layout> layout = app().config.testMode ? nullptr : cached.lock();
    if (!layout) cached = layout = decode(path);
    return layout;
}

std::string getImagePath(const std::string& name) {
    return pathinfo(layoutPath(name)).dirname + "images/";
}

}  // namespace ruxi
