#include "engine/draw/renderer.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/base/error.h"
#include "engine/draw/effect_table.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/graphics.h"
#include "engine/draw/pixel_box.h"
#include "engine/draw/texture_part.h"
#include "engine/time/clock.h"

namespace ruxi {

namespace {

const char* const vertexSource = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 inner;
uniform vec4 view;
out vec2 at;
out vec4 tint;
out vec2 pixel;
flat out vec4 shown;
void main() {
    at = uv;
    tint = colour;
    pixel = place;
    shown = inner;
    gl_Position = vec4(place * view.xy + view.zw, 0.0, 1.0);
}
)";

const char* const fragmentStart = R"(#version 300 es
precision highp float;
precision highp int;
in vec2 at;
in vec4 tint;
in vec2 pixel;
flat in vec4 shown;
uniform sampler2D picture;
uniform sampler2D secondPicture;
out vec4 result;
)";

const char* const effectStart = R"(
uniform vec4 area, inner, secondArea, secondInner;
uniform mat3 placing;
uniform vec2 texel;
uniform float T;
uniform float given[16];
vec4 S(vec2 p) {
    p = (placing * vec3(p, 1.0)).xy;
    return texture(picture, clamp(area.xy + p * area.zw, inner.xy, inner.zw));
}
vec4 S2(vec2 p) {
    return texture(secondPicture, clamp(secondArea.xy + p * secondArea.zw, secondInner.xy, secondInner.zw));
}
vec4 R(vec2 p) {
    p = (placing * vec3(p, 1.0)).xy;
    if (area == vec4(0.0, 0.0, 1.0, 1.0)) return texture(picture, p);
    return texture(picture, clamp(area.xy + fract(p) * area.zw, inner.xy, inner.zw));
}
)";

unsigned compile(unsigned kind, const std::string& source) {
    const unsigned shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    int isRight = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isRight);
    if (isRight) return shader;
    char message[2000] = "";
    glGetShaderInfoLog(shader, sizeof(message), nullptr, message);
    throw ProgramError(std::string("a shader does not compile: ") + message + "\n" + source);
}

struct Program {
    unsigned name = 0;
    int view, area, inner, secondArea, secondInner, placing, texel, time, values, origin;

    explicit Program(const std::string& fragment) {
        name = glCreateProgram();
        const unsigned vertexShader = compile(GL_VERTEX_SHADER, vertexSource);
        const unsigned fragmentShader = compile(GL_FRAGMENT_SHADER, fragmentStart + fragment);
        glAttachShader(name, vertexShader);
        glAttachShader(name, fragmentShader);
        glLinkProgram(name);
        glDeleteShader(vertexShader);
        glDeleteShader(fragmentShader);
        const auto place = [this](const char* uniform) { return glGetUniformLocation(name, uniform); };
        view = place("view");
        area = place("area");
        inner = place("inner");
        secondArea = place("secondArea");
        secondInner = place("secondInner");
        placing = place("placing");
        texel = place("texel");
        time = place("T");
        values = place("given");
        origin = place("origin");
        glUseProgram(name);
        glUniform1i(place("secondPicture"), 1);
    }
};

const char* const solidSource = "void main() { result = tint; }";
const char* const pictureSource = "void main() { result = texture(picture, at) * tint; }";
const char* const partSource =
    "void main() { result = texture(picture, clamp(at, shown.xy, shown.zw)) * tint; }";
const char* const maskSource = R"(
uniform vec2 origin;
void main() {
    result = texelFetch(secondPicture, ivec2(floor(pixel - origin)), 0) * texture(picture, at).r;
}
)";

std::string sourceOf(const EffectDefinition& effect) {
    static const char* const kinds[] = {"", "float", "vec2", "vec3", "vec4"};
    std::string source = effectStart;
    std::string values;
    int index = 0;
    for (const EffectValue& value : effect.values) {
        const std::string kind = kinds[value.start.size()];
        values += "    " + kind + " " + std::string(value.name) + " = " + kind + "(";
        for (std::size_t i = 0; i < value.start.size(); ++i)
            values += (i ? ", given[" : "given[") + std::to_string(index++) + "]";
        values += ");\n";
    }
    source += "vec4 colourAt(float u, float v) {\n" + values + std::string(effect.source) + "}\n";
    return source + "void main() { result = colourAt(at.x, at.y) * tint; }\n";
}

struct View {
    unsigned framebuffer = 0;
    PixelBox target;   // what its pixels stand for
    PixelBox painted;  // the part that is painted

    int width() const { return target.width(); }
    int height() const { return target.height(); }
};

constexpr int mostCopies = 14;  // down to a single pixel

class Renderer {
  public:
    Renderer() {
        glGenVertexArrays(1, &vertexArray_);
        glBindVertexArray(vertexArray_);
        glGenBuffers(2, buffers_);
        glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
        const auto attribute = [](unsigned index, int size, unsigned type, bool isShare, std::size_t offset) {
            glEnableVertexAttribArray(index);
            glVertexAttribPointer(index, size, type, isShare, sizeof(Vertex),
                                  reinterpret_cast<void*>(offset));
        };
        attribute(0, 2, GL_FLOAT, false, offsetof(Vertex, x));
        attribute(1, 2, GL_FLOAT, false, offsetof(Vertex, u));
        attribute(2, 4, GL_UNSIGNED_SHORT, true, offsetof(Vertex, colour));
        attribute(3, 4, GL_UNSIGNED_SHORT, true, offsetof(Vertex, inner));
        glGenSamplers(std::size(samplers_), samplers_);
        for (int i = 0; i < std::ssize(samplers_); ++i) {
            const int wrap = i & 1 ? GL_REPEAT : GL_CLAMP_TO_EDGE, copies = i / 2;
            glSamplerParameteri(samplers_[i], GL_TEXTURE_WRAP_S, wrap);
            glSamplerParameteri(samplers_[i], GL_TEXTURE_WRAP_T, wrap);
            glSamplerParameteri(samplers_[i], GL_TEXTURE_MAG_FILTER, GL_LINEAR);
            // One copy is sharper than two that are mixed, and costs a processor half as much.
            glSamplerParameteri(samplers_[i], GL_TEXTURE_MIN_FILTER,
                                copies ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR);
            glSamplerParameterf(samplers_[i], GL_TEXTURE_MAX_LOD, static_cast<float>(copies));
        }
    }

    void render(const DrawList& list, const RenderTarget& target);

  private:
    void upload(const DrawList& list);
    void enter(const View& view);
    void openLayer(const Batch& batch);
    void closeLayer(const Batch& batch);
    void paint(const Batch& batch);
    void bind(int unit, const Ref<Texture>& texture, const TextureArea& area, const Batch& batch);
    void setEffect(const Program& program, const Look& look);
    const Program& use(const Program& program);
    const Program& programOf(const char* source);
    const Program& programFor(const Look& look);
    void triangles(const Batch& batch) {
        glDrawElements(GL_TRIANGLES, static_cast<int>(batch.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(std::size_t{4} * batch.firstIndex));
    }

    unsigned vertexArray_ = 0;
    unsigned buffers_[2] = {};
    unsigned samplers_[2 * (mostCopies + 1)] = {};  // + 1 repeats, + 2 for each smaller copy that it reads
    std::vector<View> views_;
    std::vector<GlTexture> layers_;  // by depth, kept from picture to picture
    GlTexture white_{1, 1, "\xff\xff\xff\xff"};
    std::map<const void*, Program> programs_;  // by effect or source, each made at its first use
};

void setBlending(BlendMode mode) {
    switch (mode) {
        case BlendMode::normal:
            return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::add:
            return glBlendFunc(GL_ONE, GL_ONE);
        case BlendMode::multiply:
            return glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::screen:
            return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
        case BlendMode::srcAtop:
            return glBlendFunc(GL_DST_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
        case BlendMode::erase:
            return glBlendFunc(GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
    }
}

// How many smaller copies are read of a picture that is shown whole.
int copiesFor(const Batch& batch, const Ref<Texture>& texture, const TextureArea& area) {
    if (batch.look.isPart || area != TextureArea{}) return 0;
    return std::min(mostCopies, std::max(halvingsFor(batch.shownWidth, texture->pixelWidth()),
                                         halvingsFor(batch.shownHeight, texture->pixelHeight())));
}

// Textures get ready before the first triangle: a canvas among them may paint
// itself now, with this same renderer.
void prepare(const Batch& batch, const Ref<Texture>& texture, const TextureArea& area) {
    if (const int copies = copiesFor(batch, texture, area)) texture->prepareSmall(copies);
    texture->glName();
}

// Picture files are read, decoded and made smaller on all cores.
void prepareAll(const DrawList& list) {
    const auto forAll = [&list](const auto& action) {
        for (const Batch& batch : list.batches) {
            if (batch.look.texture) action(batch, batch.look.texture, batch.look.area);
            if (batch.look.second) action(batch, batch.look.second, batch.look.secondArea);
        }
    };
    forAll([](const Batch&, const Ref<Texture>& texture, const TextureArea&) { texture->beginLoading(); });
    forAll([](const Batch& batch, const Ref<Texture>& texture, const TextureArea& area) {
        if (copiesFor(batch, texture, area)) texture->beginSmall();
    });
    forAll(prepare);
}

void Renderer::render(const DrawList& list, const RenderTarget& target) {
    prepareAll(list);
    views_.clear();
    upload(list);
    glEnable(GL_BLEND);
    const PixelBox whole{0, 0, target.width, target.height};
    glEnable(GL_SCISSOR_TEST);
    enter({target.framebuffer, whole, target.part ? whole.part(*target.part) : whole});
    if (target.background) {
        const Colour& colour = *target.background;
        glClearColor(static_cast<float>(colour.r * colour.a), static_cast<float>(colour.g * colour.a),
                     static_cast<float>(colour.b * colour.a), static_cast<float>(colour.a));
        glClear(GL_COLOR_BUFFER_BIT);
    }
    for (const Batch& batch : list.batches) {
        if (batch.step == Batch::Step::openLayer)
            openLayer(batch);
        else if (batch.step == Batch::Step::closeLayer)
            closeLayer(batch);
        else if (batch.indexCount)
            paint(batch);
    }
    glDisable(GL_SCISSOR_TEST);
}

void Renderer::upload(const DrawList& list) {
    glBindVertexArray(vertexArray_);
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<long>(list.vertices.size() * sizeof(Vertex)),
                 list.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<long>(list.indices.size() * sizeof(std::uint32_t)),
                 list.indices.data(), GL_STREAM_DRAW);
}

void Renderer::enter(const View& view) {
    views_.push_back(view);
    glBindFramebuffer(GL_FRAMEBUFFER, view.framebuffer);
    glViewport(0, 0, view.width(), view.height());
    const PixelBox &all = view.target, &painted = view.painted;
    glScissor(painted.left - all.left, painted.top - all.top, painted.width(), painted.height());
}

void Renderer::openLayer(const Batch& batch) {
    PixelBox box = views_.back().painted.part(batch.layer);
    box.right = std::max(box.right, box.left + 1);
    box.bottom = std::max(box.bottom, box.top + 1);
    const View view{0, box, box};
    const std::size_t depth = views_.size() - 1;
    if (layers_.size() <= depth) layers_.resize(depth + 1);
    GlTexture& layer = layers_[depth];
    if (layer.width() < view.width() || layer.height() < view.height())
        layer = GlTexture(std::max(layer.width(), view.width()), std::max(layer.height(), view.height()));
    enter({layer.framebuffer(), box, box});
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::closeLayer(const Batch& batch) {
    const View layer = views_.back();
    views_.pop_back();
    const View below = views_.back();
    views_.pop_back();
    enter(below);
    const Program& program = use(programOf(maskSource));
    glUniform2f(program.origin, static_cast<float>(layer.target.left), static_cast<float>(layer.target.top));
    bind(0, batch.look.texture, {}, batch);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, layers_[views_.size() - 1].name());
    glBindSampler(1, samplers_[0]);
    setBlending(BlendMode::normal);
    triangles(batch);
}

const Program& Renderer::use(const Program& program) {
    const View& view = views_.back();
    const float x = 2.0f / static_cast<float>(view.width()), y = 2.0f / static_cast<float>(view.height());
    glUseProgram(program.name);
    glUniform4f(program.view, x, y, -1 - x * static_cast<float>(view.target.left),
                -1 - y * static_cast<float>(view.target.top));
    return program;
}

const Program& Renderer::programOf(const char* source) {
    const auto known = programs_.find(source);
    return known != programs_.end() ? known->second
                                    : programs_.emplace(source, Program(source)).first->second;
}

const Program& Renderer::programFor(const Look& look) {
    if (!look.effect)
        return programOf(!look.texture ? solidSource : look.isPart ? partSource : pictureSource);
    const auto known = programs_.find(look.effect);
    if (known != programs_.end()) return known->second;
    return programs_.emplace(look.effect, Program(sourceOf(*look.effect))).first->second;
}

// Where there is no picture, effects read white.
void Renderer::bind(int unit, const Ref<Texture>& texture, const TextureArea& area, const Batch& batch) {
    int sampler = 0;
    const bool wraps = batch.look.effect && batch.look.effect->repeats >= 0;
    if (texture && !batch.look.isPart && area == TextureArea{} && (wraps || texture->repeats())) sampler += 1;
    if (texture) sampler += 2 * copiesFor(batch, texture, area);
    const unsigned name = texture ? texture->glName() : white_.name();
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, name);
    glBindSampler(unit, samplers_[sampler]);
}

void Renderer::paint(const Batch& batch) {
    const Look& look = batch.look;
    const Program& program = use(programFor(look));
    if (look.texture || look.effect) bind(0, look.texture, look.area, batch);
    if (look.effect) {
        bind(1, look.second, look.secondArea, batch);
        setEffect(program, look);
    }
    const bool isOpaque = !batch.isFaint && !look.effect && look.blendMode == BlendMode::normal &&
                          (!look.texture || look.texture->isOpaque());
    if (isOpaque) glDisable(GL_BLEND);
    setBlending(look.blendMode);
    triangles(batch);
    if (isOpaque) glEnable(GL_BLEND);
}

// The part of a texture whose neighbours no reading reaches.
void setArea(int area, int inner, const Ref<Texture>& texture, const TextureArea& part) {
    const auto number = [](double value) { return static_cast<float>(value); };
    glUniform4f(area, number(part.x), number(part.y), number(part.width), number(part.height));
    if (!texture || part == TextureArea{}) return glUniform4f(inner, -1e9f, -1e9f, 1e9f, 1e9f);
    const double x = std::min(0.5 / texture->pixelWidth(), part.width / 2);
    const double y = std::min(0.5 / texture->pixelHeight(), part.height / 2);
    glUniform4f(inner, number(part.x + x), number(part.y + y), number(part.x + part.width - x),
                number(part.y + part.height - y));
}

void Renderer::setEffect(const Program& program, const Look& look) {
    float values[16];
    std::copy(look.values.begin(), look.values.end(), values);
    glUniform1fv(program.values, 16, values);
    glUniform1f(program.time, static_cast<float>(engineTime() / 1000));
    const Transform& placing = look.placing;
    const double matrix[9] = {placing.a, placing.b, 0, placing.c, placing.d, 0, placing.x0, placing.y0, 1};
    float columns[9];
    std::copy(matrix, matrix + 9, columns);
    glUniformMatrix3fv(program.placing, 1, false, columns);
    setArea(program.area, program.inner, look.texture, look.area);
    setArea(program.secondArea, program.secondInner, look.second, look.secondArea);
    if (!look.texture) return;
    glUniform2f(program.texel, static_cast<float>(1 / (look.texture->pixelWidth() * look.area.width)),
                static_cast<float>(1 / (look.texture->pixelHeight() * look.area.height)));
}

Renderer& renderer() {
    static Renderer* one = nullptr;  // the last one outlives the context, which takes its GL objects along
    static int opening = 0;
    needGraphics();
    if (opening != graphicsOpening()) delete std::exchange(one, new Renderer);
    opening = graphicsOpening();
    return *one;
}

}  // namespace

void render(const DrawList& list, const RenderTarget& target) {
    if (target.width <= 0 || target.height <= 0) return;
    renderer().render(list, target);
}

void finishRendering() {
    glFinish();
}

// Mesa's software renderer holds on to the textures of finished pictures, tens of MB, until their place in
// its queue is taken again; and it takes the first place that is free. So while it is busy with what was just
// drawn, all other places are filled with next to nothing. Measured with Mesa 22.3.6. It may go when
// bench/run memory reaches its aims without it.
void releaseFinishedPictures() {
    constexpr int longestQueue = 64;
    if (!isDrawnInSoftware()) return;
    GlTexture dot(1, 1);
    for (int i = 0; i < longestQueue; ++i) {
        dot.clear();
        glFlush();
    }
}

}  // namespace ruxi
