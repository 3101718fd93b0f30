#include "level_kit.h"

#include <libxml/parser.h>

#include <algorithm>
#include <map>

#include "export_shapes.h"
#include "level_words.h"

using ruxi::Vec2;

namespace content {

namespace {

constexpr int kLargestSheet = 2048;

std::string textOf(xmlNode* node, const char* attribute) {
    const std::unique_ptr<xmlChar, xmlFreeFunc> value(xmlGetNoNsProp(node, BAD_CAST attribute), xmlFree);
    return value ? reinterpret_cast<char*>(value.get()) : "";
}

Vec2 pointOf(xmlNode* node, const char* x, const char* y) {
    return {std::atof(textOf(node, x).c_str()), std::atof(textOf(node, y).c_str())};
}

Vec2 middleOf(xmlNode* rect) {
    return pointOf(rect, "x", "y") + pointOf(rect, "width", "height") * 0.5;
}

Json shapeOf(xmlNode* node, Vec2 middle) {
    if (xmlStrEqual(node->name, BAD_CAST "rect"))
        return {{"box", flatList({pointOf(node, "width", "height"), middleOf(node) - middle})}};
    if (xmlStrEqual(node->name, BAD_CAST "circle")) {
        if (pointOf(node, "cx", "cy") != middle)
            throw std::runtime_error("\"" + textOf(node, "id") +
                                     "\": a circle must lie in the middle of its picture");
        return {{"circle", std::atof(textOf(node, "r").c_str())}};
    }
    Json corners = Json::array();
    for (const Vec2 corner : ExportCurve(textOf(node, "d")).flattened())
        corners.push_back(flatList({corner - middle}));
    return {{"outline", corners}};
}

// The shapes of the picture "x" follow its frame, as "x.shape", "x.shape2" …
void collectShapes(xmlNode* parent, std::map<std::string, Json>& shapes) {
    Vec2 middle;
    for (xmlNode* node = xmlFirstElementChild(parent); node; node = xmlNextElementSibling(node)) {
        const std::string id = textOf(node, "id");
        if (id.ends_with(".box")) middle = middleOf(node);
        if (const std::size_t at = id.find(".shape"); at != id.npos)
            shapes[id.substr(0, at)].push_back(shapeOf(node, middle));
        collectShapes(node, shapes);
    }
}

}  // namespace

Kit::Kit(const std::filesystem::path& svg) : name(svg.stem()), drawing(svg) {
    const std::unique_ptr<xmlDoc, void (*)(xmlDoc*)> doc(xmlReadFile(svg.c_str(), nullptr, XML_PARSE_NONET),
                                                         xmlFreeDoc);
    std::map<std::string, Json> shapes;
    collectShapes(xmlDocGetRootElement(doc.get()), shapes);

    std::vector<Group> groups = drawing.groups();
    std::ranges::stable_sort(groups, std::greater(), &Group::height);
    std::vector<Size> sizes;
    for (const Group& group : groups) sizes.push_back({group.width, group.height});
    sheet_ = Sheet(sizes, kLargestSheet);
    if (std::max(sheet_.width, sheet_.height) > kLargestSheet)
        throw std::runtime_error("its pictures do not fit on one sheet: begin a second kit");
    for (std::size_t i = 0; i < groups.size(); ++i) {
        const Json whole = Json::array({{{"box", {groups[i].width, groups[i].height}}}});
        items_.push_back(
            {groups[i], sheet_.frames[i], shapes.contains(groups[i].id) ? shapes[groups[i].id] : whole});
    }
}

const Kit::Item& Kit::item(const std::string& id) const {
    for (const Item& item : items_)
        if (item.group.id == id) return item;
    throw std::runtime_error("the kit \"" + name + "\" has no picture \"" + id + "\"");
}

Json Kit::animation(const std::string& id) const {
    Json frames = Json::array();
    for (int number = 1; const Group* group = drawing.find(id + "-" + std::to_string(number)); ++number)
        frames.push_back(
            {{"spriteframe", group->id}, {"delayPerUnit", 1.0}, {"notifications", Json::object()}});
    return {{"UniqueName", id},
            {"SheetName", name},
            {"SheetImage", name + ".png"},
            {"Frames", frames},
            {"DelayPerUnit", kFrameTime},
            {"Loop", true},
            {"Repetitions", 1},
            {"RestoreOriginalFrame", false},
            {"StartAtLaunch", true}};
}

Json Kit::sheetDocument() const {
    Json sprites = Json::object(), animations = Json::array();
    for (const Item& item : items_) {
        const std::string& id = item.group.id;
        Json plain = Json::object(), texture = textureProperties(plain);
        texture["Frame"] = formText({item.frame.x, item.frame.y, item.frame.width, item.frame.height});
        texture["Name"] = id;
        texture["SpriteSize"] = formText(flatList({item.size()}));
        sprites[id] = {
            {"IsSHSprite", true},           {"SHSheetName", name},
            {"SHSpriteName", id},           {"SheetImage", name + ".png"},
            {"TextureProperties", texture}, {"PhysicProperties", spriteBody("dynamic", item.shapes)}};
        if (id.ends_with("-1")) animations.push_back(animation(id.substr(0, id.size() - 2)));
    }
    const Json sheet = {{"SheetName", name},
                        {"SheetImage", name + ".png"},
                        {"NpotSize", formText({sheet_.width, sheet_.height})},
                        {"Sheet_Sprites_Info", sprites}};
    return {{"Author", kAuthor},
            {"CreatedWith", "Quiltsheet"},
            {"SHEETS_INFO", Json::array({sheet})},
            {"SH_ANIMATIONS_LIST", animations}};
}

Picture Kit::paint(const HouseStyle& style) const {
    std::vector<Picture> pictures;
    for (const Item& item : items_) pictures.push_back(drawing.render(item.group, style));
    return sheet_.paint(pictures);
}

}  // namespace content
