#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/draw/fill.h"

namespace ruxi {

// A vertex as it is uploaded: its position is in pixels of the target.
struct Vertex {
    float x = 0, y = 0;
    float u = 0, v = 0;
    // Premultiplied, 16 bits a channel from red up: a thousand faint dabs over one
    // another must not drift off their colour.
    std::uint64_t colour = 0;
    // The part of the texture that may show, as shares of 65535. Read for parts
    // of pictures only.
    std::array<std::uint16_t, 4> inner{};
};
static_assert(sizeof(Vertex) == 32);

std::uint64_t packedColour(double r, double g, double b, double a, double coverage = 1);

// The render state of one draw call.
struct Look {
    Ref<Texture> texture;
    Ref<Texture> second;
    BlendMode blendMode = BlendMode::normal;
    bool isPart = false;  // shows a part of a texture; what lies beside that part must not show
    // With an effect (u, v) runs over the object; these map it to the textures.
    const EffectDefinition* effect = nullptr;
    std::array<double, 16> values{};
    Transform placing;
    TextureArea area;
    TextureArea secondArea;

    bool operator==(const Look& other) const;
};

struct Batch {
    enum class Step {
        paint,
        openLayer,   // what follows is painted off the screen …
        closeLayer,  // … and composed through the picture, a mask
    };
    Step step = Step::paint;
    Look look;
    std::uint64_t version = 0, secondVersion = 0;  // of the textures, when painted
    std::uint32_t firstIndex = 0, indexCount = 0;
    bool isFaint = false;  // a vertex is translucent
    Bounds layer;          // in pixels
    // The smallest size at which the whole texture is shown, in pixels, squared. Decides on mipmaps.
    float shownWidth = 1e18f, shownHeight = 1e18f;
};

// A picture as triangles, back to front, ready for the renderer.
struct DrawList {
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Batch> batches;
    bool readsTime = false;  // an effect in it moves by itself

    void clear();
    bool isEmpty() const { return batches.empty(); }
    // The current batch for this render state; a new one when the state changes.
    Batch& batchFor(const Look& look);

    // Whether both are sure to give the same picture.
    bool operator==(const DrawList& other) const;
};

}  // namespace ruxi
