#include "engine/display/canvas_plan.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/display/canvas_texture.h"
#include "engine/draw/renderer.h"

// Nothing is painted until it is needed: what to paint waits as steps. Where only a few dabs went, only the
// part of the picture that they covered is painted again.
//
// A checkpoint is no copy of the picture: it gets the tiles that change after it, each just before
// that happens. So whatever paints into the picture must have told where, to the pixel.

namespace ruxi {

namespace {

// Enough for hours: each covers four times as much as the next one. A canvas larger than the usual one has
// fewer, which take no more memory together when all of it was painted over.
constexpr int mostOfAnyCanvas = 5, leastCheckpoints = 2;
constexpr double checkpointPixels = 5 * 1536.0 * 2048;
// The least between two checkpoints.
constexpr std::uint64_t checkpointCost = 8000;
// Up to this much is painted again for a part only; the whole picture leaves new
// checkpoints on the way, so that the next undo is quick again.
constexpr std::uint64_t mostRepairCost = 2 * checkpointCost;
// A list is painted when it holds so many vertices: the GPU begins with them
// while the next ones are worked out.
constexpr std::size_t mostVertices = 16'000;
// Until the GPU has painted them, vertices take several times their memory: so many may be under way.
constexpr std::size_t mostUnfinished = 250'000;
// So many waiting vertices are painted even when the picture is not asked for.
constexpr std::size_t mostWaiting = 2'000'000;
// Before something is painted over, it is kept for undo in tiles of so many pixels.
constexpr int tileSide = 256;
// Fresh memory costs more than painting, so some tiles wait for their next use.
constexpr std::size_t mostSpareTiles = 48;

bool showsCanvas(const Batch& batch) {
    return batch.look.texture.as<CanvasTexture>() || batch.look.second.as<CanvasTexture>();
}

// Whether a list leaves nothing of a picture of this size.
bool wipes(const DrawList& list, double width, double height) {
    if (list.batches.size() != 1 || list.vertices.size() != 4 || list.indices.size() != 6) return false;
    const Look& look = list.batches[0].look;
    if (look.blendMode != BlendMode::erase || look.texture || look.effect) return false;
    const Vertex &first = list.vertices[0], &last = list.vertices[2];
    const bool isUpright = list.vertices[1].y == first.y && list.vertices[3].x == first.x;
    return isUpright && first.colour >> 48 == 65535 && std::min(first.x, last.x) <= 0 &&
           std::min(first.y, last.y) <= 0 && std::max(first.x, last.x) >= width &&
           std::max(first.y, last.y) >= height;
}

}  // namespace

CanvasPlan::CanvasPlan(const Texture& canvas, const Transform& frame, int width, int height)
    : width(width),
      height(height),
      canvas_(canvas),
      frame_(frame),
      tileColumns_((width + tileSide - 1) / tileSide),
      mostCheckpoints_(std::clamp(static_cast<int>(checkpointPixels / width / height), leastCheckpoints,
                                  mostOfAnyCanvas)) {}

CanvasPlan::~CanvasPlan() {
    stopReading();
}

// As much of a box as lies in the picture.
Bounds CanvasPlan::wholePixels(const Bounds& box) const {
    const auto held = [](double place, int most) { return std::clamp<double>(place, 0, most); };
    return {held(std::floor(box.xMin), width), held(std::floor(box.yMin), height),
            held(std::ceil(box.xMax), width), held(std::ceil(box.yMax), height)};
}

// --- What is still to be painted

void CanvasPlan::add(CanvasPaint paint, const std::optional<Bounds>& part, bool isLast) {
    Step step{.part = part};
    if (auto* listed = std::get_if<Stretch>(&state_)) {
        *listed = {listed->count + 1, listed->cost + paint.cost};
        if (isLast) step.entries = *listed;
    }
    if (paint.stamps) {
        isBlank_ = false;
        if (!isLast && !paint.area->meets(*part)) return;
        // Without a list only a picture lets go of them, and nobody may ask for that of a hidden canvas.
        if (!hasUndo()) waitingVertices_ += 4 * paint.stamps->stamps.size();
    } else {
        const DrawList& list = *paint.triangles;
        if (!list.isEmpty()) isBlank_ = wipes(list, width, height);
        if (std::ranges::any_of(list.batches, showsCanvas)) reader_ = this;
        waitingVertices_ += list.vertices.size();
    }
    step.paint = std::move(paint);
    steps_.push_back(std::move(step));
    if (waitingVertices_ > mostWaiting) carryOut();
}

void CanvasPlan::restart(const std::optional<Bounds>& part) {
    stopReading();
    steps_.clear();
    waitingVertices_ = 0;
    restart_ = Restart{part};
    isBlank_ = checkpoints_.empty();
    if (hasUndo()) state_ = checkpoint();
}

void CanvasPlan::forgetFrom(int first) {
    if (restart_ && checkpoint().count > first) carryOut();  // it begins at a picture that is about to go
    dropCheckpointsAfter(first);
    for (Step& step : steps_)
        if (step.entries.count > first) step.entries = {};
}

void CanvasPlan::differ(const std::optional<Bounds>& area) {
    if (!hasUndo()) return;
    const auto* before = std::get_if<Differing>(&state_);
    if (!before)
        state_ = Differing{area};
    else if (before->area)
        state_ = Differing{area ? before->area->united(*area) : area};
}

std::optional<Bounds> CanvasPlan::repairable(std::uint64_t cost) const {
    const auto* differing = std::get_if<Differing>(&state_);
    if (!isDone() || !differing || !differing->area || cost > mostRepairCost) return {};
    return wholePixels(*differing->area);
}

void CanvasPlan::endUndo() {
    forgetFrom(0);
    spareTiles_.clear();
    state_ = Unlisted{};
}

void CanvasPlan::finishReader() const {
    if (reader_ && reader_ != this) reader_->carryOut();
}

void CanvasPlan::stopReading() {
    if (reader_ == this) reader_ = nullptr;
}

// --- The picture

GlTexture& CanvasPlan::picture() {
    carryOut();
    return picture_;
}

bool CanvasPlan::allocate() {
    if (picture_ || isBlank_) return false;
    picture_ = newPicture();
    return true;
}

GlTexture CanvasPlan::newPicture() const {
    return isShownSmall_ ? GlTexture::withRoom(width, height) : GlTexture(width, height);
}

void CanvasPlan::carryOut() {
    if (isDone()) return;
    stopReading();
    if (!picture_) picture_ = newPicture();
    if (restart_) restore(std::exchange(restart_, {})->part);
    waitingVertices_ = 0;

    const std::vector<Step> plan = std::exchange(steps_, {});
    const std::uint64_t end = plan.empty() ? 0 : plan.back().entries.cost;
    const auto isDue = [&](std::size_t i) { return isCheckpointDue(plan[i].entries, end); };
    DrawList dabs;
    std::size_t unfinished = 0;  // vertices
    for (std::size_t first = 0, last = 0; first < plan.size(); first = ++last) {
        while (last + 1 < plan.size() && !isDue(last)) ++last;
        keepTiles(std::span(plan).subspan(first, last + 1 - first));
        for (std::size_t i = first; i <= last; ++i) {
            const auto& [stamps, triangles, area, cost] = plan[i].paint;
            if (stamps) paintStamps(dabs, *stamps, frame_);
            if (triangles || i == last || plan[i + 1].part != plan[i].part ||
                dabs.vertices.size() > mostVertices) {
                paint(dabs, plan[i].part);
                glFlush();
                unfinished += dabs.vertices.size();
                dabs.clear();
            }
            if (triangles) paint(*triangles, plan[i].part);
            if (unfinished > mostUnfinished) {
                finishRendering();
                unfinished = 0;
            }
        }
        if (isDue(last)) saveCheckpoint(plan[last].entries);
    }
}

void CanvasPlan::paint(const DrawList& list, const std::optional<Bounds>& part) {
    if (list.isEmpty()) return;
    const auto showsThis = [this](const Batch& batch) {
        return batch.look.texture == &canvas_ || batch.look.second == &canvas_;
    };
    if (std::ranges::any_of(list.batches, showsThis)) {  // no picture can be read while it is painted
        GlTexture next = newPicture();
        next.copyFrom(picture_);
        render(list, {next.framebuffer(), width, height, {}, part});
        picture_ = std::move(next);
        return;
    }
    render(list, {picture_.framebuffer(), width, height, {}, part});
}

// --- Checkpoints

// Back to the newest one: its tiles are all that has changed since.
void CanvasPlan::restore(const std::optional<Bounds>& part) {
    if (checkpoints_.empty())
        return render({}, {picture_.framebuffer(), width, height, Colour{0, 0, 0, 0}, part});
    for (auto& [number, tile] : checkpoints_.back().tiles) {
        const Vec2 place{static_cast<double>(number % tileColumns_ * tileSide),
                         static_cast<double>(number / tileColumns_ * tileSide)};
        Bounds area = wholePixels({place.x, place.y, place.x + tileSide, place.y + tileSide});
        if (part) area = area.common(*part);
        if (area.width() > 0 && area.height() > 0) tile.copyInto(picture_, place, area);
    }
}

// Keeps what these steps are about to paint over.
void CanvasPlan::keepTiles(std::span<const Step> steps) {
    if (checkpoints_.empty()) return;
    auto& tiles = checkpoints_.back().tiles;
    for (const Step& step : steps) {
        if (!step.paint.area) continue;
        constexpr double rim = 1;  // for soft edges
        Bounds area = *step.paint.area;
        area = {area.xMin - rim, area.yMin - rim, area.xMax + rim, area.yMax + rim};
        if (step.part) area = area.common(*step.part);
        area = wholePixels(area);
        for (int row = static_cast<int>(area.yMin) / tileSide; row * tileSide < area.yMax; ++row)
            for (int column = static_cast<int>(area.xMin) / tileSide; column * tileSide < area.xMax;
                 ++column) {
                GlTexture& tile = tiles[row * tileColumns_ + column];
                if (tile) continue;
                if (spareTiles_.empty()) spareTiles_.emplace_back(tileSide, tileSide);
                tile = std::move(spareTiles_.back());
                spareTiles_.pop_back();
                tile.copyFrom(picture_, column * tileSide, row * tileSide);
            }
    }
}

// They lie the closer the nearer they are to the end, where undo works. They are few, since each one makes
// the painting wait until all before it is done.
bool CanvasPlan::isCheckpointDue(const Stretch& entries, std::uint64_t end) const {
    return end > 0 && entries.cost >= checkpoint().cost + std::max(checkpointCost, 3 * (end - entries.cost));
}

void CanvasPlan::saveCheckpoint(const Stretch& entries) {
    // The gap that dropping a checkpoint would leave, relative to its distance from the end.
    // The one with the least is dropped first.
    const auto stretchWithout = [&](std::size_t index) {
        const std::uint64_t before = index ? checkpoints_[index - 1].entries.cost : 0;
        const std::uint64_t after =
            index + 1 < checkpoints_.size() ? checkpoints_[index + 1].entries.cost : entries.cost;
        return static_cast<double>(after - before) /
               static_cast<double>(std::max(checkpointCost, entries.cost - after));
    };
    while (!checkpoints_.empty()) {
        std::size_t least = 0;
        for (std::size_t i = 1; i < checkpoints_.size(); ++i)
            if (stretchWithout(i) < stretchWithout(least)) least = i;
        if (std::ssize(checkpoints_) < mostCheckpoints_ && stretchWithout(least) > 1) break;
        dropCheckpoint(least);
    }
    checkpoints_.push_back({entries});
}

// The one before gets its tiles: they were the same there, unless it has them already.
void CanvasPlan::dropCheckpoint(std::size_t index) {
    if (index > 0) checkpoints_[index - 1].tiles.merge(checkpoints_[index].tiles);
    for (auto& [number, tile] : checkpoints_[index].tiles)
        if (spareTiles_.size() < mostSpareTiles) spareTiles_.push_back(std::move(tile));
    checkpoints_.erase(checkpoints_.begin() + static_cast<std::ptrdiff_t>(index));
}

void CanvasPlan::dropCheckpointsAfter(int count) {
    while (checkpoint().count > count) dropCheckpoint(checkpoints_.size() - 1);
}

}  // namespace ruxi
