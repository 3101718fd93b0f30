// What the display tree costs in each tick, beside the least that the same machine needs for the result.

#include <epoxy/gl.h>

#include "engine/app/engine.h"
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "engine/display/transitions.h"
#include "measure.h"
#include "shown_stage.h"

namespace ruxi::display_bench {

namespace {

// An odd number, so the median in busyTick is a time really measured, the 101st in order.
constexpr int rounds = 201;

// Against writing down corners that are known already.
void manyImages() {
    const Ref<Texture> texture = textureFromPixels(8, 8, std::string(256, '\xff'));
    // The places reach x = 1499 and y = 1999, so with their 20 units all images stay on a stage of
    // 1536 x 2048.
    for (int i = 0; i < 10'000; ++i) create<Image>(Picture(texture), 20, 20, i % 1500, i / 5);
    DrawList painted, copy;
    ShownStage::list(painted);
    // clear() keeps the memory of the vectors, so after the first round the copying allocates
    // nothing and its time is that of the writing alone.
    const auto copyAll = [&] {
        copy.vertices.clear();
        copy.indices.clear();
        for (const Vertex& vertex : painted.vertices) copy.vertices.push_back(vertex);
        for (const std::uint32_t index : painted.indices) copy.indices.push_back(index);
    };
    report("listing 10,000 still images for a picture / copying the list",
           takeTurns(
               rounds, cost, [&] { ShownStage::list(painted); }, copyAll),
           "ms", atMost(12));
    // The next measurement relies on an empty stage: it takes the first batch listed to be its
    // text.
    clearStage();
}

// Against sending a finished picture of that size to the graphics memory.
void changingText() {
    const Ref<Text> text = create<Text>({.text = "1234", .size = 60});
    DrawList painted;
    ShownStage::list(painted);
    // Gives the size for the comparison: the bare side sends a picture with as many pixels as the
    // text's. at() throws if nothing was listed.
    const Ref<Texture> sample = painted.batches.at(0).look.texture;
    const int width = sample->pixelWidth(), height = sample->pixelHeight();
    int count = 0;
    const auto change = [&] {
        // A new number each time, 1001, 1002 and so on, so no round repeats the text before it. It
        // keeps four digits for 8,999 changes.
        text->setText(std::to_string(1000 + ++count));
        ShownStage::list(painted);
        painted.batches.at(0).look.texture->glName();
        glFinish();
    };
    const auto send = [&] {
        // Makes a new texture in each round, so the pixels have to be sent again; four bytes for
        // each pixel.
        textureFromPixels(width, height, std::string(width * height * 4, '\x80'))->glName();
        glFinish();
    };
    report("a changed text of four digits / sending its picture", takeTurns(rounds, cost, change, send), "ms",
           atMost(6));
    clearStage();
}

void busyTick(Engine& engine) {
    const Ref<Texture> texture = textureFromPixels(8, 8, std::string(256, '\xff'));
    for (int i = 0; i < 2'000; ++i) create<Image>(Picture(texture), 20, 20, i % 1500, i);
    // Moves the first 200 of the 2,000 images. The transitions last 10 s, while 201 ticks take
    // about 3.4 s at 60 a second, so none ends during the measurement.
    for (int i = 0; i < 200; ++i)
        transitions().add(stage().child(i),
                          {.time = 10'000, .transition = Easing::inOutSine, .x = 700, .alpha = 0.5});
    ShownStage window;
    std::vector<double> times;
    for (int i = 0; i < rounds; ++i)
        times.push_back(ownCost([&] {
            engine.tick();
            window.paint();
        }));
    report("tick and picture of 2,000 still objects and 200 transitions, main thread", median(times), "ms",
           atMost(1));
    clearStage();
}

const Bench bench("display", [](const Options& options) {
    Engine engine(options);
    engine.picture();  // opens the graphics
    manyImages();
    changingText();
    busyTick(engine);
});

}  // namespace

}  // namespace ruxi::display_bench
