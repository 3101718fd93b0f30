// How near drawing comes to what the machine can do.

#include <malloc.h>

#include "bare_quads.h"
#include "bare_stamps.h"
#include "engine/app/engine.h"
#include "engine/base/random.h"
#include "engine/display/image.h"
#include "measure.h"

namespace ruxi::draw_bench {

namespace {

// Against the same quads from one prepared buffer, while the engine lists them anew for each picture.
void measureQuads() {
    constexpr int count = 10'000;
    std::string pixels(64 * 64 * 4, '\xff');
    // Steps of three through pixels of four bytes change another channel each time, the first,
    // fourth, third and second in turn, so the texture isn't one flat colour.
    for (std::size_t i = 0; i < pixels.size(); i += 3) pixels[i] = static_cast<char>(i);
    const Ref<Texture> texture = textureFromPixels(64, 64, pixels);
    const Ref<Group> scene = create<Group>();
    for (int i = 0; i < count; ++i) {
        const auto image = createIn<Image>(*scene, Picture(texture), 64, 64, ruxi::random().between(0, 1536),
                                           ruxi::random().between(0, 2048));
        // Every fourth image is turned by a random angle and the other three stay upright, so the
        // list holds both kinds.
        image->rotation = i % 4 ? 0 : ruxi::random().between(0, 360);
    }
    const Pair times = paintedAndBare(60, *scene);
    // 1000 ms divided by the time of a picture gives pictures a second: 5 ms would be 200.
    report("10,000 quads in a scene / from one buffer", rates(1000, times), "/s", atLeast(0.7));
    scene->removeSelf();
}

// Spreads the stamps around the middle of a canvas of 1536 x 2048. The batch has an effect and no
// sheet, so BareStamps draws it as discs.
StampBatch dabs(int count) {
    StampBatch batch;
    batch.effect = std::make_shared<const Effect>("filter.custom.circle");
    for (int i = 0; i < count; ++i)
        batch.stamps.push_back(
            Stamp::make({ruxi::random().between(-768, 768), ruxi::random().between(-1024, 1024)}, 15,
                        ruxi::random().between(0, 360), 0, {0.9, 0.4, 0.1, 0.3}));
    return batch;
}

void measureStamps() {
    constexpr int count = 20'000;
    const StampBatch batch = dabs(count);
    const Ref<CanvasTexture> canvas(new CanvasTexture(1536, 2048));
    const auto draw = [&] {
        canvas->draw(batch);
        canvas->invalidate();
        canvas->glName();
        finishRendering();
    };
    draw();
    // Built after exactly one draw, so it takes over the 20,000 stamps once. The rates below
    // reckon with that number for both sides.
    BareStamps bare(*canvas);
    const Pair times = takeTurns(30, duration, draw, [&] { bare.draw(); });
    report("20,000 stamps into a canvas / bare drawing", rates(count, times), "/ms", atLeast(0.8));
}

// What the heap holds for 1,000 movements of so many stamps.
double heapOfMovements(int stamps) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(64, 64));
    const std::size_t before = mallinfo2().uordblks;
    for (int i = 0; i < 1000; ++i) {
        canvas->draw(dabs(stamps));
        canvas->invalidate();
    }
    // Reckoned while the canvas still lives, so what it keeps is counted; its memory is released
    // only after this.
    return static_cast<double>(mallinfo2().uordblks - before);
}

void measureMemory() {
    heapOfMovements(10);  // what is made once
    // The second run has 100 stamps more in each of 1,000 movements, 100,000 in all. The
    // difference cancels what a movement costs by itself: 4.2 million bytes less 2.2 million would
    // be 20 for a stamp.
    const double few = heapOfMovements(100), many = heapOfMovements(200);
    report("memory kept for a stamp, without what its movement needs", (many - few) / 100'000, "bytes",
           atMost(20.5));
    // Includes the 100 stamps themselves: 2.2 million bytes over 1,000 movements would be 2200 for
    // each.
    report("memory kept for a movement of 100 stamps", few / 1000, "bytes", atMost(2500));
}

void measureUndo() {
    constexpr int strokeMoves = 60;
    const auto drawMoves = [](CanvasTexture& canvas, int moves) {
        for (int i = 0; i < moves; ++i) {
            canvas.draw(dabs(10));
            canvas.invalidate();
            // Asks for the picture at every tenth move and once more at the end, so the history is
            // drawn in portions and not in one go.
            if (i % 10 == 0) canvas.glName();
        }
        canvas.glName();
        finishRendering();
    };
    // Equal in size; only the length of their histories differs, by ten times.
    const Ref<CanvasTexture> small(new CanvasTexture(1536, 2048)), large(new CanvasTexture(1536, 2048));
    drawMoves(*small, 1'000);
    drawMoves(*large, 10'000);
    double shortTime = 0, longTime = 0;
    const auto undo = [](CanvasTexture& canvas) {
        // The clock runs until the shortened drawing is rendered, not only until the moves are
        // taken off the list.
        return cost([&] {
            canvas.removeLast(strokeMoves);
            canvas.redraw();
            canvas.glName();
            finishRendering();
        });
    };
    // The sum counts: undo begins anywhere between two checkpoints, as strokes of any length follow.
    for (int i = 0; i < 30; ++i) {
        shortTime += undo(*small);
        longTime += undo(*large);
        // Puts back at least the 60 moves that were undone, so the histories never shrink, and up
        // to 20 more, so the next undo begins elsewhere. Both canvases get the same number.
        const int moves = strokeMoves + ruxi::random().whole(0, 20);
        drawMoves(*small, moves);
        drawMoves(*large, moves);
    }
    // Averages of the 30 undos. A history ten times as long may make an undo at most half as slow
    // again.
    report("undo of a stroke in 10,000 moves / in 1,000", {longTime / 30, shortTime / 30}, "ms", atMost(1.5));
}

const Bench bench("draw", [](const Options& options) {
    Engine engine(options);
    measureQuads();
    measureStamps();
    measureMemory();
    measureUndo();
});

}  // namespace

}  // namespace ruxi::draw_bench
