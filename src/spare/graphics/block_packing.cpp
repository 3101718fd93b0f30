/*
 * Places rectangles one by one in a growing whole and keeps a list of the free gaps in it. A gap
 * that fits is taken off the list and its rest is cut into at most two new gaps; if none fits, the
 * whole grows and the space left beside the new rectangle becomes a gap. Gaps never overlap each
 * other or a placed rectangle, and nothing placed is moved later.
 */
#include "spare/graphics/block_packing.h"

#include <optional>

namespace ruxi::spare {

namespace {

// A free rectangle.
struct Block {
    double x, y, width, height;

    double area() const { return width * height; }
    bool fits(Vec2 size) const { return size.x <= width && size.y <= height; }
    bool sharesEdge(Vec2 size) const { return size.x == width || size.y == height; }
};

class Packer {
  public:
    Vec2 size;

    Vec2 place(Vec2 wanted) {
        const std::optional<std::size_t> index = findBlock(wanted);
        if (!index) return grow(wanted);
        const Block block = free_[*index];
        free_.erase(free_.begin() + *index);
        split(block, wanted);
        return {block.x, block.y};
    }

  private:
    // The smallest that has the wanted width or height, else the smallest that fits.
    std::optional<std::size_t> findBlock(Vec2 wanted) const {
        std::optional<std::size_t> best;
        const auto rank = [&](std::size_t i) {
            // False sorts before true, so a gap with a matching side beats a smaller one without.
            // On equal rank the earlier gap stays.
            return std::pair(!free_[i].sharesEdge(wanted), free_[i].area());
        };
        for (std::size_t i = 0; i < free_.size(); ++i)
            if (free_[i].fits(wanted) && (!best || rank(i) < rank(*best))) best = i;
        return best;
    }

    // The corner that is left over goes to the larger of the two strips.
    void split(const Block& block, Vec2 used) {
        const Vec2 rest{block.width - used.x, block.height - used.y};
        // Compares the strips without the corner. A 10 by 6 block with 4 by 4 used leaves 24 on
        // the right against 8 below, so the gaps are 6 by 6 on the right and 4 by 2 below.
        const bool isRightLarger = rest.x * used.y > rest.y * used.x;
        keep({block.x + used.x, block.y, rest.x, isRightLarger ? block.height : used.y});
        keep({block.x, block.y + used.y, isRightLarger ? used.x : block.width, rest.y});
    }

    Vec2 grow(Vec2 wanted) {
        // To the right, the lower of the two neighbours has the gap under it; downwards, the
        // narrower has it at its side. A whole of 10 by 4 that takes 3 by 6 would leave 20 on the
        // right or 42 below, so it grows to 13 by 6.
        const Block gapIfRight = size.y < wanted.y ? Block{0, size.y, size.x, wanted.y - size.y}
                                                   : Block{size.x, wanted.y, wanted.x, size.y - wanted.y};
        const Block gapIfBelow = size.x < wanted.x ? Block{size.x, 0, wanted.x - size.x, size.y}
                                                   : Block{wanted.x, size.y, size.x - wanted.x, wanted.y};
        // A tie goes downwards. For the first rectangle both gaps are empty, and it lands at 0, 0.
        const bool isRight = gapIfRight.area() < gapIfBelow.area();
        keep(isRight ? gapIfRight : gapIfBelow);
        const Vec2 place = isRight ? Vec2{size.x, 0} : Vec2{0, size.y};
        size = {std::max(size.x, place.x + wanted.x), std::max(size.y, place.y + wanted.y)};
        return place;
    }

    void keep(const Block& block) {
        // An exact fit leaves strips without area, which are dropped here.
        if (block.area() > 0) free_.push_back(block);
    }

    std::vector<Block> free_;
};

}  // namespace

Packing packBlocks(std::span<const Vec2> sizes) {
    Packer packer;
    std::vector<Vec2> places;
    for (const Vec2 size : sizes) places.push_back(packer.place(size));
    return {std::move(places), packer.size};
}

}  // namespace ruxi::spare
