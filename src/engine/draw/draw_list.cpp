/*
 * Gathers triangles into batches that share one render state, and tells whether two such lists are
 * sure to give the same picture. batchFor() opens or continues a batch at the current end of the
 * indices, so the indices that belong to it must be appended after the call. A batch notes the
 * versions of its textures when it opens, so two otherwise equal lists differ once a texture's
 * version has moved on.
 */
#include "engine/draw/draw_list.h"

#include <algorithm>
#include <cstring>

#include "engine/draw/effect_table.h"

namespace ruxi {

namespace {

// Compares raw memory, so T must have no padding; the size check on Vertex guards that.
template <class T>
bool sameBytes(const std::vector<T>& a, const std::vector<T>& b) {
    return a.size() == b.size() && (a.empty() || std::memcmp(a.data(), b.data(), a.size() * sizeof(T)) == 0);
}

bool sameBatch(const Batch& a, const Batch& b) {
    return a.step == b.step && a.indexCount == b.indexCount && a.version == b.version &&
           a.secondVersion == b.secondVersion && a.layer == b.layer && a.look == b.look;
}

}  // namespace

std::uint64_t packedColour(double r, double g, double b, double a, double coverage) {
    const auto channel = [](double value) {
        return static_cast<std::uint64_t>(std::clamp(value, 0.0, 1.0) * 65535 + 0.5);
    };
    // Red 1 at alpha 0.5 gives 32768 in the lowest 16 bits and again, as alpha, in the top 16.
    a *= coverage;
    return channel(r * a) | channel(g * a) << 16 | channel(b * a) << 32 | channel(a) << 48;
}

bool Look::operator==(const Look& other) const {
    if (texture != other.texture || second != other.second || blendMode != other.blendMode ||
        isPart != other.isPart || effect != other.effect)
        return false;
    // Without an effect these don't count, so such looks still share a batch.
    return !effect || (values == other.values && placing == other.placing && area == other.area &&
                       secondArea == other.secondArea);
}

void DrawList::clear() {
    vertices.clear();
    indices.clear();
    batches.clear();
    readsTime = false;
}

// The reference lasts until the next batch is added, which may move the vector.
Batch& DrawList::batchFor(const Look& look) {
    if (!batches.empty()) {
        Batch& last = batches.back();
        if (last.step == Batch::Step::paint && last.look == look) return last;
    }
    Batch& batch = batches.emplace_back();
    batch.look = look;
    batch.version = look.texture ? look.texture->version() : 0;
    batch.secondVersion = look.second ? look.second->version() : 0;
    batch.firstIndex = static_cast<std::uint32_t>(indices.size());
    if (look.effect && look.effect->readsTime) readsTime = true;
    return batch;
}

// A list that reads the clock equals nothing, itself included.
bool DrawList::operator==(const DrawList& other) const {
    return !readsTime && !other.readsTime && sameBytes(vertices, other.vertices) &&
           sameBytes(indices, other.indices) &&
           std::equal(batches.begin(), batches.end(), other.batches.begin(), other.batches.end(), sameBatch);
}

}  // namespace ruxi
