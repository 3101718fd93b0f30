#include "app/car/document/car_config.h"

#include <algorithm>

#include "engine/display/image.h"
#include "engine/files/json_member.h"
#include "lib/assets/course_info.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "lib/system/path_info.h"

namespace ruxi::car {

const std::vector<std::string>& wheels() {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> list;
        const auto add = [&list](int first, int last) {
            for (int number = first; number <= last; ++number)
                list.push_back("0" + std::to_string(number) + ".png");
        };
        add(1, 7);
        add(30, 48);
        for (const std::string number : {"100", "200", "300", "500"})
            list.push_back("component-" + number + ".png");
        add(19, 19);
        add(54, 62);
        add(20, 29);
        add(50, 51);
        return list;
    }();
    return names;
}

bool isStockWheel(const std::string& path) {
    return std::ranges::any_of(wheels(),
                               [&path](const std::string& name) { return path == wheelImages + name; });
}

std::string CatalogueEntry::source() const {
    const std::string stem = pathinfo(filename).basename;
    if (sprite) return attachmentImages + "animations/" + stem + "_sprite";
    return spine ? "attachments/" + stem : attachmentImages + filename;
}

std::string CatalogueEntry::cellImage() const {
    if (!spine) return attachmentImages + filename;
    return "assets/spine/shape/attachments/" + pathinfo(filename).basename + "/images/" + templateFile;
}

std::vector<CatalogueEntry> attachments() {
    std::vector<CatalogueEntry> entries;
    const Json list =
        Data.loadJson("assets/attachments_order.json", Folder::resource).value_or(Json::array());
    for (const Json& entry : list)
        entries.push_back({.filename = strict::textOf(entry, "filename"),
                           .parent = strict::textOf(entry, "parent"),
                           .templateFile = strict::textOr(entry, "template", "template.png"),
                           .sprite = strict::boolOr(entry, "sprite", false),
                           .spine = strict::boolOr(entry, "spine", false),
                           .alarm = strict::boolOr(entry, "alarm", false),
                           .particle = strict::boolOr(entry, "particle", false)});
    return entries;
}

std::optional<CatalogueEntry> findAttachment(const std::string& name) {
    const std::vector<CatalogueEntry> entries = attachments();
    const auto entry = std::ranges::find(entries, name, &CatalogueEntry::filename);
    return entry == entries.end() ? std::nullopt : std::optional(*entry);
}

std::vector<std::string> courses() {
    std::vector<std::string> names;
    for (std::size_t key = 1; key <= courseInfo(app().config.age_suffix).size(); ++key)
        if (const std::string name = std::to_string(key); recordedSize(courseFile(name, "grey.png")))
            names.push_back(name);
    return names;
}

bool isCourse(const std::string& sceneName) {
    return std::ranges::count(courses(), sceneName) > 0;
}

std::string courseFile(const std::string& sceneName, const std::string& filename) {
    return app().config.course_dir + sceneName + "/" + filename;
}

}  // namespace ruxi::car
