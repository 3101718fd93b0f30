// What drawing with a finger costs: from its points to the dabs, from the dabs to
// the picture, with ten fingers at once, and taking a stroke back.

#include <stdlib.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

#include "bare_gl.h"
#include "engine/base/random.h"
#include "engine/display/capture.h"
#include "engine/draw/gl_texture.h"
#include "engine/files/folders.h"
#include "measure.h"
#include "strokes/canvas/multitouch_canvas.h"
#include "strokes/records/stream_painter.h"
#include "ten_minutes.h"

namespace ruxi {

namespace {

// A crayon's tip: twelve worn frames.
void makeTip(const std::string& resources) {
    const std::string path = resources + "/assets/images/brushes/sprites/brush_random_crayon02";
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    Pixels pixels{256, 192, std::vector<unsigned char>(256 * 192 * 4, 255)};
    std::string frames;
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x)
            pixels.rgba[(y * 256 + x) * 4 + 3] =
                std::hypot(x % 64 - 32, y % 64 - 32) < 20 && random().share() < 0.6 ? 255 : 0;
    for (int i = 0; i < 12; ++i)
        frames += (i ? "," : "") + std::string("{\"x\":") + std::to_string(i % 4 * 64) +
                  ",\"y\":" + std::to_string(i / 4 * 64) + ",\"width\":64,\"height\":64}";
    const auto write = [&](const char* ending, const std::string& bytes) {
        std::FILE* file = std::fopen((path + ending).c_str(), "wb");
        std::fwrite(bytes.data(), 1, bytes.size(), file);
        std::fclose(file);
    };
    write(".png", encodePng(pixels).value());
    write(".json",
          R"({"sheet":{"sheetContentWidth":256,"sheetContentHeight":192,"frames":[)" + frames + "]}}");
}

// A finger that scribbles about a place, 60 movements a second.
Vec2 scribble(int finger, int tick) {
    const double time = tick / 60.0 + finger * 3;
    return {200 + finger * 120 + 110 * std::sin(time * 9), 1024 + 700 * std::sin(time * 2.3 + finger)};
}

Ref<MultitouchCanvas> newCanvas() {
    const auto canvas = create<MultitouchCanvas>({});
    canvas->x = 768;
    canvas->y = 1024;
    return canvas;
}

// --- Points to dabs

void measureStamping() {
    struct Case {
        const char* name;
        BrushLook look;
    };
    const Case cases[] = {{"stamping, crayon of 30", {"brush_test04", 30}},
                          {"stamping, spray of 64", {"brush_test06", 64}}};
    std::vector<Vec2> points;
    for (int i = 0; i < 600; ++i) points.push_back(scribble(0, i));
    for (const auto& [name, look] : cases) {
        std::size_t count = 0;
        const double start = processorTime();
        while (processorTime() - start < 1000) {
            BrushStroke stroke{BaseBrush(look)};
            for (const Vec2 point : points) {
                stroke.addPoint(point);
                for (const StampBatch& batch : stroke.drawPoints()) count += batch.stamps.size();
            }
        }
        const double rate = count / (processorTime() - start) / 1000;
        report(name, rate, 10, "M/s", "at least 1.00");
    }
}

// --- Points to pixels, against bare instanced drawing of the same dabs

class BareStamps {
  public:
    BareStamps(const CanvasTexture& canvas) : target_(1536, 2048) {
        for (int i = 0; i < canvas.count(); ++i) {
            const auto& batch = std::get<std::shared_ptr<const StampBatch>>(canvas.entry(i));
            stamps_.insert(stamps_.end(), batch->stamps.begin(), batch->stamps.end());
            sheet_ = batch->sheet;
        }
        program_ = program(R"(#version 300 es
            layout(location = 0) in vec2 centre; layout(location = 1) in vec3 sizeAngleFrame;
            layout(location = 2) in float alpha; layout(location = 3) in vec4 colour;
            out vec2 at; out vec4 tint;
            void main() {
                vec2 corner = vec2(gl_VertexID >> 1, gl_VertexID & 1);
                float angle = sizeAngleFrame.y * (6.28318531 / 65536.0);
                vec2 side = (corner * 2.0 - 1.0) * sizeAngleFrame.x / 16.0;
                vec2 place = centre + vec2(cos(angle) * side.x - sin(angle) * side.y, sin(angle) * side.x + cos(angle) * side.y);
                at = (vec2(mod(sizeAngleFrame.z, 4.0), floor(sizeAngleFrame.z / 4.0)) + corner) / vec2(4.0, 3.0);
                tint = vec4(colour.rgb * alpha, alpha);
                gl_Position = vec4(place / vec2(768.0, 1024.0), 0.0, 1.0);
            })",
                           R"(#version 300 es
            precision highp float;
            in vec2 at; in vec4 tint; uniform sampler2D picture; out vec4 result;
            void main() { result = texture(picture, at) * tint; })");
        glGenVertexArrays(1, &array_);
        glBindVertexArray(array_);
        glGenBuffers(1, &buffer_);
        glBindBuffer(GL_ARRAY_BUFFER, buffer_);
        attribute(0, 2, GL_FLOAT, false, sizeof(Stamp), offsetof(Stamp, x));
        attribute(1, 3, GL_UNSIGNED_SHORT, false, sizeof(Stamp), offsetof(Stamp, halfSize));
        attribute(2, 1, GL_UNSIGNED_SHORT, true, sizeof(Stamp), offsetof(Stamp, alpha));
        attribute(3, 4, GL_UNSIGNED_BYTE, true, sizeof(Stamp), offsetof(Stamp, tint));
        for (unsigned i = 0; i < 4; ++i) glVertexAttribDivisor(i, 1);
    }

    std::size_t count() const { return stamps_.size(); }
    void draw() {
        glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer());
        glViewport(0, 0, 1536, 2048);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glUseProgram(program_);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, sheet_->texture()->glName());
        glBindVertexArray(array_);
        glBindBuffer(GL_ARRAY_BUFFER, buffer_);
        glBufferData(GL_ARRAY_BUFFER, stamps_.size() * sizeof(Stamp), stamps_.data(), GL_STREAM_DRAW);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<int>(stamps_.size()));
        glFinish();
    }

  private:
    GlTexture target_;
    std::vector<Stamp> stamps_;
    Ref<Sheet> sheet_;
    unsigned program_, array_, buffer_;
};

void drawRecorded(MultitouchCanvas& canvas) {
    const BaseBrush crayon({"brush_test04", 30, {0.9, 0.2, 0.1, 1}});
    for (int finger = 0; finger < 10; ++finger) {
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
        canvas->texture()->glName();
        glFinish();
    };
    paint();
    BareStamps bare(*canvas->texture());
    const Pair times = takeTurns(15, paint, [&] { bare.draw(); });
    const double count = static_cast<double>(bare.count());
    report("from points to pixels, crayon of 30 / bare drawing", count / times.measured,
           count / times.against, "/ms", "at least 0.80");
    canvas->removeSelf();
}

// --- Ten fingers for a minute, and undo after it

void measureScribble() {
    const Ref<MultitouchCanvas> page = newCanvas(), empty = newCanvas();
    const BaseBrush crayon({"brush_test06", 64, {0.2, 0.5, 0.9, 1}});
    double slowest = 0;
    std::vector<Ref<CanvasStroke>> fingers(10);
    for (int tick = 0; tick < 60 * 60; ++tick) {
        // Of this thread: a picture may still be on its way in others.
        const double start = processorTime(CLOCK_THREAD_CPUTIME_ID);
        for (int finger = 0; finger < 10; ++finger) {
            Ref<CanvasStroke>& stroke = fingers[finger];
            const int own = tick + finger * 6;  // a new stroke each second
            if (stroke && own % 60 == 0) page->endStroke(*std::exchange(stroke, nullptr));
            if (stroke)
                page->moveStroke(*stroke, scribble(finger, tick));
            else
                stroke = page->beginStroke(crayon, scribble(finger, tick));
        }
        slowest = std::max(slowest, processorTime(CLOCK_THREAD_CPUTIME_ID) - start);
        if (tick % 2) page->texture()->glName();  // a picture is shown
    }
    for (const Ref<CanvasStroke>& stroke : fingers) page->endStroke(*stroke);
    report("ten fingers, slowest tick", slowest, 4, "ms", "at most 1.00");

    const auto undo = [&](MultitouchCanvas& canvas) {
        const Ref<CanvasStroke> stroke = canvas.beginStroke(crayon, scribble(3, 0));
        for (int i = 1; i < 60; ++i) canvas.moveStroke(*stroke, scribble(3, i));
        canvas.endStroke(*stroke);
        canvas.texture()->glName();
        glFinish();
        return milliseconds([&] {
            canvas.undo();
            canvas.texture()->glName();
            glFinish();
        });
    };
    std::vector<double> full, bare;
    for (int i = 0; i < 30; ++i) {
        full.push_back(undo(*page));
        bare.push_back(undo(*empty));
    }
    report("undo after a minute / on an empty page", median(full), median(bare), "ms", "at most 1.50");
}

// --- A drawing of ten minutes, opened again

void measureReopening() {
    const std::string stream = tenMinutes();
    std::vector<double> ours, raw, unpainted;
    for (int i = 0; i < 15; ++i) {
        const std::vector<Ref<MultitouchCanvas>> page = {newCanvas(), newCanvas()};
        const double start = processorTime();
        DrawDataReader reader(stream);
        StreamPainter(page).paintAll(reader);
        unpainted.push_back(processorTime() - start);
        ours.push_back(unpainted.back() + milliseconds([&] {
                           for (const auto& canvas : page) canvas->texture()->glName();
                           glFinish();
                       }));
        std::vector<BareStamps> bare;
        for (const auto& canvas : page) bare.emplace_back(*canvas->texture());
        glFinish();
        raw.push_back(milliseconds([&] {
            for (BareStamps& stamps : bare) stamps.draw();
        }));
        for (const auto& canvas : page) canvas->removeSelf();
    }
    report("ten minutes painted in one go / bare drawing", median(ours), median(raw), "ms", "at most 1.30");
    report("ten minutes without painting", median(unpainted), 300, "ms", "at most 1.00");
}

}  // namespace

void measureStrokes() {
    random().seed(7);
    char pattern[] = "/tmp/ruxi-strokes-XXXXXX";
    const std::string root = mkdtemp(pattern);
    makeTip(root + "/resource");
    setBaseFolders(root + "/home", root + "/resource");
    measureStamping();
    measurePixels();
    measureScribble();
    measureReopening();
    std::filesystem::remove_all(root);
}

}  // namespace ruxi

int main() {
    ruxi::measureStrokes();
}
