/*
 * Makes one job for each drawing in the movies folder; the job renders the layers once and then
 * composes them anew for every picture of the movie. Each layer follows a sine wave over the
 * movie's length, which drives both its shift and its turn. The pictures are stored as JPEGs one
 * after another in a single file.
 */
#include "movies.h"

#include <array>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>

namespace fs = std::filesystem;

namespace content {

namespace {

constexpr int kPicturesPerSecond = 25;

using Point = std::array<double, 2>;

// Place and pivot are in the drawing's coordinates; `move` and `turn` are the furthest swing to
// one side.
struct Layer {
    Picture picture;
    Point place, about, move;
    double turn;  // degrees
    // Whole, so that the sine is back at its start when the movie ends.
    int rounds;
};

std::vector<Layer> readLayers(const Drawing& drawing, const nlohmann::json& sways, const HouseStyle& style) {
    // A misspelt layer in the script would otherwise just stand still.
    for (const auto& [id, sway] : sways.items())
        if (!drawing.find(id))
            throw std::runtime_error(drawing.path().string() + ": no layer \"" + id + "\"");
    std::vector<Layer> layers;
    for (const Group& group : drawing.groups()) {
        // A group that the script does not mention gets an empty record and rests.
        const nlohmann::json sway = sways.value(group.id, nlohmann::json::object());
        layers.push_back({.picture = drawing.render(group, style),
                          .place = {double(group.x), double(group.y)},
                          .about = sway.value("about", Point{}),
                          .move = sway.value("move", Point{}),
                          .turn = sway.value("turn", 0.0),
                          .rounds = sway.value("rounds", 1)});
    }
    // pictureAt relies on there being a first layer.
    if (layers.empty()) throw std::runtime_error(drawing.path().string() + ": no group has a frame");
    return layers;
}

// The picture after a share of the movie's time.
Picture pictureAt(const std::vector<Layer>& layers, double share) {
    const Layer& first = layers.front();
    Picture picture(first.picture.width(), first.picture.height());
    for (const Layer& layer : layers) {
        // Runs between -1 and 1: with two rounds, an eighth of the time gives 1 and a quarter
        // gives 0.
        const double swing = std::sin(2 * std::numbers::pi * layer.rounds * share);
        // A new pen for each layer, so that the shifts and turns do not add up.
        const Pen pen(picture);
        // Moves the origin to the shifted pivot before turning, so that the layer turns about that
        // point. The picture is then drawn from its offset to the pivot: a layer at (400, 500)
        // with its pivot at (420, 600) starts at (-20, -100).
        cairo_translate(pen, layer.about[0] + swing * layer.move[0] - first.place[0],
                        layer.about[1] + swing * layer.move[1] - first.place[1]);
        cairo_rotate(pen, swing * layer.turn * std::numbers::pi / 180);
        cairo_set_source_surface(pen, layer.picture.cairo(), layer.place[0] - layer.about[0],
                                 layer.place[1] - layer.about[1]);
        cairo_paint(pen);
    }
    return picture;
}

void makeMovie(const fs::path& svg, const fs::path& script, const fs::path& output, const HouseStyle& style) {
    const Drawing drawing(svg);
    const nlohmann::json json = nlohmann::json::parse(readFile(script));
    const std::vector<Layer> layers = readLayers(drawing, json.at("layers"), style);
    const long count = std::lround(json.at("seconds").get<double>() * kPicturesPerSecond);
    std::string bytes;
    // The share stops short of 1: of 50 pictures the last is at 49/50, so the first is not shown
    // twice when the movie repeats.
    for (long i = 0; i < count; ++i) bytes += jpegBytes(pictureAt(layers, double(i) / count));
    writeFile(output, bytes);
    // Comes after the writing, so a drawing with faults still leaves its movie behind.
    if (std::vector<std::string> faults = drawing.faults(style); !faults.empty())
        throw Faults(std::move(faults));
}

}  // namespace

std::vector<Job> movieJobs(const fs::path& contentDir, const fs::path& resourceDir,
                           const std::shared_ptr<const HouseStyle>& style) {
    std::vector<Job> jobs;
    if (!fs::exists(contentDir / "movies")) return jobs;
    for (const auto& entry : fs::directory_iterator(contentDir / "movies")) {
        const fs::path svg = entry.path();
        if (svg.extension() != ".svg") continue;
        // Works on a copy, because replace_extension changes the path it is called on.
        const fs::path script = fs::path(svg).replace_extension(".json");
        const fs::path output = resourceDir / "assets/movies" / svg.filename().replace_extension(".mjpeg");
        jobs.push_back({.name = svg.lexically_relative(contentDir).string(),
                        .sources = {svg, script, contentDir / "house.css"},
                        .outputs = {output},
                        .run = [=] { makeMovie(svg, script, output, *style); }});
    }
    return jobs;
}

}  // namespace content
