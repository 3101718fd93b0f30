/*
 * Builds the jobs that turn SVG drawings into stickers: a full-size picture with a white rim for
 * each group, a sheet of small copies, and a layout row that places those copies. stickerJobs
 * opens a set and wraps it in a Batch, which goes to makeStickers and, if it belongs in a row, to
 * makeRow. Both derive keys from prefix and group id and sizes from rowSize, so sheet and row
 * agree. Keys, sizes and row text are fixed while the jobs are built; pictures are rendered when a
 * job runs.
 */
#include "stickers.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "sheets.h"

namespace fs = std::filesystem;
using nlohmann::ordered_json;

namespace content {

namespace {

constexpr int kRim = 8;  // white paper around a sticker
constexpr int kRowHeight = 220, kRowGap = 40;

constexpr struct {
    const char *name, *fill;
} kLetterColours[] = {
    {"white", "cloud"}, {"red", "tomato"}, {"yellow", "sunflower"}, {"green", "leaf"}, {"blue", "ocean"}};

// Distance from every pixel to the nearest one that is set: exact, one direction after the other.
class Distances {
  public:
    // Works on squared distances, columns first and then rows, so that the second pass adds the
    // horizontal part to the vertical one. With only (0,0) set, the column pass leaves 16 at
    // (0,4), and the row pass makes that 9 + 16 = 25 at (3,4), so at() returns 5. If no pixel is
    // set, at() gives a large finite number instead of a distance.
    Distances(const std::vector<bool>& set, int width, int height) : width(width), squared(set.size()) {
        constexpr float far = 1e9f;
        for (size_t i = 0; i < set.size(); ++i) squared[i] = set[i] ? 0 : far;
        for (int x = 0; x < width; ++x) sweep(size_t(x), size_t(width), height);
        for (int y = 0; y < height; ++y) sweep(size_t(y) * width, 1, width);
    }
    float at(int x, int y) const { return std::sqrt(squared[size_t(y) * width + x]); }

  private:
    // The lower envelope of one parabola per pixel of the line.
    void sweep(size_t start, size_t step, int count) {
        // These buffers are reused from call to call. The input is copied into line because the
        // results overwrite the same cells of squared.
        line.resize(count);
        hull.resize(count);
        from.resize(count + 1);
        for (int i = 0; i < count; ++i) line[i] = squared[start + i * step];
        // hull[0..last] holds the pixels whose parabolas are lowest somewhere, from left to right;
        // hull[j] rules between from[j] and from[j + 1]. That is why from needs one entry more
        // than there are pixels.
        int last = 0;
        hull[0] = 0;
        from[0] = -1e9f;
        from[1] = 1e9f;
        for (int i = 1; i < count; ++i) {
            float meet;
            while (true) {
                const int k = hull[last];
                // Where the parabolas of i and k cross. With value 0 at pixel 0 and value 4 at
                // pixel 4 this is (4 + 16) / 8 = 2.5, and both parabolas are 6.25 there.
                meet = ((line[i] + float(i) * i) - (line[k] + float(k) * k)) / (2.0f * (i - k));
                // If the crossing is not to the right of where the last parabola begins, that one
                // is lowest nowhere and is dropped. The test for 0 keeps the first entry from
                // being removed.
                if (meet > from[last] || last == 0) break;
                --last;
            }
            hull[++last] = i;
            from[last] = meet;
            from[last + 1] = 1e9f;
        }
        // The borders rise from left to right, so k only moves forward and a line takes linear
        // time. The closing 1e9 stops the walk.
        for (int i = 0, k = 0; i < count; ++i) {
            while (from[k + 1] < i) ++k;
            const float away = float(i - hull[k]);
            squared[start + i * step] = away * away + line[hull[k]];
        }
    }

    int width;
    std::vector<float> squared, line, from;
    std::vector<int> hull;
};

// The white paper under a sticker: its silhouette grown by the rim, with narrow gaps closed as scissors
// would.
Picture rim(const Drawing& drawing, const Group& group, const HouseStyle& style, const std::string& css) {
    // Works at double resolution for a smoother edge. The margin equals the full growth of 16
    // units, so the silhouette can swell without being cut off by the picture.
    constexpr int scale = 2, closing = 8, margin = closing + kRim;
    const Picture art = drawing.render(group, style, {.margin = margin, .scale = scale, .css = css});
    const int width = art.width(), height = art.height();
    std::vector<bool> set(size_t(width) * height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) set[size_t(y) * width + x] = art.alpha(x, y) > 127;
    const Distances outside(set, width, height);
    // Marks what lies outside the silhouette grown by 16 units, 32 pixels here. Measuring from
    // these pixels and shrinking by 8 units leaves a net rim of 8. A slot 20 units wide between
    // long parallel sides fills up in the growth and stays filled, whereas a plain rim of 8 would
    // leave 4 units open.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            set[size_t(y) * width + x] = outside.at(x, y) > scale * (kRim + closing);
    const Distances inside(set, width, height);

    Picture paper(group.width, group.height);
    for (int y = 0; y < paper.height(); ++y) {
        for (int x = 0; x < paper.width(); ++x) {
            float cover = 0;
            for (int j = 0; j < scale; ++j)
                for (int i = 0; i < scale; ++i)
                    cover += std::clamp(
                        inside.at((x + margin) * scale + i, (y + margin) * scale + j) - scale * closing, 0.0f,
                        1.0f);
            // Averages four samples, each between 0 and 1, and copies the result into all four
            // bytes: white with premultiplied alpha, as Cairo expects. A cover of 2 gives 128,
            // hence 0x80808080.
            paper.row(y)[x] = uint32_t(std::lround(cover * 255 / (scale * scale))) * 0x01010101u;
        }
    }
    return paper;
}

Picture sticker(const Drawing& drawing, const Group& group, const HouseStyle& style, const std::string& css,
                std::vector<std::string>& faults) {
    const Picture art = drawing.render(group, style, {.css = css});
    // Looks for ink in the outermost 8 pixels, where the rim would run past the picture's edge. An
    // alpha up to 64 is tolerated. The fault is only noted, and the sticker is still made.
    bool close = false;
    for (int y = 0; y < art.height(); ++y)
        for (int x = 0; x < art.width(); ++x)
            if (std::min({x, y, art.width() - 1 - x, art.height() - 1 - y}) < kRim)
                close |= art.alpha(x, y) > 64;
    if (close)
        faults.push_back(drawing.where(group) +
                         "a sticker leaves 10 units free on each side, for its white rim");
    // The paper comes first and the drawing is painted over it; the other way round the white
    // would cover the art.
    Picture result = rim(drawing, group, style, css);
    const Pen pen(result);
    cairo_set_source_surface(pen, art.cairo(), 0, 0);
    cairo_paint(pen);
    return result;
}

// Only shrinks: a group 440 high gets 0.5, one 110 high stays at 1.
double rowScale(const Group& group) {
    return std::min(1.0, double(kRowHeight) / group.height);
}
Size rowSize(const Group& group) {
    return {int(std::lround(group.width * rowScale(group))),
            int(std::lround(group.height * rowScale(group)))};
}

// One drawing in one colour: full stickers and the sheet of small ones.
struct Batch {
    // Shared, so that the jobs, which keep copies of the batch, hold the drawing alive, and all
    // letter colours use the same one.
    std::shared_ptr<const Drawing> drawing;
    std::string prefix;  // stands before the group's id in the key
    std::string css;
    fs::path sheet;  // without ending
};

Job makeStickers(const Batch& batch, const fs::path& contentDir, const fs::path& resourceDir,
                 const std::string& name, const std::shared_ptr<const HouseStyle>& style) {
    const fs::path folder = resourceDir / "assets/images/scene/draw/export/pasters";
    Job job{
        .name = name, .sources = {batch.drawing->path(), contentDir / "house.css"}, .settings = batch.css};
    const fs::path picture = batch.sheet.string() + ".png", list = batch.sheet.string() + ".json";
    job.outputs = {picture, list};
    std::vector<Size> sizes;
    std::vector<std::string> keys;
    // Keys, sizes and outputs follow the order of groups(), because run looks up the group by the
    // same index.
    for (const Group& group : batch.drawing->groups()) {
        keys.push_back(batch.prefix + group.id);
        sizes.push_back(rowSize(group));
        job.outputs.push_back(folder / (keys.back() + ".png"));
    }
    // Captures by value, since the job runs after this function has returned.
    job.run = [=] {
        std::vector<std::string> faults = batch.drawing->faults(*style);
        std::vector<Picture> small;
        for (size_t i = 0; i < keys.size(); ++i) {
            const Group& group = batch.drawing->groups()[i];
            const Picture full = sticker(*batch.drawing, group, *style, batch.css, faults);
            writePicture(full, folder / (keys[i] + ".png"));
            // Scaled from the finished sticker, so the rim shrinks along with the drawing.
            small.push_back(full.scaled(rowScale(group)));
        }
        const Sheet sheet(sizes);
        writePicture(sheet.paint(small), picture);
        writeFile(list, sheet.text(keys));
        // Thrown last, so that one run reports the faults of all groups and the pictures are
        // already written.
        if (!faults.empty()) throw Faults(std::move(faults));
    };
    return job;
}

// The row of a set: places of the small stickers, from left to right.
Job makeRow(const std::vector<Batch>& batches, const fs::path& file, const std::string& name) {
    // x is the centre of a sticker, while left is its left edge. Widths of 200 and 100 give x =
    // 100 and then 240 + 50 = 290. The total is 380 - 40 = 340, as the gap after the last sticker
    // is taken off.
    ordered_json row = ordered_json::array();
    int left = 0;
    for (const Batch& batch : batches) {
        for (const Group& group : batch.drawing->groups()) {
            const Size size = rowSize(group);
            const std::string key = batch.prefix + group.id;
            row.push_back({{"name", key},
                           {"key", key},
                           {"type", key},
                           {"x", left + size.width / 2.0},
                           {"y", kRowHeight / 2},
                           {"width", size.width},
                           {"height", size.height},
                           {"order", row.size() + 1}});
            left += size.width + kRowGap;
        }
    }
    const ordered_json group{
        {"name", "row"}, {"key", "row"}, {"isGroup", true}, {"order", 1}, {"children", row}};
    const ordered_json document{{"contentWidth", left - kRowGap},
                                {"contentHeight", kRowHeight},
                                {"layout", ordered_json::array({group})}};
    const std::string text = document.dump(1) + "\n";
    return {.name = name, .settings = text, .outputs = {file}, .run = [=] { writeFile(file, text); }};
}

}  // namespace

std::vector<Job> stickerJobs(const fs::path& contentDir, const fs::path& resourceDir,
                             const std::shared_ptr<const HouseStyle>& style) {
    std::vector<Job> jobs;
    const fs::path sources = contentDir / "stickers", sheets = resourceDir / "assets/images/sprite/pasters",
                   rows = resourceDir / "assets/layout";
    // A missing file gives null and its set is skipped. A file that fails to load also gives null,
    // but leaves a job with the error message, so the other sets still get their jobs.
    const auto open = [&](const std::string& set) -> std::shared_ptr<const Drawing> {
        const fs::path svg = sources / (set + ".svg");
        if (!fs::exists(svg)) return nullptr;
        try {
            return std::make_shared<const Drawing>(svg);
        } catch (const std::exception& error) {
            jobs.push_back(unreadable("stickers/" + set + ".svg", error.what()));
            return nullptr;
        }
    };

    for (const std::string set : {"deco", "mix", "character"}) {
        const auto drawing = open(set);
        if (!drawing) continue;
        // Prefix and css stay empty, so the group's id alone is the key.
        const Batch batch{.drawing = drawing, .sheet = sheets / set};
        jobs.push_back(makeStickers(batch, contentDir, resourceDir, "stickers/" + set + ".svg", style));
        jobs.push_back(makeRow({batch}, rows / ("pasters_" + set + ".json"), "stickers/" + set + " row"));
    }

    std::vector<Batch> letters;
    if (const auto drawing = open("letter")) {
        ordered_json colours = ordered_json::array();
        for (const auto& colour : kLetterColours) {
            const std::string fill = style->fill(colour.fill);
            const Batch batch{.drawing = drawing,
                              .prefix = std::string("abc_") + colour.name + "_",
                              .css = ".letter { fill: " + fill + " }",
                              .sheet = sheets / "letter" / colour.name};
            jobs.push_back(makeStickers(batch, contentDir, resourceDir,
                                        std::string("stickers/letter-") + colour.name, style));
            // All colours get stickers and a sheet, but only the first, white, gets a place in the
            // letter row.
            if (letters.empty()) letters.push_back(batch);
            colours.push_back({{"name", colour.name}});
        }
        const std::string text = ordered_json{{"pasters/letter", colours}}.dump(1) + "\n";
        const fs::path file = resourceDir / "assets/block_colors_info.json";
        jobs.push_back({.name = "stickers/letter colours", .settings = text, .outputs = {file}, .run = [=] {
                            writeFile(file, text);
                        }});
    }
    if (const auto drawing = open("letter_normal")) {
        // Appended after the white letters, so these stand to their right in the shared row.
        letters.push_back({.drawing = drawing, .prefix = "abc_", .sheet = sheets / "letter/normal"});
        jobs.push_back(
            makeStickers(letters.back(), contentDir, resourceDir, "stickers/letter_normal.svg", style));
    }
    if (!letters.empty())
        jobs.push_back(makeRow(letters, rows / "pasters_letter.json", "stickers/letter row"));
    return jobs;
}

}  // namespace content
