#include "generated.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "noise.h"
#include "sheets.h"

namespace fs = std::filesystem;
using nlohmann::json;

namespace content {

namespace {

double smoothstep(double from, double to, double x) {
    const double t = std::clamp((x - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

uint32_t white(double alpha) {
    return uint32_t(std::lround(std::clamp(alpha, 0.0, 1.0) * 255)) * 0x01010101u;
}

// Fills a picture from a function of the pixel, as white of that alpha.
template <class Alpha>
Picture mask(int width, int height, const Alpha& alpha) {
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) picture.row(y)[x] = white(alpha(x, y));
    return picture;
}

// The colour of the house paper, `light` times as bright.
uint32_t paperPixel(double light) {
    uint32_t pixel = 0xFF;
    for (const double part : {0xFB, 0xF6, 0xEA})
        pixel = pixel << 8 | uint32_t(std::clamp(std::lround(part * light), 0l, 255l));
    return pixel;
}

// House paper: flecks of one to three pixels, a little darker or lighter than the sheet.
Picture paper(const json& o, Random random) {
    const int size = o.at("size");
    const Field fine = grain(size, size, 1.5, 1.5, random), broad = grain(size, size, 2.8, 2.8, random);
    const double strength = o.at("strength"), flecks = o.at("flecks");
    Picture picture(size, size);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // Most of the sheet is nearly even; the rarest values become flecks.
            const double soft = (fine.at(x, y) - 0.5) * 0.5;
            const double fleck =
                smoothstep(1 - flecks, 1, broad.at(x, y)) - smoothstep(flecks, 0, broad.at(x, y));
            picture.row(y)[x] = paperPixel(1 + strength * std::clamp(soft + fleck, -1.0, 1.0));
        }
    }
    return picture;
}

// Linen paper: long fine threads, across and down.
Picture linen(const json& o, Random random) {
    const int size = o.at("size");
    const double strength = o.at("strength"), length = o.at("thread");
    const Field across = grain(size, size, length, 2, random), down = grain(size, size, 2, length, random);
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            picture.row(y)[x] = paperPixel(1 + strength * (across.at(x, y) + down.at(x, y) - 1.4));
    return picture;
}

// White squares between pale lines; the lines lie on the seams, half on each side.
Picture grid(const json& o) {
    const int size = o.at("size"), cell = o.at("cell"), line = o.at("line");
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            picture.row(y)[x] =
                std::min((x + line / 2) % cell, (y + line / 2) % cell) < line ? 0xFFF0EEEA : 0xFFFFFFFF;
    return picture;
}

// One print of a wax tip: a round patch, worn through where the paper is low, and more so towards its rim.
Picture print(const json& o, Random& random) {
    const int size = o.at("size");
    const double radius = o.at("width").get<double>() * size / 2, worn = o.at("worn"), rim = o.at("rim");
    const double edge = o.at("edge"), soft = o.at("soft"), most = o.at("most");
    const Field tooth = grain(size, size, o.at("grain"), o.at("grain"), random);
    const Field fine = grain(size, size, o.at("fine"), o.at("fine"), random);
    const Field outline = grain(size, size, 12, 12, random);
    const double share = o.at("fineShare"), middle = (size - 1) / 2.0;
    return mask(size, size, [&](int x, int y) {
        // The outline is the same on the left and on the right, the wear is not.
        const int mirrored = std::min(x, size - 1 - x);
        const double away =
            std::hypot(x - middle, y - middle) / radius + edge * (outline.at(mirrored, y) - 0.5);
        const double height = tooth.at(x, y) * (1 - share) + fine.at(x, y) * share;
        const double needed = worn + (1 + soft - worn) * smoothstep(rim, 1, away);
        return most * smoothstep(needed - soft, needed + soft, height);
    });
}

// Loose crumbs of wax, `crumb` wide, that do not touch each other.
Picture flecks(const json& o, Random random) {
    const int size = o.at("size"), every = o.at("every"), crumb = o.at("crumb");
    std::vector<bool> set(size_t(size) * size);
    const auto cell = [&](int x, int y) -> std::vector<bool>::reference {
        return set[size_t((y + size) % size) * size + (x + size) % size];
    };
    const auto free = [&](int x, int y) {
        for (int j = -1; j <= crumb; ++j)
            for (int i = -1; i <= crumb; ++i)
                if (cell(x + i, y + j)) return false;
        return true;
    };
    int left = size * size / every / (crumb * crumb);
    for (int tries = 0; left > 0 && tries < 100000; ++tries) {
        const int x = random.whole(0, size - 1), y = random.whole(0, size - 1);
        if (!free(x, y)) continue;
        for (int j = 0; j < crumb; ++j)
            for (int i = 0; i < crumb; ++i) cell(x + i, y + j) = true;
        --left;
    }
    return mask(size, size, [&](int x, int y) { return cell(x, y) ? 1.0 : 0.0; });
}

Picture disc(const json& o) {
    const int size = o.at("size");
    const double fade = o.at("fade"), middle = (size - 1) / 2.0;
    return mask(size, size, [=](int x, int y) {
        return std::clamp((size / 2.0 - std::hypot(x - middle, y - middle)) / fade, 0.0, 1.0);
    });
}

// Nothing at the upper left, everything at the lower right: strips take their feathered edge from it.
Picture ramp(const json& o) {
    const int size = o.at("size");
    return mask(size, size, [=](int x, int y) { return std::min(x, y) / (size - 1.0); });
}

void make(const json& o, const fs::path& file) {
    const std::string kind = o.at("make");
    Random random(o.value("seed", 1));
    if (kind == "paper") return writePicture(paper(o, random), file);
    if (kind == "linen") return writePicture(linen(o, random), file);
    if (kind == "grid") return writePicture(grid(o), file);
    if (kind == "flecks") return writePicture(flecks(o, random), file);
    if (kind == "disc") return writePicture(disc(o), file);
    if (kind == "ramp") return writePicture(ramp(o), file);
    if (kind != "wax") throw std::runtime_error("nothing is made by \"" + kind + "\"");
    std::vector<Picture> prints;
    for (int i = 0; i < o.at("frames"); ++i) prints.push_back(print(o, random));
    const Sheet sheet(std::vector<Size>(prints.size(), {o.at("size"), o.at("size")}), 276);
    writePicture(sheet.paint(prints), file);
    writeFile(fs::path(file).replace_extension(".json"), sheet.text());
}

}  // namespace

std::vector<Job> generatedJobs(const fs::path& contentDir, const fs::path& resourceDir) {
    const fs::path source = contentDir / "images/generated.json";
    std::vector<Job> jobs;
    if (!fs::exists(source)) return jobs;
    const json list = json::parse(readFile(source), nullptr, true, true);
    for (const auto& [name, options] : list.items()) {
        const fs::path file = resourceDir / "assets/images" / name;
        Job job{.name = "images/generated.json " + name, .settings = options.dump(), .outputs = {file}};
        if (options.at("make") == "wax") job.outputs.push_back(fs::path(file).replace_extension(".json"));
        for (const char* mark : {"tile", "tint"})
            if (options.value(mark, false)) job.marks[file].insert(mark);
        job.run = [=, options = options] {
            try {
                make(options, file);
            } catch (const std::exception& error) {
                throw std::runtime_error(source.string() + ": \"" + name + "\": " + error.what());
            }
        };
        jobs.push_back(std::move(job));
    }
    return jobs;
}

}  // namespace content
