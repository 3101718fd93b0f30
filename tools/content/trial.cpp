/*
 * Draws a page of 1000 by 1000 pixels that shows brush tips in use: rows of waves, then a small
 * scene over a grid. trialPage joins tips, sizes and spacings into Brush values and passes them to
 * Page with a Path, a function from 0 to 1 that yields points. Page::stroke walks the path and
 * sets stamps, each painting one frame of the tip in the current colour. All stamps share one
 * random generator, so adding or moving a stroke also changes the picks for those drawn after it.
 */
#include "trial.h"

#include <cmath>
#include <functional>
#include <nlohmann/json.hpp>
#include <numbers>
#include <vector>

#include "noise.h"
#include "sheets.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {

namespace {

constexpr double kInkColour[] = {0.290, 0.184, 0.227}, kTomato[] = {0.949, 0.337, 0.235},
                 kOcean[] = {0.208, 0.400, 0.788}, kLeaf[] = {0.424, 0.776, 0.416},
                 kSunflower[] = {1.000, 0.816, 0.290}, kGrape[] = {0.541, 0.357, 0.820},
                 kSky[] = {0.286, 0.710, 0.910};

// A brush picture and the frames in it that can serve as a stamp. Without a JSON list beside the
// picture, the whole picture is the only frame.
struct Tip {
    Picture picture;
    std::vector<Sheet::Frame> frames;

    explicit Tip(const fs::path& file) : picture(readPicture(file)) {
        const fs::path list = fs::path(file).replace_extension(".json");
        if (fs::exists(list)) {
            const json sheet = json::parse(readFile(list));
            for (const json& f : sheet.at("sheet").at("frames"))
                frames.push_back({f.at("x"), f.at("y"), f.at("width"), f.at("height")});
        } else {
            frames.push_back({0, 0, picture.width(), picture.height()});
        }
    }
};

// size is the width of a stamp in pixels and spacing the share of it between two stamps: 25 with
// 0.225 sets one about every 5.6 pixels. The tip is held by reference and must outlive the brush.
struct Brush {
    const Tip& tip;
    double size, spacing;
    int spread = 0;  // how far stamps are thrown to the sides, in two passes; they keep their angle then
};

struct Place {
    double x, y;
};
using Path = std::function<Place(double)>;  // for 0 to 1

class Page {
  public:
    Page(int width, int height) : picture(width, height), pen(picture) {}

    void cover(const fs::path& tile, double top) {
        const Picture paper = readPicture(tile);
        // The tile repeats from the page's corner, not from top. The rectangle may reach below the
        // page, where Cairo cuts it off.
        cairo_set_source_surface(pen, paper.cairo(), 0, 0);
        cairo_pattern_set_extend(cairo_get_source(pen), CAIRO_EXTEND_REPEAT);
        cairo_rectangle(pen, 0, top, picture.width(), picture.height());
        cairo_fill(pen);
    }

    void stroke(const Brush& brush, const double (&colour)[3], const Path& path) {
        cairo_set_source_rgb(pen, colour[0], colour[1], colour[2]);
        // Samples the path finely and stamps only once the distance from the last stamp is large
        // enough, so stamps are evenly spaced however fast the path moves.
        constexpr int steps = 20000;
        for (int sweep = 0; sweep < (brush.spread ? 2 : 1); ++sweep) {
            Place last = path(0);
            for (int i = 1; i < steps; ++i) {
                const Place p = path(double(i) / steps);
                const double dx = p.x - last.x, dy = p.y - last.y, way = std::hypot(dx, dy);
                // Also keeps way above zero for the divisions below, as long as size and spacing
                // are positive.
                if (way < brush.size * brush.spacing) continue;
                last = p;
                // Throws the stamp sideways by at most spread pixels: 10 and 9 give 9. (dy, -dx) /
                // way is the unit vector across the stroke. Without spread the shift is zero.
                const double aside = random.whole(-brush.spread, brush.spread) * random.whole(8, 10) * 0.1;
                stamp(brush, {p.x + dy / way * aside, p.y - dx / way * aside},
                      brush.spread ? 0 : std::atan2(dy, dx));
            }
        }
    }

    void dot(const Brush& brush, const double (&colour)[3], Place p) {
        cairo_set_source_rgb(pen, colour[0], colour[1], colour[2]);
        stamp(brush, p, 0);
    }

    // Declared before pen, which is built from it.
    Picture picture;

  private:
    void stamp(const Brush& brush, Place p, double angle) {
        const Sheet::Frame& frame = brush.tip.frames[random.whole(0, int(brush.tip.frames.size()) - 1)];
        const double scale = brush.size / frame.width;
        cairo_save(pen);
        // These steps act on the frame in reverse order: its centre moves to the origin, then it
        // is scaled, turned and put at p.
        cairo_translate(pen, p.x, p.y);
        cairo_rotate(pen, angle);
        cairo_scale(pen, scale, scale);
        cairo_translate(pen, -frame.width / 2.0, -frame.height / 2.0);
        // The clip keeps neighbouring frames of the same picture out of the stamp; cairo_restore
        // lifts it again.
        cairo_rectangle(pen, 0, 0, frame.width, frame.height);
        cairo_clip(pen);
        cairo_pattern_t* ink = cairo_pattern_create_for_surface(brush.tip.picture.cairo());
        cairo_pattern_set_filter(ink, CAIRO_FILTER_BILINEAR);
        cairo_matrix_t place;
        // A pattern matrix leads from the page to the picture, so adding frame.x and frame.y
        // brings the frame's corner to 0,0.
        cairo_matrix_init_translate(&place, frame.x, frame.y);
        cairo_pattern_set_matrix(ink, &place);
        // Uses only the alpha of the tip; the colour is the source set by stroke or dot.
        cairo_mask(pen, ink);
        cairo_pattern_destroy(ink);
        cairo_restore(pen);
    }

    const Pen pen;
    Random random{7};
};

Path wave(double x, double y, double width, double height) {
    return [=](double t) {
        // One full wave that flattens towards its end: with height 26 the first peak is 23.4 and
        // the second 18.2.
        return Place{x + t * width, y + height * std::sin(t * 2 * std::numbers::pi) * (1 - 0.4 * t)};
    };
}

Path oval(double x, double y, double rx, double ry) {
    return [=](double t) {
        // Runs a fortieth beyond the full turn, so that the end overlaps the start and the ring
        // closes.
        const double angle = t * 2.05 * std::numbers::pi;
        return Place{x + rx * std::cos(angle), y + ry * std::sin(angle)};
    };
}

Path line(Place a, Place b) {
    return [=](double t) { return Place{a.x + (b.x - a.x) * t, a.y + (b.y - a.y) * t}; };
}

// To and fro inside an oval, as a child colours in.
Path scribble(double x, double y, double rx, double ry, int turns) {
    return [=](double t) {
        // asin of sin makes a zigzag of straight lines, scaled here to run between -1 and 1.
        const double across = std::asin(std::sin(t * turns * std::numbers::pi)) * 2 / std::numbers::pi;
        // The factor 0.96 leaves a fifth of the width at top and bottom, where a true oval would
        // shrink to a point. The terms with across below slant the lines.
        const double down = 2 * t - 1, half = std::sqrt(1 - down * down * 0.96);
        return Place{x + rx * half * across - 0.15 * ry * across, y + ry * down + 0.2 * rx * across};
    };
}

}  // namespace

Picture trialPage(const fs::path& images) {
    const Tip outlineTip(images / "brushes/sprites/brush_random_crayon02.png");
    const Tip colourTip(images / "brushes/sprites/brush_random_crayon06.png");
    const Tip flecksTip(images / "brushes/brush_test01.png");
    const auto outline = [&](double size) { return Brush{outlineTip, size, 0.225}; };
    const auto colour = [&](double size) { return Brush{colourTip, size, 0.15}; };
    const Brush flecks{flecksTip, 10, 0.035, 15}, broadFlecks{flecksTip, 14, 0.035, 20};

    Page page(1000, 1000);
    page.cover(images / "bg_texture.jpg", 0);
    page.cover(images / "scene/game/grid.png", 500);
    // Columns start at 40, 370 and 700; waves 270 wide leave gaps of 60.
    const auto row = [&](int column, double y, const Brush& brush, const double(&c)[3]) {
        page.stroke(brush, c, wave(40 + column * 330, y, 270, 26));
    };
    row(0, 50, outline(25), kInkColour), row(1, 50, outline(25), kTomato), row(2, 50, colour(30), kOcean);
    row(0, 140, outline(40), kInkColour), row(1, 140, outline(40), kOcean), row(2, 140, colour(45), kLeaf);
    row(0, 245, outline(61), kInkColour), row(1, 245, outline(61), kLeaf), row(2, 245, colour(60), kGrape);
    row(0, 345, flecks, kInkColour), row(1, 345, flecks, kTomato), row(2, 345, flecks, kSunflower);
    row(0, 445, broadFlecks, kOcean), row(1, 445, broadFlecks, kGrape), row(2, 445, broadFlecks, kSky);

    // A sun, a balloon and a flower.
    page.stroke(flecks, kSunflower, scribble(190, 740, 105, 105, 9));
    page.stroke(outline(30), kInkColour, oval(190, 740, 130, 125));
    for (int i = 0; i < 9; ++i) {
        // Nine steps of 0.7 make 6.3, about one full turn, so the rays stand evenly around the
        // sun.
        const double a = i * 0.7, c = std::cos(a), s = std::sin(a);
        page.stroke(outline(30), kTomato,
                    line({190 + 155 * c, 740 + 150 * s}, {190 + 195 * c, 740 + 190 * s}));
    }
    page.dot(outline(40), kInkColour, {150, 720});
    page.dot(outline(40), kInkColour, {230, 720});
    page.stroke(outline(25), kInkColour, [](double t) {
        return Place{140 + 100 * t, 765 + 32 * std::sin(t * std::numbers::pi)};
    });
    page.stroke(broadFlecks, kTomato, scribble(520, 680, 95, 115, 8));
    page.stroke(outline(40), kInkColour, oval(520, 680, 120, 140));
    page.stroke(outline(25), kInkColour, [](double t) {
        return Place{520 + 16 * std::sin(t * 7), 825 + 140 * t};
    });
    page.stroke(colour(45), kLeaf, line({825, 790}, {815, 980}));
    for (int i = 0; i < 5; ++i) {
        // 1.257 is about a fifth of a turn, for five petals; -0.3 tilts the flower.
        const double a = i * 1.257 - 0.3, x = 825 + 72 * std::cos(a), y = 690 + 72 * std::sin(a);
        page.stroke(colour(50), kGrape, scribble(x, y, 34, 34, 5));
        page.stroke(outline(25), kInkColour, oval(x, y, 46, 46));
    }
    // Drawn after the petals so that the centre lies on top of them.
    page.stroke(colour(40), kSunflower, scribble(825, 690, 28, 28, 5));
    // A member is not moved by a plain return, hence the explicit move.
    return std::move(page.picture);
}

}  // namespace content
