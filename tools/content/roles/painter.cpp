/*
 * Replays recorded crayon strokes on the engine's canvas and returns the pixels as a Picture. One
 * thread does all the drawing: paint() queues a task under the mutex, starts the thread if there
 * is none yet, and waits for the result. The thread sets up the engine before its first task and
 * closes it after its last. Converting the pixels is left to the caller's thread, so that the next
 * task need not wait for it.
 */
#include "painter.h"

#include <stdlib.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

#include "engine/display/canvas_texture.h"
#include "engine/display/capture.h"
#include "engine/draw/graphics.h"
#include "engine/files/folders.h"
#include "strokes/line/brush_stroke.h"

namespace fs = std::filesystem;

namespace content {

namespace {

void draw(ruxi::CanvasTexture& canvas, const std::vector<CrayonStroke>& strokes, ruxi::Random& random) {
    for (const CrayonStroke& stroke : strokes) {
        ruxi::BrushStroke line(ruxi::BaseBrush(
            {stroke.brush, double(stroke.width), {stroke.red, stroke.green, stroke.blue, 1}}));
        for (const auto place : stroke.places) line.addPoint({double(place.x), double(place.y)});
        for (ruxi::StampBatch& dabs : line.drawPoints(random)) canvas.draw(std::move(dabs));
    }
}

ruxi::Pixels painted(const Recording& recording) {
    const ruxi::Ref<ruxi::CanvasTexture> canvas =
        new ruxi::CanvasTexture(recording.width(), recording.height());
    // The seed depends on the size alone, so a recording painted again gets the same random
    // numbers. Colour and outline draw from the same row of them, one after the other.
    ruxi::Random random(recording.width() * 4096 + recording.height());
    draw(*canvas, recording.colour, random);
    for (const auto& step : recording.outline) draw(*canvas, step, random);
    canvas->invalidate();
    std::optional<ruxi::Pixels> pixels = ruxi::capturePixels(*canvas);
    if (!pixels) throw std::runtime_error("the strokes could not be painted");
    return std::move(*pixels);
}

// The grain of a crayon fills a file with numbers that no eye tells apart: coarser ones take less than half
// the room.
uint32_t coarse(uint32_t value, uint32_t step) {
    // Rounds to the nearest multiple: 100 in steps of 8 gives 104, and 255 would give 256, hence
    // the limit. Steps of 17 meet 0 and 255 exactly, so clear and solid pixels stay as they are.
    return std::min(255u, (value + step / 2) / step * step);
}

Picture toPicture(const ruxi::Pixels& pixels) {
    Picture picture(pixels.width, pixels.height);
    const unsigned char* from = pixels.rgba.data();
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x, from += 4) {
            const uint32_t alpha = coarse(from[3], 17);
            // Cairo wants colours multiplied by alpha. Adding 127 rounds the division, and the
            // result never exceeds alpha.
            const auto part = [&](int i) { return (coarse(from[i], 8) * alpha + 127) / 255; };
            picture.row(y)[x] = alpha << 24 | part(0) << 16 | part(1) << 8 | part(2);
        }
    }
    return picture;
}

}  // namespace

struct Painter::Work {
    fs::path resources;
    std::mutex mutex;
    std::condition_variable_any arrived;
    std::deque<std::packaged_task<ruxi::Pixels()>> tasks;
    // Stands last so that it is destroyed first: it is stopped and joined while the queue, the
    // mutex and the condition still exist.
    std::jthread thread;

    // The engine writes nothing here, but wants a home.
    void run(std::stop_token stop) {
        char home[] = "/tmp/ruxi-roles-XXXXXX";
        const bool isReady = mkdtemp(home) && ruxi::setBaseFolders(home, resources);
        for (;;) {
            std::packaged_task<ruxi::Pixels()> task;
            {
                std::unique_lock lock(mutex);
                // After a stop this still returns true while tasks are left, so whatever is queued
                // gets painted before the loop ends.
                if (!arrived.wait(lock, stop, [&] { return !tasks.empty(); })) break;
                task = std::move(tasks.front());
                tasks.pop_front();
            }
            task();
        }
        ruxi::closeGraphics();
        std::error_code error;
        if (isReady) fs::remove_all(home, error);
    }
};

Painter::Painter(fs::path resources) : work(new Work{.resources = std::move(resources)}) {}
Painter::~Painter() = default;

Picture Painter::paint(const Recording& recording) {
    // The recording is only referred to, which works because result.get() below waits for the
    // task. Whatever painted() throws comes out there too.
    std::packaged_task<ruxi::Pixels()> task([&] { return painted(recording); });
    std::future<ruxi::Pixels> result = task.get_future();
    {
        const std::lock_guard lock(work->mutex);
        if (!work->thread.joinable())
            work->thread = std::jthread([work = work.get()](std::stop_token stop) { work->run(stop); });
        work->tasks.push_back(std::move(task));
    }
    work->arrived.notify_one();
    return toPicture(result.get());
}

}  // namespace content
