/*
 * Gathers the stamps of a canvas or of ready batches into one array and draws them all with a
 * single instanced call. Both constructors add their batches first and prepare the program
 * afterwards, because the fragment shader depends on whether a sheet was found. Each draw uploads
 * the whole array again and waits for the graphics processor, so sending the stamps is part of the
 * cost.
 */
#pragma once

#include <vector>

#include "bare_gl.h"
#include "engine/display/canvas_texture.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/sheet.h"

namespace ruxi {

// Dabs that are drawn at once as instances of one quad, into a picture as large as their canvas. All show
// frames of one sheet, 12 at most, or are soft discs.
class BareStamps {
  public:
    explicit BareStamps(const CanvasTexture& canvas)
        : target_(static_cast<int>(canvas.width()), static_cast<int>(canvas.height())) {
        // std::get throws if an entry holds something other than a stamp batch, so the canvas must
        // consist of stamps alone.
        for (int i = 0; i < canvas.count(); ++i)
            add(*std::get<std::shared_ptr<const StampBatch>>(canvas.entry(i)));
        prepare();
    }
    BareStamps(const std::vector<StampBatch>& batches, int width, int height) : target_(width, height) {
        for (const StampBatch& batch : batches) add(batch);
        prepare();
    }

    double count() const { return static_cast<double>(stamps_.size()); }

    // Returns when the picture is finished.
    void draw() {
        glBindFramebuffer(GL_FRAMEBUFFER, target_.framebuffer());
        glViewport(0, 0, target_.width(), target_.height());
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        glUseProgram(program_);
        // Half the target's size. Stamps are placed from the middle, so on a target 1536 wide a
        // stamp centred at x = 768 lies on the right edge.
        glUniform2f(glGetUniformLocation(program_, "reach"), 0.5f * static_cast<float>(target_.width()),
                    0.5f * static_cast<float>(target_.height()));
        if (sheet_) {
            // Four floats make one vec4: a sheet of 12 pictures gives 48 floats and a count of 12,
            // which is all the shader's array can hold.
            glUniform4fv(glGetUniformLocation(program_, "frames"), static_cast<int>(frames_.size() / 4),
                         frames_.data());
            glActiveTexture(GL_TEXTURE0);
            glBindTexture(GL_TEXTURE_2D, sheet_->texture()->glName());
        }
        glBindVertexArray(array_);
        glBindBuffer(GL_ARRAY_BUFFER, buffer_);
        glBufferData(GL_ARRAY_BUFFER, static_cast<long>(stamps_.size() * sizeof(Stamp)), stamps_.data(),
                     GL_STREAM_DRAW);
        // The four corners have no data of their own. The vertex shader derives them from
        // gl_VertexID, and each stamp is one instance.
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<int>(stamps_.size()));
        glFinish();
    }

  private:
    void add(const StampBatch& batch) {
        stamps_.insert(stamps_.end(), batch.stamps.begin(), batch.stamps.end());
        // Only the first sheet met is kept, and the frame numbers of later batches are looked up
        // in its table too.
        if (sheet_ || !batch.sheet) return;
        sheet_ = batch.sheet;
        for (int i = 0; i < sheet_->count(); ++i) {
            const TextureArea area = sheet_->picture(i).area;
            for (const double value : {area.x, area.y, area.width, area.height})
                frames_.push_back(static_cast<float>(value));
        }
    }
    // Needs the batches added already. With a sheet, the fragment shader samples the stamp's
    // frame. Without one it computes a disc across the quad: full up to a distance of 0.4 from the
    // middle, half at 0.45 and nothing from 0.5 on.
    void prepare() {
        // Corners 0 to 3 become (0,0), (0,1), (1,0) and (1,1). A whole turn is 65536 steps, so an
        // angle of 16384 is a quarter turn. Sizes come in sixteenths: a half size of 240 reaches
        // 15 units from the centre. The colour is multiplied by alpha here because draw() blends
        // with GL_ONE.
        program_ = program(R"(#version 300 es
            layout(location = 0) in vec2 centre; layout(location = 1) in vec3 sizeAngleFrame;
            layout(location = 2) in float alpha; layout(location = 3) in vec4 colour;
            uniform vec2 reach; uniform vec4 frames[12];
            out vec2 at; out vec2 inSheet; out vec4 tint;
            void main() {
                at = vec2(gl_VertexID >> 1, gl_VertexID & 1);
                float angle = sizeAngleFrame.y * (6.28318531 / 65536.0);
                vec2 side = (at * 2.0 - 1.0) * sizeAngleFrame.x / 16.0;
                vec2 place = centre + vec2(cos(angle) * side.x - sin(angle) * side.y, sin(angle) * side.x + cos(angle) * side.y);
                vec4 frame = frames[int(sizeAngleFrame.z)];
                inSheet = frame.xy + at * frame.zw;
                tint = vec4(colour.rgb * alpha, alpha);
                gl_Position = vec4(place / reach, 0.0, 1.0);
            })",
                           sheet_ ? R"(#version 300 es
            precision highp float;
            in vec2 inSheet; in vec4 tint; uniform sampler2D picture; out vec4 result;
            void main() { result = texture(picture, inSheet) * tint; })"
                                  : R"(#version 300 es
            precision highp float;
            in vec2 at; in vec4 tint; out vec4 result;
            void main() { result = clamp((0.5 - distance(at, vec2(0.5))) / 0.1, 0.0, 1.0) * tint; })");
        glGenVertexArrays(1, &array_);
        glBindVertexArray(array_);
        glGenBuffers(1, &buffer_);
        // The attributes remember this buffer, not its contents, so draw() may fill it later.
        glBindBuffer(GL_ARRAY_BUFFER, buffer_);
        attribute(0, 2, GL_FLOAT, false, sizeof(Stamp), offsetof(Stamp, x));
        // Reads three neighbouring shorts from halfSize on, as size, angle and frame. They are not
        // scaled to shares, since the shader reckons with the raw numbers.
        attribute(1, 3, GL_UNSIGNED_SHORT, false, sizeof(Stamp), offsetof(Stamp, halfSize));
        attribute(2, 1, GL_UNSIGNED_SHORT, true, sizeof(Stamp), offsetof(Stamp, alpha));
        attribute(3, 4, GL_UNSIGNED_BYTE, true, sizeof(Stamp), offsetof(Stamp, tint));
        // Moves each attribute on once per stamp; otherwise it would advance with every corner.
        for (unsigned i = 0; i < 4; ++i) glVertexAttribDivisor(i, 1);
    }

    GlTexture target_;
    std::vector<Stamp> stamps_;
    // Empty when the stamps are discs.
    Ref<Sheet> sheet_;
    std::vector<float> frames_;  // x, y, width and height, as shares of the sheet
    unsigned program_ = 0, array_ = 0, buffer_ = 0;
};

}  // namespace ruxi
