/*
 * Finds a size that is large enough for each character of a role, and looks at the thumbnails only
 * when no usable size is stored. What is returned has a positive width and height.
 */
#include "app/ui/scene_morphing/role_size.h"

#include <algorithm>

#include "engine/display/image.h"
#include "lib/storage/data_manager.h"

namespace ruxi::morphing {

namespace {

constexpr double thumbnailReduction = 4;

std::optional<Vec2> storedSize(const Combination& role) {
    const std::optional<Json> list = Data.loadJson(role.baseDirectory() + "/wh.json", Folder::resource);
    if (!list || !list->is_array() || list->size() < 2) return std::nullopt;
    const Json &width = (*list)[0], &height = (*list)[1];
    if (!width.is_number() || !height.is_number()) return std::nullopt;
    return Vec2{width.get<double>(), height.get<double>()};
}

Vec2 sizeByThumbnails(const Combination& role) {
    Vec2 largest;
    for (const WholeCharacter& each : getAllCharacters(role.data()))
        if (const auto size =
                recordedSize(role.baseDirectory() + "/record_thumbs/skeleton" + each.suffix + ".png"))
            largest = {std::max(largest.x, size->width), std::max(largest.y, size->height)};
    // Width and height are compared separately, so they may come from different characters:
    // thumbnails of 100 x 50 and 80 x 90 give 100 x 90, and 400 x 360 after scaling up.
    return largest * thumbnailReduction;
}

}  // namespace

std::optional<Vec2> largestRoleSize(const Combination& role) {
    const std::optional<Vec2> stored = storedSize(role);
    const Vec2 size = stored ? *stored : sizeByThumbnails(role);
    return size.x > 0 && size.y > 0 ? std::optional(size) : std::nullopt;
}

}  // namespace ruxi::morphing
