/*
 * Turns the lines and areas of a part into crayon strokes that look drawn by hand. drawWithCrayons
 * leads: Colouring fills the areas, outlineOf redraws the lines, and both give Movements in the
 * coordinates of the art. Only when all of these exist can their common middle be found, around
 * which strokeOf then places and rounds them. Chance is seeded from names and numbers, so the same
 * art gives the same strokes, and the order in which random numbers are drawn is part of the
 * result.
 */
#include "crayon.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <nlohmann/json.hpp>
#include <numbers>

#include "../noise.h"
#include "../picture.h"

namespace content {

namespace {

constexpr double kSmallPart = 300;  // parts below this are drawn with a finer crayon
constexpr double kOverlap = 10;     // of the ends of a closed line
// Short strokes are spaced at a third of their length, length / (4 - 1), to reach this number.
constexpr int kFewestPlaces = 4;

// FNV-1a over the bytes. std::hash may differ between standard libraries, and the strokes would
// differ with it.
uint64_t seedOf(const std::string& text) {
    uint64_t hash = 0xCBF29CE484222325ull;
    for (const unsigned char c : text) hash = (hash ^ c) * 0x100000001B3ull;
    return hash;
}

// Starts inside out, so that the first point sets all four sides. Without points the width and
// height are negative.
struct Box {
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    void add(Point p) {
        left = std::min(left, p.x), right = std::max(right, p.x);
        top = std::min(top, p.y), bottom = std::max(bottom, p.y);
    }
    double width() const { return right - left; }
    double height() const { return bottom - top; }
};

// A stroke before it is rounded and moved to the middle of its part.
struct Movement {
    std::vector<Point> points;
    int width;
    std::string colour;
    const char* brush;
};

// A hand wanders off its line by a hair, and comes back.
class Tremble {
  public:
    explicit Tremble(Random& random) : random(random) {
        for (double& phase : phases) phase = random.next() * 2 * std::numbers::pi;
    }
    // Two slow waves and a shake for each direction, at most 1.1 + 0.7 + 0.4 = 2.2 off the line.
    // `way` is the distance along the line. Each call draws two random numbers, x before y, so
    // calls must keep their order to give the same line again.
    Point at(double way) {
        const auto wave = [&](int i, double length) { return std::sin(way / length + phases[i]); };
        return {1.1 * wave(0, 31) + 0.7 * wave(1, 13) + shake(),
                1.1 * wave(2, 27) + 0.7 * wave(3, 15) + shake()};
    }

  private:
    double shake() { return (random.next() - 0.5) * 0.8; }
    Random& random;
    double phases[4];
};

Movement outlineOf(const Line& line, bool isSmall, Random& random) {
    std::vector<Point> points = line.points;
    if (line.closed) {
        double way = 0;
        // Goes over the beginning once more, so that the ends of a closed line overlap. The last
        // piece is cut to fit: pieces 4 long are taken with shares of 1, 1 and 0.5 to make 10. The
        // tiny minimum avoids a division by zero where two points coincide.
        for (size_t i = 1; way < kOverlap && i < line.points.size(); ++i) {
            const Point a = line.points[i - 1], b = line.points[i];
            const double piece = std::hypot(b.x - a.x, b.y - a.y);
            const double share = std::min(1.0, (kOverlap - way) / std::max(piece, 1e-9));
            points.push_back({a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share});
            way += piece;
        }
    }
    const double step = std::min(isSmall ? 2.0 : 3.0, lengthOf({points}) / (kFewestPlaces - 1));
    points = spaced(points, step);
    Tremble tremble(random);
    for (size_t i = 0; i < points.size(); ++i) {
        const Point off = tremble.at(double(i) * step);
        points[i].x += off.x;
        points[i].y += off.y;
    }
    return {std::move(points), isSmall ? 14 : 20, "ink", "brush_test04"};
}

// Where the middle of a crayon may go so that it colours an area and stays inside.
class Room {
  public:
    // The mask has one pixel per unit of the art and at least 2 to spare around the box. Rooms
    // made from the same box share size and origin, which keepNear relies on.
    Room(const std::vector<Line>& edges, const Box& box, double crayon)
        : origin{std::floor(box.left) - 2, std::floor(box.top) - 2},
          mask(int(box.width()) + 6, int(box.height()) + 6) {
        const Pen pen(mask);
        cairo_translate(pen, -origin.x, -origin.y);
        for (const Line& line : edges) {
            cairo_new_sub_path(pen);
            for (const Point p : line.points) cairo_line_to(pen, p.x, p.y);
            cairo_close_path(pen);
        }
        cairo_set_source_rgb(pen, 1, 1, 1);
        // With this rule an edge that lies inside another one cuts a hole, whichever way it runs.
        cairo_set_fill_rule(pen, CAIRO_FILL_RULE_EVEN_ODD);
        // The path is kept, because its outline is erased next. That line lies half on either side
        // of the edge, so the area shrinks by half of `crayon`.
        cairo_fill_preserve(pen);
        cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
        cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
        cairo_set_line_width(pen, crayon);
        cairo_stroke(pen);
    }

    // Takes away what a stroke covers.
    void cover(const std::vector<Point>& points, double width) {
        const Pen pen(mask);
        cairo_translate(pen, -origin.x, -origin.y);
        for (const Point p : points) cairo_line_to(pen, p.x, p.y);
        cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
        cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
        cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_width(pen, width);
        cairo_stroke(pen);
    }
    // Keeps only what lies about so near to another room of the same area.
    void keepNear(const Room& other, double way) {
        // Copies of the other room, shifted in 12 directions at two distances, add up to a widened
        // form of it. It is made of copies and not a true disc, so the reach is only roughly
        // `way`.
        const Picture near(mask.width(), mask.height());
        const Pen pen(near), keeper(mask);
        for (const double radius : {way / 2, way}) {
            for (int i = 0; i < 12; ++i) {
                const double angle = i * std::numbers::pi / 6;
                cairo_set_source_surface(pen, other.mask.cairo(), radius * std::cos(angle),
                                         radius * std::sin(angle));
                cairo_paint(pen);
            }
        }
        cairo_set_source_surface(keeper, near.cairo(), 0, 0);
        // Keeps this mask only where the widened form has been painted.
        cairo_set_operator(keeper, CAIRO_OPERATOR_DEST_IN);
        cairo_paint(keeper);
    }

    bool isEmpty() const {
        for (int y = 0; y < mask.height(); ++y)
            for (int x = 0; x < mask.width(); ++x)
                if (mask.alpha(x, y) > 127) return false;
        return true;
    }
    // Points beyond the mask are simply not held, so sweeps may run past the box.
    bool holds(Point p) const {
        const int x = int(std::floor(p.x - origin.x)), y = int(std::floor(p.y - origin.y));
        return x >= 0 && y >= 0 && x < mask.width() && y < mask.height() && mask.alpha(x, y) > 127;
    }

  private:
    Point origin;
    Picture mask;
};

// Colours an area as a child does: along its edge first, then to and fro, rising to the right, and last with
// a finer crayon where the first one was too thick.
class Colouring {
  public:
    Colouring(const BoneArt::Area& area, Random& random, std::vector<Movement>& into)
        : area(area), random(random), into(into), first(into.size()) {
        double twiceArea = 0, edge = 0;
        for (const Line& line : area.edges) {
            edge += lengthOf(line);
            for (size_t i = 0; i < line.points.size(); ++i) {
                const Point a = line.points[i], b = line.points[(i + 1) % line.points.size()];
                box.add(a);
                // The shoelace formula: over a closed edge this adds up to twice its area, with a
                // sign that depends on the direction. An inner edge that runs the other way is
                // thus subtracted.
                twiceArea += a.x * b.y - b.x * a.y;
            }
        }
        // Bands ask for a finer crayon than their box does.
        const double slimness = std::abs(twiceArea) / 2 / edge;
        crayon = std::clamp(std::min({box.width() / 3, box.height() / 3, slimness}), 8.0, 48.0);
    }

    void draw() {
        for (const Line& line : area.edges) followEdge(line);
        colourIn(Room(area.edges, box, kInside * crayon));

        constexpr double smallest = 5;  // half as wide as a gap that is worth a crayon of its own
        Room gaps(area.edges, box, 2 * smallest);
        // Strokes count with only 0.75 of their width, but are widened by 5 on each side. A bare
        // strip 8 wide therefore vanishes, while one 14 wide leaves a band of 4 that marks a gap.
        for (size_t i = first; i < into.size(); ++i) gaps.cover(into[i].points, 0.75 * crayon + 2 * smallest);
        if (gaps.isEmpty()) return;
        // Must come after the strokes were covered with the old width; from here on colourIn,
        // follow and keep work with the finer one. 45 becomes 15, and 24 or less becomes 8.
        crayon = std::max(8.0, crayon / 3);
        Room rest(area.edges, box, kInside * crayon);
        // `gaps` holds only the middles of the bare places, so the finer strokes get room around
        // them.
        rest.keepNear(gaps, 2 * crayon);
        colourIn(rest);
    }

  private:
    static constexpr double kStep = 12, kInside = 0.72;
    static constexpr size_t kNone = SIZE_MAX;
    struct Sweep {  // a line across the area, slightly bowed
        Point middle, along;
        double reach, bow;
        double down = 0;  // from the middle
        double lean = 0;  // lines to and fro lean towards one another, as they do under a quick hand

        // `way` goes from -reach to reach, and `off` is the distance at right angles to it. The
        // bow moves both ends the same way, the lean moves them opposite ways: with down 0, bow 4
        // and leaning 2 the ends are off by 2 and 6.
        Point at(double way, double leaning = 0) const {
            const double share = way / reach, off = down + bow * share * share + leaning * share;
            return {middle.x + along.x * way - along.y * off, middle.y + along.y * way + along.x * off};
        }
    };
    struct Run {  // a piece of a sweep that lies in the area
        double from, to;
        size_t chain = kNone;
    };
    struct Chain {  // drawn without lifting the crayon
        std::vector<Point> points;
        bool forward;
    };

    bool isFine() const { return crayon < 40; }  // small areas are filled to the line, and more firmly

    void colourIn(const Room& room) {
        // 38 degrees, up to 5 more or less. It is negative because y grows downwards, so the line
        // rises to the right.
        const double slope = (-38 + 10 * (random.next() - 0.5)) * std::numbers::pi / 180;
        // Half the diagonal of the box, which reaches its corners at any slope.
        const double reach = std::hypot(box.width(), box.height()) / 2;
        // Less than a crayon apart, so that neighbouring lines overlap: a crayon of 20 gives 9,
        // one of 48 about 26.
        const double gap = (isFine() ? 0.45 : 0.54) * crayon;
        Sweep sweep{.middle = {(box.left + box.right) / 2, (box.top + box.bottom) / 2},
                    .along = {std::cos(slope), std::sin(slope)},
                    .reach = reach,
                    .bow = 0.05 * reach * (random.next() + 0.5)};
        std::vector<Run> last;
        // Begins and ends farther out by the bow, which shifts the ends of a sweep away from its
        // middle.
        for (sweep.down = -reach - sweep.bow; sweep.down < reach + sweep.bow;
             sweep.down += gap * (0.9 + 0.2 * random.next())) {
            sweep.lean = 0.3 * gap * (0.6 + 0.8 * random.next());
            std::vector<Run> runs = runsOf(sweep, room);
            for (Run& run : runs) {
                // Set one run at a time, so that chainFor sees which chains the earlier runs of
                // this sweep have taken.
                run.chain = chainFor(run, last, runs);
                follow(sweep, run, chains[run.chain]);
            }
            last = std::move(runs);
        }
        for (Chain& chain : chains) keep(std::move(chain.points));
        // colourIn may run a second time with the finer crayon, which must not draw these again.
        chains.clear();
    }

    // Tests the sweep without its lean, which only follow adds. So a place drawn may lie slightly
    // beside the one that was tested.
    static std::vector<Run> runsOf(const Sweep& sweep, const Room& room) {
        std::vector<Run> runs;
        for (double way = -sweep.reach; way <= sweep.reach; way += 1) {
            if (!room.holds(sweep.at(way))) continue;
            // Places are 1 apart, so a distance above 1.5 means that at least one between them was
            // outside, and a new run begins.
            if (runs.empty() || runs.back().to < way - 1.5) runs.push_back({way, way});
            runs.back().to = way;
        }
        return runs;
    }

    void follow(const Sweep& sweep, const Run& run, Chain& chain) {
        const double tired = 0.15 * crayon;  // not every line reaches the edge
        const double from = run.from + tired * random.next(), to = run.to - tired * random.next();
        const int count = std::max(1, int((to - from) / kStep));
        for (int i = 0; i <= count; ++i) {
            // Going backward, the same places are taken from the far end: with a count of 3 the
            // shares are 1, 2/3, 1/3 and 0. Direction and lean turn after each run, which makes
            // the zigzag.
            const double share = double(chain.forward ? i : count - i) / count;
            chain.points.push_back(
                sweep.at(from + (to - from) * share, chain.forward ? sweep.lean : -sweep.lean));
        }
        chain.forward = !chain.forward;
    }

    // A run goes on where one above it ended; else the crayon is lifted.
    size_t chainFor(const Run& run, const std::vector<Run>& above, const std::vector<Run>& beside) {
        // Runs belong together where their stretches overlap. A chain takes one run per sweep, so
        // where an area forks, one branch goes on and the other starts a new chain in a random
        // direction.
        for (const Run& other : above) {
            const bool isTaken =
                std::ranges::any_of(beside, [&](const Run& r) { return r.chain == other.chain; });
            if (!isTaken && other.from < run.to && other.to > run.from) return other.chain;
        }
        chains.push_back({{}, random.next() < 0.5});
        return chains.size() - 1;
    }

    void followEdge(const Line& line) {
        const double inside = (isFine() ? 0.38 : 0.45) * crayon;
        // The rim taken away is 0.9 of `inside`, so a place beside a straight edge passes, while
        // one that comes too near another part of the edge does not.
        const Room room(area.edges, box, 1.8 * inside);
        const std::vector<Point> points = spaced(line.points, kStep);
        std::vector<std::vector<Point>> pieces[2];
        Tremble tremble(random);
        for (size_t i = 1; i < points.size(); ++i) {
            const Point a = points[i - 1], b = points[i];
            const double way = std::hypot(b.x - a.x, b.y - a.y);
            const Point off = tremble.at(double(i) * kStep);
            // Which side lies within the area depends on the direction of the line, so both are
            // tried and the room decides.
            for (const int side : {0, 1}) {
                const double aside = (side ? -inside : inside) / way;
                const Point p{b.x - (b.y - a.y) * aside, b.y + (b.x - a.x) * aside};
                if (!room.holds(p)) {
                    // A place outside breaks the line here. Several in a row leave empty pieces,
                    // which the test of length below drops.
                    pieces[side].emplace_back();
                    continue;
                }
                if (pieces[side].empty()) pieces[side].emplace_back();
                // The tremble is added after the test and doubled, so a place may end up as much
                // as 4.4 from the tested one in x or y.
                pieces[side].back().push_back({p.x + 2 * off.x, p.y + 2 * off.y});
            }
        }
        for (auto& side : pieces)
            for (auto& piece : side)
                if (lengthOf({piece}) > crayon) keep(std::move(piece));
    }

    // A movement shorter than this leaves nothing but a blot.
    void keep(std::vector<Point> points) {
        if (lengthOf({points}) < 0.4 * crayon) return;
        if (points.size() < kFewestPlaces) points = spaced(points, lengthOf({points}) / (kFewestPlaces - 1));
        into.push_back({std::move(points), int(std::lround(crayon)), area.colour, "brush_test06"});
    }

    const BoneArt::Area& area;
    Random& random;
    std::vector<Movement>& into;
    const size_t first;  // of the movements made here
    Box box;
    double crayon;
    std::vector<Chain> chains;
};

CrayonStroke strokeOf(const Movement& movement, Point middle, const HouseStyle& style) {
    // Needs a colour written as # and hexadecimal digits; the # is cut off before reading.
    const unsigned long colour = std::stoul(style.fill(movement.colour).substr(1), nullptr, 16);
    // Gives a channel as a share of 1 with three decimals: 128 becomes 0.502.
    const auto share = [&](int shift) { return std::round((colour >> shift & 255) / 0.255) / 1000; };
    CrayonStroke stroke{.width = movement.width,
                        .red = share(16),
                        .green = share(8),
                        .blue = share(0),
                        .brush = movement.brush};
    for (const Point p : movement.points)
        stroke.places.push_back({int(std::lround(p.x - middle.x)), int(std::lround(p.y - middle.y))});
    return stroke;
}

}  // namespace

Recording drawWithCrayons(const BoneArt& art, const std::string& name, const HouseStyle& style) {
    Box box;
    for (const auto& step : art.steps)
        for (const Line& line : step)
            for (const Point p : line.points) box.add(p);
    // The lines alone decide this, not the areas. A part without lines has an inside-out box and
    // so counts as small.
    const bool isSmall = std::max(box.width(), box.height()) < kSmallPart;

    // Each line has chance of its own: changing one leaves the others as they are.
    const auto chance = [&](const char* kind, size_t i) {
        return Random(seedOf(name + kind + std::to_string(i)));
    };
    std::vector<Movement> colours;
    for (size_t i = 0; i < art.areas.size(); ++i) {
        Random random = chance("area", i);
        Colouring(art.areas[i], random, colours).draw();
    }
    std::vector<std::vector<Movement>> steps;
    // Runs on through all steps, so the chance of a line hangs on its place among all lines: one
    // inserted early changes the tremble of those after it.
    size_t lines = 0;
    for (const auto& step : art.steps) {
        steps.emplace_back();
        for (const Line& line : step) {
            Random random = chance("line", lines++);
            steps.back().push_back(outlineOf(line, isSmall, random));
        }
    }

    // Measures what is really drawn, as the strokes stray from the lines of the art.
    Box all;
    const auto measure = [&](const std::vector<Movement>& movements) {
        for (const Movement& movement : movements)
            for (const Point p : movement.points) all.add(p);
    };
    measure(colours);
    std::ranges::for_each(steps, measure);

    // Rounded, so that the middle is whole and moving the places by it does not alter their
    // spacing.
    Recording recording{
        .middle = {std::round((all.left + all.right) / 2), std::round((all.top + all.bottom) / 2)}};
    // The half sizes grow with the rounded places of all strokes, so they are complete only after
    // the colours and every step went through here. They span the places, without the width of the
    // crayon.
    const auto keep = [&](const std::vector<Movement>& movements) {
        std::vector<CrayonStroke> strokes;
        for (const Movement& movement : movements) {
            strokes.push_back(strokeOf(movement, recording.middle, style));
            for (const auto place : strokes.back().places) {
                recording.halfWidth = std::max(recording.halfWidth, std::abs(place.x));
                recording.halfHeight = std::max(recording.halfHeight, std::abs(place.y));
            }
        }
        return strokes;
    };
    recording.colour = keep(colours);
    for (const auto& step : steps) recording.outline.push_back(keep(step));
    return recording;
}

std::string Recording::toJson() const {
    using nlohmann::json;
    const auto list = [](const std::vector<CrayonStroke>& strokes) {
        json all = json::array();
        for (const CrayonStroke& stroke : strokes) {
            json places = json::array();
            // The places lie in one flat list: (3, 4) and (5, 6) become 3, 4, 5, 6.
            for (const auto place : stroke.places) places.insert(places.end(), {place.x, place.y});
            all.push_back({{"p", std::move(places)},
                           {"s", stroke.width},
                           {"c", {stroke.red, stroke.green, stroke.blue, 1}},
                           {"n", stroke.brush}});
        }
        return all;
    };
    json document = {
        {"outline", json::array()},
        {"color", json::array()},
        {"offset", {0, 0}},
        {"bounds", {{"xMin", -halfWidth}, {"xMax", halfWidth}, {"yMin", -halfHeight}, {"yMax", halfHeight}}}};
    for (const auto& step : outline) document["outline"].push_back(list(step));
    // All colour strokes form one entry, while the outline has one for each step. Without strokes
    // the list stays empty, rather than holding an empty entry.
    if (!colour.empty()) document["color"].push_back(list(colour));
    return document.dump();
}

}  // namespace content
