/*
 * Takes the stage's draw list once, uploads it to static buffers and replays it batch by batch
 * with plain OpenGL calls. The constructor needs working graphics and a stage that already holds
 * its objects, since later changes to the display tree don't reach the buffers. paintedAndBare
 * sets up both sides and lets them take turns, so that their times can be compared.
 */
#pragma once

#include <vector>

#include "bare_gl.h"
#include "shown_stage.h"

namespace ruxi {

// What the stage shows, drawn from one prepared buffer of textured triangles into a picture of the same size.
class BareQuads {
  public:
    BareQuads() {
        DrawList list;
        ShownStage::list(list);
        batches_ = list.batches;
        // The vertex shader maps 768 x 1024 units onto the whole target: (0, 0) goes to (-1, -1),
        // (384, 512) to the middle and (768, 1024) to (1, 1).
        program_ = program(R"(#version 300 es
        layout(location = 0) in vec2 place; layout(location = 1) in vec2 uv; layout(location = 2) in vec4 colour;
        out vec2 at; out vec4 tint;
        void main() { at = uv; tint = colour; gl_Position = vec4(place / vec2(384.0, 512.0) - 1.0, 0.0, 1.0); })",
                           R"(#version 300 es
        precision highp float;
        in vec2 at; in vec4 tint; uniform sampler2D picture; out vec4 result;
        void main() { result = texture(picture, at) * tint; })");
        glGenSamplers(1, &sampler_);
        // By default OpenGL minifies with mipmaps, and a texture without them would count as
        // incomplete. While the sampler is bound, its settings replace those of each texture.
        glSamplerParameteri(sampler_, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glSamplerParameteri(sampler_, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glSamplerParameteri(sampler_, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        unsigned buffers[2];
        glGenVertexArrays(1, &array_);
        // Bound before the index buffer, because the vertex array records that binding together
        // with the attributes. That is why draw() has to bind only the array.
        glBindVertexArray(array_);
        glGenBuffers(2, buffers);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glBufferData(GL_ARRAY_BUFFER, static_cast<long>(list.vertices.size() * sizeof(Vertex)),
                     list.vertices.data(), GL_STATIC_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<long>(list.indices.size() * 4), list.indices.data(),
                     GL_STATIC_DRAW);
        attribute(0, 2, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, x));
        attribute(1, 2, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, u));
        attribute(2, 4, GL_UNSIGNED_SHORT, true, sizeof(Vertex), offsetof(Vertex, colour));
    }

    // Returns when the picture is finished.
    void draw() {
        glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer());
        glViewport(0, 0, ShownStage::width(), ShownStage::height());
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glClear(GL_COLOR_BUFFER_BIT);
        glUseProgram(program_);
        glActiveTexture(GL_TEXTURE0);
        glBindSampler(0, sampler_);
        glBindVertexArray(array_);
        for (const Batch& batch : batches_) {
            glBindTexture(GL_TEXTURE_2D, batch.look.texture->glName());
            // With an index buffer bound, the pointer is a byte offset: a batch that begins at
            // index 6 begins at byte 24.
            glDrawElements(GL_TRIANGLES, static_cast<int>(batch.indexCount), GL_UNSIGNED_INT,
                           reinterpret_cast<void*>(std::size_t{4} * batch.firstIndex));
        }
        // Without the wait, only the queueing of the commands would be timed.
        glFinish();
    }

  private:
    GlTexture target_{ShownStage::width(), ShownStage::height()};
    std::vector<Batch> batches_;
    unsigned program_ = 0, array_ = 0, sampler_ = 0;
};

// The times of painting an object that covers the stage, and of drawing the same bare.
inline Pair paintedAndBare(int rounds, DisplayObject& shown) {
    // The first painting happens here, so what it does only once stays out of the timed turns.
    ShownStage window;
    window.paint();
    BareQuads bare;
    const auto paint = [&] {
        shown.x += 0.25;  // all of it moves, or only a part would be painted
        window.paint();
    };
    return takeTurns(rounds, duration, paint, [&] { bare.draw(); });
}

}  // namespace ruxi
