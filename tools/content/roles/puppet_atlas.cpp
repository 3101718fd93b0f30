/*
 * Packs pictures onto one page and writes a text that tells where each of them lies. Pictures
 * marked as turned are rotated first, so the sheet is laid out with the sizes they have on the
 * page. Pictures, sizes and frames share one order, and the text is written by that common index.
 */
#include "puppet_atlas.h"

#include <sstream>

#include "../sheets.h"

namespace content {

namespace {

Picture onPage(const AtlasPicture& part) {
    const Picture& upright = part.picture;
    if (!part.isTurned) return upright.scaled(1);
    Picture turned(upright.height(), upright.width());
    const Pen pen(turned);
    // Sends (x, y) to (y, width - x). In a picture 30 wide and 10 high the top right corner (30,
    // 0) goes to (0, 0) and the top left one to (0, 30), which fills a page area 10 wide and 30
    // high.
    const cairo_matrix_t quarterTurn{0, -1, 1, 0, 0, double(upright.width())};
    cairo_transform(pen, &quarterTurn);
    cairo_set_source_surface(pen, upright.cairo(), 0, 0);
    cairo_paint(pen);
    return turned;
}

}  // namespace

void writeAtlas(const std::vector<AtlasPicture>& pictures, const std::filesystem::path& file) {
    constexpr int kWidest = 1024;
    std::vector<Picture> placed;
    std::vector<Size> sizes;
    for (const AtlasPicture& part : pictures) {
        const Picture& picture = placed.emplace_back(onPage(part));
        sizes.push_back({picture.width(), picture.height()});
    }
    const Sheet sheet(sizes, kWidest);
    const std::filesystem::path page = std::filesystem::path(file).replace_extension(".png");
    writePicture(sheet.paint(placed), page);

    std::ostringstream text;
    text << std::boolalpha << '\n' << page.filename().string();
    text << "\nsize: " << sheet.width << ',' << sheet.height;
    text << "\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n";
    for (size_t i = 0; i < pictures.size(); ++i) {
        // The size is that of the upright picture even if it lies turned; "rotate" tells that its
        // sides are swapped on the page.
        const auto& [name, picture, isTurned] = pictures[i];
        const std::string size = std::to_string(picture.width()) + ", " + std::to_string(picture.height());
        text << name << "\n  rotate: " << isTurned;
        text << "\n  xy: " << sheet.frames[i].x << ", " << sheet.frames[i].y;
        text << "\n  size: " << size << "\n  orig: " << size << "\n  offset: 0, 0\n  index: -1\n";
    }
    writeFile(file, text.str());
}

}  // namespace content
