/*
 * Packs pictures into one sheet: the constructor fixes the frames from the sizes alone, and the
 * list and the painting both follow them, so names and pictures must come in the order of the
 * sizes.
 */
#include "sheets.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace content {

Sheet::Sheet(const std::vector<Size>& sizes, int widest) {
    constexpr int gap = 4;
    int x = gap, y = gap, row = 0;
    for (const Size& size : sizes) {
        // A picture that is too wide still gets a row, as the first in it never wraps. With
        // `widest` 100, widths 50 and 60 land in two rows, as 58 + 60 + 4 is over 100.
        if (x > gap && x + size.width + gap > widest) {
            x = gap;
            y += row + gap;
            row = 0;
        }
        frames.push_back({x, y, size.width, size.height});
        x += size.width + gap;
        row = std::max(row, size.height);
        width = std::max(width, x);
        height = y + row + gap;
    }
}

std::string Sheet::text(const std::vector<std::string>& names) const {
    using nlohmann::ordered_json;
    ordered_json list = ordered_json::array();
    for (const Frame& f : frames)
        list.push_back({{"x", f.x}, {"y", f.y}, {"width", f.width}, {"height", f.height}});
    ordered_json document;
    document["sheet"] = {{"frames", list}, {"sheetContentWidth", width}, {"sheetContentHeight", height}};
    for (size_t i = 0; i < names.size(); ++i) document["frameIndex"][names[i]] = i + 1;
    return document.dump() + "\n";
}

Picture Sheet::paint(const std::vector<Picture>& pictures) const {
    Picture sheet(width, height);
    const Pen pen(sheet);
    for (size_t i = 0; i < frames.size(); ++i) {
        cairo_set_source_surface(pen, pictures[i].cairo(), frames[i].x, frames[i].y);
        cairo_paint(pen);
    }
    return sheet;
}

}  // namespace content
