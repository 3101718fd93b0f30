#include "app/car/document/course_layout.h"

#include "engine/base/error.h"
#include "engine/files/json_member.h"
#include "lib/layout/layout_decode.h"
#include "lib/storage/data_manager.h"

namespace ruxi::car {

std::vector<CourseElement> loadCourseLayout(const std::string& path, Folder folder) {
    const std::optional<Json> file = Data.loadJson(path, folder);
    if (!file || !memberOf(*file, "layout").is_object()) throw ProgramError("cannot read the layout " + path);
    const Json& layout = memberOf(*file, "layout");
    const auto placeOf = [](const Json& layer) {
        return Vec2{strict::numberOr(layer, "x", 0), strict::numberOr(layer, "y", 0)};
    };

    std::optional<Vec2> grey;
    for (const Json& layer : layout)
        if (strict::textOr(layer, "type", "") == "grey") grey = placeOf(layer);

    std::vector<CourseElement> elements;
    for (const auto& [key, layer] : layout.items()) {
        const std::string name = strict::textOr(layer, "name", "");
        const LayoutSetting setting(name);
        elements.push_back(
            {.key = key,
             .name = setting.get("n").empty() ? name : setting.get("n"),
             .size = {strict::numberOr(layer, "width", 0), strict::numberOr(layer, "height", 0)},
             .isHide = setting.get("visible") == "0",
             .localPos = grey ? std::optional(placeOf(layer) - *grey) : std::nullopt});
    }
    return elements;
}

}  // namespace ruxi::car
