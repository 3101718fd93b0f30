// How near drawing comes to what the machine can do: each row names what was
// measured, the raw limit taken in the same run, and their ratio.

#include <malloc.h>

#include <string>

#include "bare_gl.h"
#include "bare_quads.h"
#include "engine/base/random.h"
#include "engine/display/canvas_texture.h"
#include "engine/display/group.h"
#include "engine/display/image.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/painter.h"
#include "engine/draw/renderer.h"
#include "measure.h"

namespace ruxi {

namespace {

// --- 10,000 textured quads, drawn anew each tick, against one prepared buffer

void measureQuads() {
    constexpr int count = 10'000, width = 768, height = 1024;
    std::string pixels(64 * 64 * 4, '\xff');
    for (std::size_t i = 0; i < pixels.size(); i += 3) pixels[i] = static_cast<char>(i);
    const Ref<Texture> texture = textureFromPixels(64, 64, pixels);
    for (int i = 0; i < count; ++i) {
        const auto image =
            create<Image>(Picture(texture), 64.0, 64.0, random().between(0, 1536), random().between(0, 2048));
        image->rotation = i % 4 ? 0 : random().between(0, 360);
    }

    GlTexture target(width, height);
    DrawList list, shown;
    const auto paintStage = [&] {
        stage().child(0)->x += 0.25;  // something moves, or nothing would be drawn
        list.clear();
        Painter painter(list, {0.5, 0, 0, 0.5, 0, 0});
        painter.pushClip({0, 0, 1536, 2048});
        stage().paint(painter);
        painter.popClip();
        if (list == shown) return;
        render(list, {target.framebuffer(), width, height});
        glFinish();
        std::swap(list, shown);
    };
    paintStage();

    const BareQuads bare(shown);
    const Pair times = takeTurns(60, paintStage, [&] { bare.draw(target.framebuffer()); });
    report("10,000 quads in a scene / from one buffer", 1000 / times.measured, 1000 / times.against, "/s",
           "at least 0.70");
    stage().removeChildren();
}

// --- Stamps against bare instanced drawing of them

StampBatch dabs(int count) {
    StampBatch batch;
    batch.effect = "filter.custom.circle";
    for (int i = 0; i < count; ++i)
        batch.stamps.push_back(Stamp::make({random().between(-768, 768), random().between(-1024, 1024)}, 15,
                                           random().between(0, 360), 0, {0.9, 0.4, 0.1, 0.3}));
    return batch;
}

void measureStamps() {
    constexpr int count = 20'000;
    const StampBatch batch = dabs(count);
    const Ref<CanvasTexture> canvas(new CanvasTexture(1536, 2048));

    const unsigned raw = program(R"(#version 300 es
        layout(location = 0) in vec2 centre; layout(location = 1) in vec2 sizeAndAngle;
        layout(location = 2) in float alpha; layout(location = 3) in vec4 colour;
        out vec2 at; out vec4 tint;
        void main() {
            vec2 corner = vec2(gl_VertexID >> 1, gl_VertexID & 1);
            float angle = sizeAndAngle.y * (6.28318531 / 65536.0);
            vec2 side = (corner * 2.0 - 1.0) * sizeAndAngle.x / 16.0;
            vec2 place = centre + vec2(cos(angle) * side.x - sin(angle) * side.y, sin(angle) * side.x + cos(angle) * side.y);
            at = corner;
            tint = vec4(colour.rgb * alpha, alpha);
            gl_Position = vec4(place / vec2(768.0, 1024.0), 0.0, 1.0);
        })",
                                 R"(#version 300 es
        precision highp float;
        in vec2 at; in vec4 tint; uniform float softness; out vec4 result;
        void main() { result = clamp((0.5 - distance(at, vec2(0.5))) / softness, 0.0, 1.0) * tint; })");
    unsigned array, buffer;
    glGenVertexArrays(1, &array);
    glBindVertexArray(array);
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    attribute(0, 2, GL_FLOAT, false, sizeof(Stamp), offsetof(Stamp, x));
    attribute(1, 2, GL_UNSIGNED_SHORT, false, sizeof(Stamp), offsetof(Stamp, halfSize));
    attribute(2, 1, GL_UNSIGNED_SHORT, true, sizeof(Stamp), offsetof(Stamp, alpha));
    attribute(3, 4, GL_UNSIGNED_BYTE, true, sizeof(Stamp), offsetof(Stamp, tint));
    for (unsigned i = 0; i < 4; ++i) glVertexAttribDivisor(i, 1);
    GlTexture target(1536, 2048);

    const Pair times = takeTurns(
        30,
        [&] {
            canvas->draw(batch);
            canvas->invalidate();
            canvas->glName();
            glFinish();
        },
        [&] {
            glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer());
            glViewport(0, 0, 1536, 2048);
            glEnable(GL_BLEND);
            glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            glUseProgram(raw);
            glUniform1f(glGetUniformLocation(raw, "softness"), 0.1f);
            glBindVertexArray(array);
            glBindBuffer(GL_ARRAY_BUFFER, buffer);
            glBufferData(GL_ARRAY_BUFFER, count * sizeof(Stamp), batch.stamps.data(), GL_STREAM_DRAW);
            glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, count);
            glFinish();
        });
    report("20,000 stamps into a canvas / bare drawing", count / times.measured, count / times.against, "/ms",
           "at least 0.80");
}

// What the heap holds for 1,000 movements of so many stamps.
double heapOfMovements(int stamps) {
    const Ref<CanvasTexture> canvas(new CanvasTexture(64, 64));
    const std::size_t before = mallinfo2().uordblks;
    for (int i = 0; i < 1000; ++i) {
        canvas->draw(dabs(stamps));
        canvas->invalidate();
    }
    return static_cast<double>(mallinfo2().uordblks - before);
}

void measureMemory() {
    heapOfMovements(10);  // what is made once
    const double few = heapOfMovements(100), many = heapOfMovements(200);
    report("memory kept for a stamp", (many - few) / 100'000, 20, "bytes", "at most 1.00");
}

// --- Undo in a long drawing and in a short one

void measureUndo() {
    constexpr int strokeMoves = 60;
    const auto drawMoves = [](CanvasTexture& canvas, int moves) {
        for (int i = 0; i < moves; ++i) {
            canvas.draw(dabs(10));
            canvas.invalidate();
            if (i % 10 == 0) canvas.glName();
        }
        canvas.glName();
    };
    const Ref<CanvasTexture> small(new CanvasTexture(1536, 2048)), large(new CanvasTexture(1536, 2048));
    drawMoves(*small, 1'000);
    drawMoves(*large, 10'000);
    glFinish();
    double shortTime = 0, longTime = 0;
    constexpr int rounds = 30;
    const auto undo = [](CanvasTexture& canvas) {
        return milliseconds([&] {
            canvas.removeLast(strokeMoves);
            canvas.redraw();
            canvas.glName();
            glFinish();
        });
    };
    for (int i = 0; i < rounds; ++i) {
        shortTime += undo(*small) / rounds;
        longTime += undo(*large) / rounds;
        // Strokes of any length follow, so that undo begins anywhere between two checkpoints.
        const int moves = strokeMoves + random().whole(0, 20);
        drawMoves(*small, moves);
        drawMoves(*large, moves);
        glFinish();
    }
    report("undo in 10,000 moves / in 1,000", longTime, shortTime, "ms", "at most 1.50");
}

void measureAll() {
    random().seed(7);
    measureQuads();
    measureStamps();
    measureMemory();
    measureUndo();
}

}  // namespace

}  // namespace ruxi

int main() {
    ruxi::measureAll();
}
