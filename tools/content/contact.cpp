/*
 * Draws contact sheets, on which the finished files can be looked over together.
 * writeContactSheets groups the jobs by source and turns each output that exists into a cell
 * through makeCell, which picks a sound curve, a whole screen or a scaled picture. writeSheet then
 * places the cells in rows and paints them. Cells carry their size from the start but get their
 * position only in writeSheet.
 */
#include "contact.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iostream>
#include <map>

#include "layouts.h"
#include "picture.h"
#include "sound_file.h"
#include "trial.h"

namespace fs = std::filesystem;

namespace content {

namespace {

// Rows run from kGap to kSheetWidth - kGap, here 24 to 1536. kLabel is the room kept below each
// row for the names.
constexpr int kSheetWidth = 1560, kGap = 24, kLargest = 240, kButton = 80, kLabel = 22;
constexpr double kScreenScale = 0.4;

struct Colour {
    double red, green, blue;
};
// Parts from 0 to 1, as cairo takes them.
constexpr Colour kPaper{0.984, 0.965, 0.918}, kInk{0.290, 0.184, 0.227};
constexpr Colour kTints[] = {{0.949, 0.337, 0.235}, {0.208, 0.400, 0.788}, {0.424, 0.776, 0.416}};

void use(cairo_t* pen, Colour c, double alpha = 1) {
    cairo_set_source_rgba(pen, c.red, c.green, c.blue, alpha);
}

// Multiplies the picture with a colour, as the program does.
Picture tinted(const Picture& picture, Colour c) {
    Picture result(picture.width(), picture.height());
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            const uint32_t p = picture.row(y)[x];
            // Cuts one byte out of the pixel, scales it and puts it back in place, dropping the
            // fraction: 200 times 0.949 becomes 189. No factor exceeds 1, so a part cannot spill
            // into its neighbour.
            const auto part = [&](int shift, double by) {
                return uint32_t((p >> shift & 255) * by) << shift;
            };
            result.row(y)[x] = (p & 0xFF000000u) | part(16, c.red) | part(8, c.green) | part(0, c.blue);
        }
    }
    return result;
}

// One paint with a repeating source fills the whole surface, so the seams between the copies show
// just as they would in use.
Picture repeated(const Picture& picture, int across, int down) {
    Picture result(picture.width() * across, picture.height() * down);
    const Pen pen(result);
    cairo_set_source_surface(pen, picture.cairo(), 0, 0);
    cairo_pattern_set_extend(cairo_get_source(pen), CAIRO_EXTEND_REPEAT);
    cairo_paint(pen);
    return result;
}

// The comparison is case-sensitive: ".MP3" is not taken for a sound.
bool isSound(const fs::path& file) {
    return file.extension() == ".mp3" || file.extension() == ".wav";
}

// The layout of a car to paint over is no screen: it only tells places.
bool isScreen(const fs::path& file) {
    return file.filename() == "layout.json" && fs::exists(file.parent_path() / "images");
}

// The curve of a sound, loud parts high, with its length, peak and loudness.
Cell soundCell(const fs::path& file) {
    const std::vector<float> samples = readSound(file);
    const SoundFacts facts = measureSound(samples);
    Picture curve(kLargest, 80);
    const Pen pen(curve);
    use(pen, kTints[1]);
    for (int x = 0; x < curve.width(); ++x) {
        const auto at = [&](int column) {
            // Multiplying before dividing leaves no sample out: column 0 starts at the first
            // sample and column 240 is the end. With 48000 samples each column covers 200.
            return samples.begin() + long(samples.size()) * column / curve.width();
        };
        float loud = 0;
        for (auto i = at(x); i != at(x + 1); ++i) loud = std::max(loud, std::abs(*i));
        // The bar is centred on height 40: a loudness of 0.5 runs from 20 to 60. Silence, or a
        // column without samples, still gets a line one unit high.
        cairo_rectangle(pen, x, 40 - 40 * loud, 1, std::max(1.0f, 80 * loud));
    }
    cairo_fill(pen);
    char text[100];
    // Dividing by 44.1 gives milliseconds at 44100 samples a second, so 22050 samples read as 500
    // ms. snprintf cuts a long name to fit the buffer.
    std::snprintf(text, sizeof text, "%s  %.0f ms  %.0f / %.0f dB", file.stem().c_str(),
                  samples.size() / 44.1, facts.peak, facts.loudest);
    return wholeCell(text, std::move(curve));
}

Cell makeCell(const fs::path& file, const std::set<std::string>& marks) {
    if (isSound(file)) return soundCell(file);
    if (isScreen(file)) return wholeCell("the whole screen", layoutScreen(file).scaled(kScreenScale));
    Picture picture = readPicture(file);
    // The name gives the size before tiles are repeated or anything is scaled, so it is the size
    // of the file itself.
    Cell cell{.name = file.stem().string() + "  " + std::to_string(picture.width()) + "×" +
                      std::to_string(picture.height())};
    // Also decided before repeating, since a doubled tile would be measured wrongly.
    const bool button = picture.height() >= 100 && picture.height() <= 300 && picture.width() <= 320;
    if (marks.contains("tile")) picture = repeated(picture, 2, 2);
    if (marks.contains("tile-x")) picture = repeated(picture, 2, 1);
    const auto add = [&](const Picture& from, int largest) {
        // Shrinks by the longer side and never enlarges: 480×320 gets the factor 0.5, while 100×60
        // stays as it is.
        const double factor = std::min(1.0, double(largest) / std::max(from.width(), from.height()));
        cell.pictures.push_back(from.scaled(factor));
    };
    if (marks.contains("tint")) {
        // Half the usual limit, so that the three tinted copies fit side by side.
        for (const Colour colour : kTints) add(tinted(picture, colour), kLargest / 2);
    } else {
        add(picture, kLargest);
        if (button) add(picture, kButton);
    }
    for (const Picture& p : cell.pictures) {
        // Adds 8 units between neighbours but none before the first: 240 and 80 make 328.
        // writeSheet steps by the same 8 when it paints, so the two must change together.
        cell.width += p.width() + (cell.width ? 8 : 0);
        cell.height = std::max(cell.height, p.height());
    }
    return cell;
}

}  // namespace

// The size is read before the picture is moved into the cell.
Cell wholeCell(const std::string& name, Picture picture) {
    Cell cell{.name = name, .width = picture.width(), .height = picture.height()};
    cell.pictures.push_back(std::move(picture));
    return cell;
}

// Works in two passes, because the height of the sheet is known only once every cell has its
// place. The cells are taken by value, so positions are written to this function's own list.
void writeSheet(std::vector<Cell> cells, const std::string& title, const fs::path& file) {
    // Text can be measured only with a cairo context, and the sheet does not exist yet. The font
    // and size must match those used for the names below.
    Picture scratch(1, 1);
    const Pen ruler(scratch);
    cairo_select_font_face(ruler, "Quicksand", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
    cairo_set_font_size(ruler, 15);
    int x = kGap, y = 60, rowHeight = 0;
    for (Cell& cell : cells) {
        cairo_text_extents_t text;
        cairo_text_extents(ruler, cell.name.c_str(), &text);
        // A name wider than its pictures widens the place, so it cannot run into the next name.
        const int width = std::max(cell.width, int(std::ceil(text.x_advance)));
        // A cell too wide for any row stays where it is if it is the first, rather than leaving an
        // empty row above it.
        if (x > kGap && x + width > kSheetWidth - kGap) {
            x = kGap;
            y += rowHeight + kLabel + kGap;
            rowHeight = 0;
        }
        cell.x = x;
        cell.y = y;
        x += width + kGap;
        rowHeight = std::max(rowHeight, cell.height);
    }

    // Adds the last row, which the loop has not yet counted into y. A single row 240 high gives 60
    // + 240 + 22 + 24 = 346.
    const Picture sheet(kSheetWidth, y + rowHeight + kLabel + kGap);
    {
        // The pen lives only in this block, so it is gone before the sheet is written to its file.
        const Pen pen(sheet);
        use(pen, kPaper);
        cairo_paint(pen);
        cairo_select_font_face(pen, "Quicksand", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
        cairo_set_font_size(pen, 24);
        use(pen, kInk);
        cairo_move_to(pen, kGap, 36);
        cairo_show_text(pen, title.c_str());
        cairo_set_font_size(pen, 15);
        for (const Cell& cell : cells) {
            int left = cell.x;
            for (const Picture& picture : cell.pictures) {
                // The corners of the frame, so that its free room can be seen.
                use(pen, kInk, 0.25);
                cairo_set_line_width(pen, 1);
                // A line one unit wide centred on a half unit covers exactly one row of pixels,
                // here just outside the picture.
                cairo_rectangle(pen, left - 0.5, cell.y - 0.5, picture.width() + 1, picture.height() + 1);
                cairo_stroke(pen);
                cairo_set_source_surface(pen, picture.cairo(), left, cell.y);
                cairo_paint(pen);
                left += picture.width() + 8;
            }
            use(pen, kInk);
            cairo_move_to(pen, cell.x, cell.y + cell.height + 17);
            cairo_show_text(pen, cell.name.c_str());
        }
    }
    writePicture(sheet, file);
}

void writeContactSheets(const std::vector<Job>& jobs, const fs::path& folder) {
    // Jobs of one source begin with its path: one sheet for all of them.
    std::map<std::string, std::vector<const Job*>> sources;
    for (const Job& job : jobs) {
        // Sounds share one sheet for each folder instead of getting a sheet apiece. The first
        // output decides for the whole job.
        const bool sound = !job.outputs.empty() && isSound(job.outputs.front());
        // Takes the name up to the first space, or all of it if there is none.
        const std::string source = job.name.substr(0, job.name.find(' '));
        sources[sound ? fs::path(source).parent_path().string() : source].push_back(&job);
    }
    for (const auto& [source, list] : sources) {
        std::vector<Cell> cells;
        for (const Job* job : list) {
            for (const fs::path& output : job->outputs) {
                const bool shown = output.extension() == ".png" || output.extension() == ".jpg" ||
                                   isScreen(output) || isSound(output);
                // An output may be absent, for instance after a failed job; the sheet then shows
                // the others.
                if (!shown || !fs::exists(output)) continue;
                const auto marks = job->marks.find(output);
                cells.push_back(
                    makeCell(output, marks == job->marks.end() ? std::set<std::string>{} : marks->second));
                // This one file also triggers a page of brush trials, made from the folder two
                // levels above it.
                if (output.filename() == "brush_test01.png")
                    writePicture(trialPage(output.parent_path().parent_path()), folder / "brushes.png");
            }
        }
        if (cells.empty()) continue;
        // Turns the source path into a flat file name: "images/a.svg" is written as
        // "images-a.png".
        std::string name = fs::path(source).replace_extension().string();
        std::ranges::replace(name, '/', '-');
        writeSheet(std::move(cells), source, folder / (name + ".png"));
        std::cout << (folder / (name + ".png")).string() << "\n";
    }
}

}  // namespace content
