// What drawing with a finger costs: from its points to the dabs, from the dabs to
// the picture, with ten fingers at once, and taking a stroke back.

#include "bare_stamps.h"
#include "engine/app/engine.h"
#include "measure.h"
#include "shown_stage.h"
#include "strokes/canvas/multitouch_canvas.h"
#include "strokes/records/stream_painter.h"
#include "ten_minutes.h"

namespace ruxi::strokes_bench {

namespace {

// A finger that scribbles about a place, 60 movements a second.
Vec2 scribble(int finger, int tick) {
    // Sixty ticks make a second, and each finger is three seconds ahead of the one before: finger
    // 2 at tick 30 has the time 0.5 + 6 = 6.5.
    const double time = tick / 60.0 + finger * 3;
    // Finger 0 swings between 90 and 310 across, finger 9 between 1170 and 1390; all stay between
    // 324 and 1724 in height.
    return {200 + finger * 120 + 110 * std::sin(time * 9), 1024 + 700 * std::sin(time * 2.3 + finger)};
}

Ref<MultitouchCanvas> newCanvas() {
    const auto canvas = create<MultitouchCanvas>({});
    canvas->x = 768;
    canvas->y = 1024;
    return canvas;
}

// --- Points to dabs

void measureStamping(const char* name, const BrushLook& look) {
    // The 600 points, ten seconds of scribbling, are made before the clock starts, so the sines
    // don't count as stamping.
    std::vector<Vec2> points;
    for (int i = 0; i < 600; ++i) points.push_back(scribble(0, i));
    std::vector<double> rates;
    for (int round = 0; round < 100; ++round) {
        double count = 0;
        const double time = cost([&] {
            BrushStroke stroke{BaseBrush(look)};
            for (const Vec2 point : points) {
                stroke.addPoint(point);
                // The dabs are fetched after every point and not once at the end, so the rate
                // includes 600 such calls a round.
                for (const StampBatch& batch : stroke.drawPoints())
                    count += static_cast<double>(batch.stamps.size());
            }
        });
        // Dabs per millisecond, divided by 1000, are millions a second: 50,000 dabs in 5 ms give
        // 10, just the limit.
        rates.push_back(count / time / 1000);
    }
    report(name, median(rates), "M/s", atLeast(10));
}

// --- Points to pixels, against bare instanced drawing of the same dabs

void drawRecorded(MultitouchCanvas& canvas) {
    const BaseBrush crayon({"brush_test04", 30, {0.9, 0.2, 0.1, 1}});
    for (int finger = 0; finger < 10; ++finger) {
        // The fingers draw one after the other here. Each stroke has 600 points, the first from
        // beginStroke and 599 from moveStroke, so a round adds 6,000.
        const Ref<CanvasStroke> stroke = canvas.beginStroke(crayon, scribble(finger, 0));
        for (int i = 1; i < 600; ++i) canvas.moveStroke(*stroke, scribble(finger, i));
        canvas.endStroke(*stroke);
    }
}

// The page goes on from round to round, as a drawing does.
void measurePixels() {
    const Ref<MultitouchCanvas> canvas = newCanvas();
    const auto paint = [&] {
        drawRecorded(*canvas);
        // Asking for the texture's name and waiting for the rendering puts the painting itself
        // into the measured time, not only the recording of the strokes.
        canvas->texture()->glName();
        finishRendering();
    };
    // This first run is not timed. It must come before BareStamps, which is made from the canvas's
    // texture and needs strokes there.
    paint();
    BareStamps bare(*canvas->texture());
    const Pair times = takeTurns(15, duration, paint, [&] { bare.draw(); });
    // Both times are divided into the same number of dabs, so the rates compare directly: if bare
    // drawing does 1,000 a millisecond, the canvas must do 550.
    report("from points to pixels, crayon of 30 / drawing the same dabs bare", rates(bare.count(), times),
           "/ms", atLeast(0.55));
    canvas->removeSelf();
}

// --- Ten fingers for a minute, and undo after it

void measureScribble() {
    // Only `page` gets the minute of scribbling; `empty` stays bare for the comparison of undo
    // below.
    const Ref<MultitouchCanvas> empty = newCanvas(), page = newCanvas();
    const BaseBrush crayon({"brush_test06", 64, {0.2, 0.5, 0.9, 1}});
    ShownStage window;
    window.paint();
    SlowestTick slowest;
    std::vector<Ref<CanvasStroke>> fingers(10);
    for (int tick = 0; tick < 60 * 60; ++tick)
        slowest.add(window, [&] {
            for (int finger = 0; finger < 10; ++finger) {
                Ref<CanvasStroke>& stroke = fingers[finger];
                // The shift of six ticks spreads the changes: finger 0 changes its stroke at ticks
                // 60 and 120, finger 1 at 54 and 114, finger 9 at 6 and 66. After the common start
                // at tick 0, no two change in the same tick.
                const int own = tick + finger * 6;  // a new stroke each second
                // The exchange empties the slot, while the old reference lives until endStroke
                // returns. The test below then finds no stroke and begins the next one in the same
                // tick.
                if (stroke && own % 60 == 0) page->endStroke(*std::exchange(stroke, nullptr));
                if (stroke)
                    page->moveStroke(*stroke, scribble(finger, tick));
                else
                    stroke = page->beginStroke(crayon, scribble(finger, tick));
            }
        });
    for (const Ref<CanvasStroke>& stroke : fingers) page->endStroke(*stroke);
    slowest.report("ten fingers for a minute", atMost(4), atMost(50));

    // Draws a stroke of 60 points and waits until it is painted, so that only taking it back is
    // timed. Each run undoes its own stroke, which keeps the page alike for the next one.
    const auto undo = [&](MultitouchCanvas& canvas) {
        const Ref<CanvasStroke> stroke = canvas.beginStroke(crayon, scribble(3, 0));
        for (int i = 1; i < 60; ++i) canvas.moveStroke(*stroke, scribble(3, i));
        canvas.endStroke(*stroke);
        canvas.texture()->glName();
        finishRendering();
        return cost([&] {
            canvas.undo();
            canvas.texture()->glName();
            finishRendering();
        });
    };
    report("undo of a second's stroke after that minute / on an empty page",
           takeTurns(
               30, [&] { return undo(*page); }, [&] { return undo(*empty); }),
           "ms", atMost(1.5));
    page->removeSelf();
    empty->removeSelf();
}

// --- A drawing of ten minutes, opened again

void measureReopening() {
    const std::string stream = tenMinutes();
    std::vector<double> ours, raw, unpainted;
    for (int i = 0; i < 15; ++i) {
        // The stream puts outlines on one canvas and colouring on the other, hence two. They are
        // new in each round, so no round paints over the strokes of the last.
        const std::vector<Ref<MultitouchCanvas>> page = {newCanvas(), newCanvas()};
        unpainted.push_back(duration([&] {
            DrawDataReader reader(stream);
            StreamPainter(page).paintAll(reader);
        }));
        // The whole is the sum of two timings: strokes read in 200 ms and painted in 150 ms count
        // as 350.
        ours.push_back(unpainted.back() + duration([&] {
                           for (const auto& canvas : page) canvas->texture()->glName();
                           finishRendering();
                       }));
        std::vector<BareStamps> bare;
        for (const auto& canvas : page) bare.emplace_back(*canvas->texture());
        // Work left over from making the bare stamps must end here, or it would count as their
        // drawing.
        finishRendering();
        raw.push_back(duration([&] {
            for (BareStamps& stamps : bare) stamps.draw();
        }));
        for (const auto& canvas : page) canvas->removeSelf();
    }
    report("ten minutes painted in one go / drawing the same dabs bare", {median(ours), median(raw)}, "ms",
           atMost(1.6));
    report("ten minutes from their stream to strokes, without painting", median(unpainted), "ms",
           atMost(300));
}

const Bench bench("strokes", [](const Options& options) {
    Engine engine(options);
    measureStamping("stamping with a crayon of 30", {"brush_test04", 30});
    measureStamping("stamping with a spray of 64", {"brush_test06", 64});
    measurePixels();
    measureScribble();
    measureReopening();
});

}  // namespace

}  // namespace ruxi::strokes_bench
