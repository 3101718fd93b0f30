/*
 * Finds the box that has to be drawn again when one draw list follows another. Both lists are cut
 * into pieces in drawing order, and the pieces they share at the beginning and the end are
 * skipped. What remains is compared in pairs if the counts agree, else all of it counts as
 * changed. Comparison collects the areas in one box, and where only the contents of a texture
 * changed it adds just the part of the triangle that shows them.
 */
#include "engine/draw/changed_area.h"

#include <cstring>

#include "engine/draw/effect_table.h"

namespace ruxi {

namespace {

// A triangle as the last thing that changes a picture; without corners a layer opens.
struct Piece {
    const Batch* batch;
    // Points at three successive entries of the list's indices, so the list must outlive its
    // pieces and stay unchanged.
    const std::uint32_t* corners;
};

// Batches leave no trace of their own: one that neither opens a layer nor has indices yields no
// piece.
std::vector<Piece> piecesOf(const DrawList& list) {
    std::vector<Piece> pieces;
    pieces.reserve(list.indices.size() / 3 + list.batches.size());
    for (const Batch& batch : list.batches) {
        if (batch.step == Batch::Step::openLayer) pieces.push_back({&batch, nullptr});
        for (std::uint32_t i = 0; i < batch.indexCount; i += 3)
            pieces.push_back({&batch, &list.indices[batch.firstIndex + i]});
    }
    return pieces;
}

enum class Likeness { same, otherContents, different };

Likeness likenessOf(const Batch& a, const Batch& b) {
    // An effect that reads the time can give another picture from equal input, so it never counts
    // as the same.
    const Look& look = a.look;
    if (a.step != b.step || !(a.layer == b.layer) || !(look == b.look) ||
        (look.effect && look.effect->readsTime))
        return Likeness::different;
    // The least size settles for all triangles how the picture is smoothed.
    if (look.texture && (a.shownWidth != b.shownWidth || a.shownHeight != b.shownHeight))
        return Likeness::different;
    if (a.version == b.version && a.secondVersion == b.secondVersion) return Likeness::same;
    // addContents() follows only the u and v of the first texture. With an effect or a second
    // texture it could not tell where a change shows, so the whole triangle counts.
    return look.effect || look.second ? Likeness::different : Likeness::otherContents;
}

class Comparison {
  public:
    Comparison(const DrawList& before, const DrawList& now) : before_(before), now_(now) {}

    Likeness likeness(const Piece& a, const Piece& b) {
        // Neighbouring triangles mostly share their batches, so the result for the last pair of
        // batches is kept.
        if (a.batch != lastBefore_ || b.batch != lastNow_) {
            lastBefore_ = a.batch;
            lastNow_ = b.batch;
            ofBatches_ = likenessOf(*a.batch, *b.batch);
        }
        if (ofBatches_ == Likeness::different || !a.corners) return ofBatches_;
        // Compares the vertices and not the indices, which shift as soon as something is inserted
        // earlier in the list.
        for (int i = 0; i < 3; ++i)
            if (std::memcmp(&before_.vertices[a.corners[i]], &now_.vertices[b.corners[i]], sizeof(Vertex)) !=
                0)
                return Likeness::different;
        return ofBatches_;
    }

    void addDifference(const Piece& a, const Piece& b) {
        const Likeness found = likeness(a, b);
        if (found == Likeness::same) return;
        if (found == Likeness::otherContents) return addContents(a, b);
        // The old place must be drawn again to uncover what lay behind it, the new one to show the
        // piece.
        add(areaOf(before_, a));
        add(areaOf(now_, b));
    }
    void addBefore(const Piece& piece) { add(areaOf(before_, piece)); }
    void addNow(const Piece& piece) { add(areaOf(now_, piece)); }

    const std::optional<Bounds>& area() const { return area_; }

  private:
    // There is a single box, so two small changes in opposite corners cover everything between
    // them.
    void add(const Bounds& area) { area_ = area_ ? area_->united(area) : area; }

    static Bounds areaOf(const DrawList& list, const Piece& piece) {
        if (!piece.corners) return piece.batch->layer;
        const Vertex& first = list.vertices[piece.corners[0]];
        Bounds area{first.x, first.y, first.x, first.y};
        for (int i = 1; i < 3; ++i) {
            const Vertex& corner = list.vertices[piece.corners[i]];
            area = area.united(Vec2{corner.x, corner.y});
        }
        return area;
    }

    // Where a triangle shows the part of its texture that changed.
    void addContents(const Piece& a, const Piece& b) {
        const Vertex &start = now_.vertices[b.corners[0]], &one = now_.vertices[b.corners[1]],
                     &two = now_.vertices[b.corners[2]];
        // Both transforms start from the same shares of the triangle's two sides: this one leads
        // to the texture, the next to the screen. Going back through this one and on through the
        // other takes a texture point to its place on the screen. The corners of `now` serve for
        // both lists, as they were found equal.
        const Transform shares{one.u - start.u, one.v - start.v, two.u - start.u,
                               two.v - start.v, start.u,         start.v};
        const Transform pixels{one.x - start.x, one.y - start.y, two.x - start.x,
                               two.y - start.y, start.x,         start.y};
        const Batch& batch = *b.batch;
        const Ref<Texture>& texture = batch.look.texture;
        // A repeated texture can show the changed part in several places, so the whole triangle is
        // taken.
        if (texture->repeats()) return add(areaOf(now_, b));
        // Smoothing reads beyond the edge: a texel where it is shown large, some pixels where it is small.
        const double x = 1.0 / texture->pixelWidth() + 4 / std::sqrt(std::max(batch.shownWidth, 1.0f));
        // For a pixelHeight of 64 and a shownHeight of 1600 this is 1/64 + 4/40, about 0.116 of
        // the texture. The lower limit of 1 avoids a division by 0.
        const double y = 1.0 / texture->pixelHeight() + 4 / std::sqrt(std::max(batch.shownHeight, 1.0f));
        const Bounds changed = texture->changedSince(a.batch->version);
        const Bounds read =
            Bounds{start.u, start.v, start.u, start.v}.united(Vec2{one.u, one.v}).united(Vec2{two.u, two.v});
        const Bounds seen{std::max(read.xMin, changed.xMin - x), std::max(read.yMin, changed.yMin - y),
                          std::min(read.xMax, changed.xMax + x), std::min(read.yMax, changed.yMax + y)};
        // The triangle reads nothing near the change. A width or height of exactly 0 goes on,
        // since a triangle may read a single line or point of the texture.
        if (seen.width() < 0 || seen.height() < 0) return;
        // Corners that share one texture point, or lie on one line of it, leave nothing to invert.
        if (std::abs(shares.determinant()) < 1e-9) return add(areaOf(now_, b));
        const Bounds whole = areaOf(now_, b), shown = (pixels * shares.inverse()).apply(seen);
        // If u from 0 to 1 spans x from 100 to 300, a seen part from 0.25 to 0.5 becomes 150 to
        // 200. The box can reach beyond the triangle, hence the cut.
        add(whole.common(shown));
    }

    const DrawList &before_, &now_;
    const Batch *lastBefore_ = nullptr, *lastNow_ = nullptr;
    Likeness ofBatches_ = Likeness::same;
    std::optional<Bounds> area_;
};

}  // namespace

std::optional<Bounds> changedArea(const DrawList& before, const DrawList& now) {
    if (before == now) return {};
    const std::vector<Piece> old = piecesOf(before), fresh = piecesOf(now);
    Comparison comparison(before, now);
    // A piece with other contents is not the same, so it ends the shared run and reaches
    // addDifference().
    const auto isSame = [&](std::size_t i, std::size_t j) {
        return comparison.likeness(old[i], fresh[j]) == Likeness::same;
    };
    // What came or went lies between a beginning and an end that both share.
    std::size_t first = 0, oldEnd = old.size(), freshEnd = fresh.size();
    while (first < oldEnd && first < freshEnd && isSame(first, first)) ++first;
    while (oldEnd > first && freshEnd > first && isSame(oldEnd - 1, freshEnd - 1)) --oldEnd, --freshEnd;
    // From A B C to A X B C, first is 1, oldEnd 1 and freshEnd 2, so only X is added. From A B C
    // to A X C one piece is left on each side, and B is compared with X.
    if (oldEnd == freshEnd) {
        for (std::size_t i = first; i < oldEnd; ++i) comparison.addDifference(old[i], fresh[i]);
    } else {
        for (std::size_t i = first; i < oldEnd; ++i) comparison.addBefore(old[i]);
        for (std::size_t i = first; i < freshEnd; ++i) comparison.addNow(fresh[i]);
    }
    // Can still be empty, for instance when equal triangles are only split into batches
    // differently.
    return comparison.area();
}

}  // namespace ruxi
