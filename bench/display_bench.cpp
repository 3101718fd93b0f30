// What the display tree costs in each tick, beside the least that the same
// machine needs for the result.

#include <epoxy/gl.h>

#include <string>

#include "engine/app/engine.h"
#include "engine/display/group.h"
#include "engine/display/image.h"
#include "engine/display/text.h"
#include "engine/display/transitions.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/painter.h"
#include "measure.h"

namespace ruxi {

namespace {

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
    const Pair times = takeTurns(
        201, [&] { list(painted); },
        [&] {
            copy.vertices.clear();
            copy.indices.clear();
            for (const Vertex& vertex : painted.vertices) copy.vertices.push_back(vertex);
            for (const std::uint32_t index : painted.indices) copy.indices.push_back(index);
        });
    report("10,000 still images, each tick / bare copying", times.measured, times.against, "ms");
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
    const Pair times = takeTurns(
        201,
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
    report("\"1234\" changed and shown / sending its picture", times.measured, times.against, "ms");
    clearStage();
}

// The list of the picture is made too, as in a tick that is shown.
void busyTick(Engine& engine) {
    const Ref<Texture> texture = textureFromPixels(8, 8, std::string(256, '\xff'));
    for (int i = 0; i < 2'000; ++i) create<Image>(Picture(texture), 20, 20, i % 1500, i);
    for (int i = 0; i < 200; ++i)
        transitions().add(stage().child(i),
                          {.time = 1e9, .transition = Easing::inOutSine, .x = 700, .alpha = 0.5});
    DrawList painted;
    std::vector<double> ticks;
    for (int i = 0; i < 201; ++i) {
        const double before = processorTime(CLOCK_THREAD_CPUTIME_ID);
        engine.tick();
        list(painted);
        ticks.push_back(processorTime(CLOCK_THREAD_CPUTIME_ID) - before);
    }
    report("a tick of 2,000 still objects and 200 transitions", median(ticks), 1, "ms", "at most 1.00");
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
    busyTick(engine);
}
