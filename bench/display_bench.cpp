// What the display tree costs in each tick, beside the least that the same
// machine needs for the result.

#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <string>
#include <vector>

#include "engine/app/engine.h"
#include "engine/display/group.h"
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/painter.h"

namespace ruxi {

namespace {

double microseconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

// The two take turns, so that a busy machine slows both; the middle of all runs.
void compare(const char* name, const std::function<void()>& ours, const std::function<void()>& least) {
    std::vector<double> first, second;
    for (int i = 0; i < 201; ++i) {
        first.push_back(microseconds(ours));
        second.push_back(microseconds(least));
    }
    std::ranges::nth_element(first, first.begin() + 100);
    std::ranges::nth_element(second, second.begin() + 100);
    std::printf("%-46s %9.2f us    %9.2f us    %6.2f\n", name, first[100], second[100],
                first[100] / second[100]);
}

void list(DrawList& list) {
    list.clear();
    Painter painter(list, {0.5, 0, 0, 0.5, 0, 0});
    stage().paint(painter);
}

// Against writing down corners that are known already.
void manyImages() {
    const Ref<Texture> texture = textureFromPixels(8, 8, std::string(256, '\xff'));
    for (int i = 0; i < 10'000; ++i) create<Image>(Picture(texture), 20, 20, i % 1500, i / 5);
    DrawList painted, copy;
    list(painted);
    compare(
        "10,000 still images, each tick", [&] { list(painted); },
        [&] {
            copy.vertices.clear();
            copy.indices.clear();
            for (const Vertex& vertex : painted.vertices) copy.vertices.push_back(vertex);
            for (const std::uint32_t index : painted.indices) copy.indices.push_back(index);
        });
    clearStage();
}

// Against sending a finished picture of that size to the graphics memory.
void changingText() {
    const Ref<Text> text = create<Text>({.text = "1234", .size = 60});
    DrawList painted;
    list(painted);
    const Ref<Texture> sample = painted.batches.at(0).look.texture;
    const int width = sample->pixelWidth(), height = sample->pixelHeight();
    int count = 0;
    compare(
        "\"1234\" changed and shown, each tick",
        [&] {
            text->setText(std::to_string(1000 + ++count));
            list(painted);
            painted.batches.at(0).look.texture->glName();
            glFinish();
        },
        [&] {
            textureFromPixels(width, height, std::string(width * height * 4, '\x80'))->glName();
            glFinish();
        });
    clearStage();
}

}  // namespace

}  // namespace ruxi

int main() {
    using namespace ruxi;
    Engine engine({.headless = true, .home = "/tmp/ruxi-display-bench"});
    engine.picture();  // opens the graphics
    manyImages();
    changingText();
}
