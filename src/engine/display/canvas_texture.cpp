#include "engine/display/canvas_texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <deque>
#include <map>
#include <optional>
#include <span>
#include <utility>

#include "engine/display/group.h"
#include "engine/draw/gl_texture.h"
#include "engine/draw/graphics.h"
#include "engine/draw/painter.h"
#include "engine/draw/renderer.h"
#include "engine/draw/stamps.h"
#include "engine/time/clock.h"

// Nothing is painted until it is needed. What to paint waits as a plan: where
// to start (the present picture, an empty one or a checkpoint) and steps. Objects
// are listed at once, since they may change before the plan is carried out.
//
// Where only a few dabs went, only the part of the picture that they covered is
// painted again.
//
// A checkpoint is no copy of the picture: it gets the tiles that change after it, each just before
// that happens. So whatever paints into the picture must have told where, to the pixel.

namespace ruxi {

namespace {

// Enough for hours: each covers four times as much as the next one. A canvas larger than the usual one has
// fewer, which take no more memory together when all of it was painted over.
constexpr int mostCheckpoints = 5, leastCheckpoints = 2;
constexpr double checkpointPixels = 5 * 1536.0 * 2048;
// What painting costs, in stamps: an entry by itself, and the least between two
// checkpoints.
constexpr std::uint64_t entryCost = 16;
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

using Stamps = std::shared_ptr<const StampBatch>;

bool isObject(const CanvasTexture::Entry& entry) {
    return std::holds_alternative<Ref<DisplayObject>>(entry);
}

// A hash, to find objects that changed since they were painted.
std::uint64_t fingerprint(const DrawList& list) {
    std::uint64_t sum = 0x9e3779b97f4a7c15;
    const auto add = [&sum](std::uint64_t word) {
        sum = (sum ^ word) * 0xff51afd7ed558ccd;
        sum ^= sum >> 32;
    };
    for (const Vertex& vertex : list.vertices) {
        std::uint64_t words[4];
        std::memcpy(words, &vertex, sizeof(words));
        for (const std::uint64_t word : words) add(word);
    }
    for (const Batch& batch : list.batches) {
        add(reinterpret_cast<std::uintptr_t>(batch.look.texture.get()) + batch.version);
        add(reinterpret_cast<std::uintptr_t>(batch.look.second.get()) + batch.secondVersion);
        add(reinterpret_cast<std::uintptr_t>(batch.look.effect) + static_cast<int>(batch.look.blendMode));
        for (const double value : batch.look.values) add(std::bit_cast<std::uint64_t>(value));
    }
    if (list.readsTime) add(std::bit_cast<std::uint64_t>(engineTime()));
    return sum;
}

Bounds boundsOf(const StampBatch& batch) {
    float xMin = 1e9f, yMin = 1e9f, xMax = -1e9f, yMax = -1e9f;
    for (const Stamp& stamp : batch.stamps) {
        const float reach = static_cast<float>(stamp.halfSize) * (1.415f / 16);  // of a turned corner
        xMin = std::min(xMin, stamp.x - reach);
        yMin = std::min(yMin, stamp.y - reach);
        xMax = std::max(xMax, stamp.x + reach);
        yMax = std::max(yMax, stamp.y + reach);
    }
    return {xMin, yMin, xMax, yMax};
}

std::optional<Bounds> boundsOf(const DrawList& list) {
    std::optional<Bounds> bounds;
    for (const Vertex& vertex : list.vertices) {
        const Vec2 place{vertex.x, vertex.y};
        bounds = bounds ? bounds->united(place) : Bounds{place.x, place.y, place.x, place.y};
    }
    return bounds;
}

// As much of a box as lies in a picture of this size.
Bounds wholePixels(const Bounds& box, int width, int height) {
    const auto held = [](double place, int most) { return std::clamp<double>(place, 0, most); };
    return {held(std::floor(box.xMin), width), held(std::floor(box.yMin), height),
            held(std::ceil(box.xMax), width), held(std::ceil(box.yMax), height)};
}

Bounds common(const Bounds& a, const Bounds& b) {
    return {std::max(a.xMin, b.xMin), std::max(a.yMin, b.yMin), std::min(a.xMax, b.xMax),
            std::min(a.yMax, b.yMax)};
}

// What all canvases show on which nothing was painted yet.
GlTexture& blankPicture() {
    static auto* blank = new GlTexture;
    static int opening = 0;
    needGraphics();
    if (std::exchange(opening, graphicsOpening()) != graphicsOpening()) *blank = GlTexture(1, 1, "\0\0\0\0");
    return *blank;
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

struct CanvasTexture::Kept {
    struct Listed {
        Entry entry;
        std::uint32_t ownCost = 0;
        std::uint64_t cost = 0;   // of painting the list up to and with this entry
        std::uint64_t print = 0;  // of an object as it was painted
    };
    // A picture that can be gone back to.
    struct Checkpoint {
        int count = 0;  // of entries in it
        std::uint64_t cost = 0;
        // The tiles that changed until the next checkpoint, or until now, as they were here.
        std::map<int, GlTexture> tiles = {};
    };
    struct Step {
        Stamps stamps;
        std::shared_ptr<const DrawList> list;
        int after = -1;                   // then the picture is that of so many entries; -1: of no such list
        std::optional<Bounds> part = {};  // paint only here
        std::optional<Bounds> area = {};  // it paints nowhere else, in pixels
    };

    CanvasTexture& canvas;
    Transform frame;  // from units to pixels
    int pixelWidth, pixelHeight;
    int tileColumns = (pixelWidth + tileSide - 1) / tileSide;

    std::vector<Entry> queued;
    std::deque<Listed> entries;    // a long list would take ms to move as it grows
    bool hasUndo = true;           // else the list is always empty
    int objects = 0;               // among the entries
    Ref<Group> holder{new Group};  // a group for the objects in the list, off the stage

    GlTexture picture;
    bool isShownSmall = false;                             // so it needs mipmaps …
    std::vector<std::uint64_t> copyVersions;               // … each of which shows such a version
    std::vector<std::shared_ptr<Checkpoint>> checkpoints;  // oldest first
    std::vector<GlTexture> spareTiles;
    int most = std::clamp(static_cast<int>(checkpointPixels / pixelWidth / pixelHeight), leastCheckpoints,
                          mostCheckpoints);

    bool startsEmpty = true;
    std::shared_ptr<Checkpoint> start;
    std::optional<Bounds> startPart;  // only this part starts anew
    std::vector<Step> steps;
    std::size_t waitingVertices = 0;
    bool isClean = true;         // once the steps are done the picture is that of the list …
    bool isBlank = true;         // … and there is nothing on it
    std::optional<Bounds> dirt;  // a picture that is not clean differs only here, in whole pixels

    // Canvases whose steps show other canvases: these must not change before.
    static std::vector<Kept*>& readers() {
        static auto* all = new std::vector<Kept*>;
        return *all;
    }

    std::shared_ptr<const DrawList> listOf(const Ref<DisplayObject>& object) const;
    // Returns where it paints, in pixels.
    std::optional<Bounds> addStep(Listed& listed, int after, const std::optional<Bounds>& part = {});
    void restart(std::shared_ptr<Checkpoint> from);
    void finishReaders();
    int firstChanged(int begin, int end) const;
    bool isRepairable(int first) const;

    GlTexture newPicture() const {
        return isShownSmall ? GlTexture::withRoom(pixelWidth, pixelHeight)
                            : GlTexture(pixelWidth, pixelHeight);
    }
    void carryOut();
    void begin();
    void paint(const DrawList& list, const std::optional<Bounds>& part);
    bool isCheckpointDue(int count, std::uint64_t end) const;
    void saveCheckpoint(int count);
    void dropCheckpoint(std::size_t index);
    void dropCheckpointsAfter(int count);
    void keepTiles(std::span<const Step> steps);
    GlTexture copyTile(int x, int y);
    void restore(Checkpoint& from);

    bool isUnpainted() const { return !picture && isBlank; }
    std::uint64_t costOf(int count) const { return count > 0 ? entries[count - 1].cost : 0; }
    void sumCosts(std::size_t first);
    void erase(int from, const std::function<bool(int)>& goes);
    void forgetAll();
    void letGoOf(const std::vector<Entry>& gone);
    bool holds(const DisplayObject* object) const;
};

CanvasTexture::CanvasTexture(double width, double height, double pixelsPerUnit)
    : width_(width), height_(height), pixelsPerUnit_(pixelsPerUnit) {
    const double pixelWidth = roundHalfUp(width * pixelsPerUnit),
                 pixelHeight = roundHalfUp(height * pixelsPerUnit);
    if (!(pixelWidth >= 1 && pixelHeight >= 1 && pixelWidth <= 8192 && pixelHeight <= 8192))
        throw ProgramError("a canvas cannot have " + std::to_string(pixelWidth) + " x " +
                           std::to_string(pixelHeight) + " pixels");
    const Transform frame{pixelsPerUnit, 0, 0, pixelsPerUnit, pixelWidth / 2, pixelHeight / 2};
    kept_.reset(new Kept{*this, frame, static_cast<int>(pixelWidth), static_cast<int>(pixelHeight)});
}

CanvasTexture::~CanvasTexture() {
    std::erase(Kept::readers(), kept_.get());
    kept_->holder->removeSelf();
}

// --- Drawing

void CanvasTexture::draw(const Ref<DisplayObject>& object) {
    kept_->holder->insert(object);
    kept_->queued.emplace_back(object);
}

void CanvasTexture::draw(StampBatch stamps) {
    if (stamps.stamps.empty()) return;
    stamps.stamps.shrink_to_fit();
    kept_->queued.emplace_back(std::make_shared<const StampBatch>(std::move(stamps)));
}

void CanvasTexture::invalidate() {
    if (kept_->queued.empty()) return;
    kept_->finishReaders();
    std::optional<Bounds> changed;
    for (Entry& entry : std::exchange(kept_->queued, {})) {
        kept_->objects += isObject(entry);
        Kept::Listed& listed = kept_->entries.emplace_back(Kept::Listed{std::move(entry)});
        const bool isListed = kept_->isClean && kept_->hasUndo;
        const std::optional<Bounds> area = kept_->addStep(listed, isListed ? count() : -1);
        if (area) changed = changed ? changed->united(*area) : area;
        kept_->sumCosts(kept_->entries.size() - 1);
    }
    if (!kept_->hasUndo) kept_->forgetAll();
    if (changed) touchPart(*changed);
}

void CanvasTexture::redraw() {
    if (!hasUndo()) return;
    kept_->finishReaders();
    auto& checkpoints = kept_->checkpoints;
    kept_->dropCheckpointsAfter(kept_->firstChanged(0, checkpoints.empty() ? 0 : checkpoints.back()->count));
    const std::shared_ptr<Kept::Checkpoint> start = checkpoints.empty() ? nullptr : checkpoints.back();
    const int first = start ? start->count : 0;
    const std::optional<Bounds> part = kept_->isRepairable(first) ? kept_->dirt : std::nullopt;
    if (part)
        touchPart(*part);
    else
        touchVersion();
    kept_->restart(start);
    kept_->startPart = part;
    for (int i = first; i < count(); ++i) {
        // Half-way only the part is that of the list so far.
        kept_->addStep(kept_->entries[i], part && i + 1 < count() ? -1 : i + 1, part);
    }
    kept_->sumCosts(first);
}

void CanvasTexture::touchPart(const Bounds& pixels) {
    const double width = kept_->pixelWidth, height = kept_->pixelHeight;
    touchVersion({pixels.xMin / width, pixels.yMin / height, pixels.xMax / width, pixels.yMax / height});
}

void CanvasTexture::repaint() {
    kept_->finishReaders();
    touchVersion();
    for (const Kept::Listed& listed : kept_->entries) {
        Kept::Listed again = listed;  // the list's own prints tell what the checkpoints show
        kept_->addStep(again, -1);
    }
    kept_->isClean = false;
    kept_->dirt.reset();
}

// What shows the old picture is painted before it changes.
void CanvasTexture::Kept::finishReaders() {
    for (Kept* reader : std::vector<Kept*>(readers()))
        if (reader != this) reader->carryOut();
}

std::shared_ptr<const DrawList> CanvasTexture::Kept::listOf(const Ref<DisplayObject>& object) const {
    auto list = std::make_shared<DrawList>();
    Painter painter(*list, frame);
    object->paint(painter);
    return list;
}

std::optional<Bounds> CanvasTexture::Kept::addStep(Listed& listed, int after,
                                                   const std::optional<Bounds>& part) {
    if (const Stamps* stamps = std::get_if<Stamps>(&listed.entry)) {
        listed.ownCost = static_cast<std::uint32_t>((*stamps)->stamps.size() + entryCost);
        isBlank = false;
        const Bounds area = frame.apply(boundsOf(**stamps));
        if (!part || after >= 0 || area.meets(*part)) steps.push_back({*stamps, nullptr, after, part, area});
        // Without a list only a picture lets go of them, and nobody may ask for that of a hidden canvas.
        if (!hasUndo) waitingVertices += 4 * (*stamps)->stamps.size();
        if (waitingVertices > mostWaiting) carryOut();
        return area;
    }
    const auto list = listOf(std::get<Ref<DisplayObject>>(listed.entry));
    listed.print = fingerprint(*list);
    listed.ownCost = static_cast<std::uint32_t>(list->vertices.size() / 4 + entryCost);
    if (!list->isEmpty()) isBlank = wipes(*list, pixelWidth, pixelHeight);
    const auto isCanvas = [](const Batch& batch) {
        return batch.look.texture.as<CanvasTexture>() || batch.look.second.as<CanvasTexture>();
    };
    if (std::ranges::any_of(list->batches, isCanvas) && std::ranges::find(readers(), this) == readers().end())
        readers().push_back(this);
    waitingVertices += list->vertices.size();
    const std::optional<Bounds> area = boundsOf(*list);
    steps.push_back({nullptr, list, after, part, area});
    if (waitingVertices > mostWaiting) carryOut();
    return area;
}

void CanvasTexture::Kept::restart(std::shared_ptr<Checkpoint> from) {
    start = std::move(from);
    startsEmpty = !start;
    startPart.reset();
    dirt.reset();
    steps.clear();
    waitingVertices = 0;
    std::erase(readers(), this);
    isClean = true;
    isBlank = startsEmpty;
}

// The first object of a stretch that no longer looks as it was painted.
int CanvasTexture::Kept::firstChanged(int begin, int end) const {
    if (objects == 0) return end;
    for (int i = begin; i < end; ++i) {
        const auto* object = std::get_if<Ref<DisplayObject>>(&entries[i].entry);
        if (object && fingerprint(*listOf(*object)) != entries[i].print) return i;
    }
    return end;
}

// Whether the present picture is that of the list but for one part, which is
// quickly painted from this entry on.
bool CanvasTexture::Kept::isRepairable(int first) const {
    const int end = static_cast<int>(entries.size());
    return picture && !isClean && dirt && !startsEmpty && !start && steps.empty() &&
           costOf(end) - costOf(first) <= mostRepairCost && firstChanged(first, end) == end;
}

// --- The list

void CanvasTexture::endUndo() {
    if (!hasUndo()) return;
    invalidate();
    if (kept_->start) kept_->carryOut();  // it begins at a checkpoint
    kept_->checkpoints.clear();
    kept_->spareTiles.clear();
    for (Kept::Step& step : kept_->steps) step.after = -1;
    kept_->hasUndo = false;
    kept_->forgetAll();
}

bool CanvasTexture::hasUndo() const {
    return kept_->hasUndo;
}

int CanvasTexture::count() const {
    return static_cast<int>(kept_->entries.size());
}

const CanvasTexture::Entry& CanvasTexture::entry(int index) const {
    if (index < 0 || index >= count()) throw ProgramError("a canvas has no entry " + std::to_string(index));
    return kept_->entries[index].entry;
}

void CanvasTexture::removeLast(int count) {
    invalidate();
    remove(std::max(0, this->count() - count), count);
}

void CanvasTexture::remove(int first, int count) {
    invalidate();
    kept_->erase(first, [=](int index) { return index - first < count; });
}

void CanvasTexture::removeIf(const std::function<bool(const Entry&)>& test, int first) {
    invalidate();
    kept_->erase(first, [&](int index) { return test(kept_->entries[index].entry); });
}

void CanvasTexture::removeAll() {
    invalidate();
    const bool wasBlank = kept_->isBlank;
    kept_->erase(0, [](int) { return true; });
    // A wiped canvas is that of an empty list: undo can begin here.
    if (wasBlank) kept_->restart(nullptr);
}

void CanvasTexture::Kept::sumCosts(std::size_t first) {
    for (std::size_t i = first; i < entries.size(); ++i)
        entries[i].cost = costOf(static_cast<int>(i)) + entries[i].ownCost;
}

void CanvasTexture::Kept::erase(int from, const std::function<bool(int)>& goes) {
    const int end = static_cast<int>(entries.size());
    int first = std::max(0, from);
    while (first < end && !goes(first)) ++first;
    if (first >= end) return;
    if (start && start->count > first) carryOut();  // this plan begins at a picture that is about to go
    // All are asked before the first one goes.
    std::vector<char> isGoing{1};
    for (int i = first + 1; i < end; ++i) isGoing.push_back(goes(i));

    std::vector<Entry> gone;
    std::optional<Bounds> covered = isClean ? std::nullopt : dirt;
    bool isKnown = isClean || dirt;  // where the picture is not that of the list
    int last = first;
    for (int i = first; i < end; ++i) {
        if (!isGoing[i - first]) {
            entries[last++] = std::move(entries[i]);
            continue;
        }
        gone.push_back(std::move(entries[i].entry));
        if (const Stamps* stamps = std::get_if<Stamps>(&gone.back())) {
            const Bounds area = wholePixels(frame.apply(boundsOf(**stamps)), pixelWidth, pixelHeight);
            covered = covered ? covered->united(area) : area;
        } else {
            isKnown = false;
        }
    }
    entries.resize(last);
    objects -= static_cast<int>(std::ranges::count_if(gone, isObject));
    sumCosts(first);
    dropCheckpointsAfter(first);
    for (Step& step : steps)
        if (step.after > first) step.after = -1;
    isClean = false;
    dirt = isKnown ? covered : std::nullopt;
    letGoOf(gone);
}

void CanvasTexture::Kept::forgetAll() {
    std::vector<Entry> gone;
    for (Listed& listed : std::exchange(entries, {})) gone.push_back(std::move(listed.entry));
    objects = 0;
    isClean = false;
    letGoOf(gone);
}

void CanvasTexture::Kept::letGoOf(const std::vector<Entry>& gone) {
    for (const Entry& entry : gone) {
        const auto* object = std::get_if<Ref<DisplayObject>>(&entry);
        if (object && (*object)->parent() == holder.get() && !holds(object->get())) (*object)->removeSelf();
    }
}

bool CanvasTexture::Kept::holds(const DisplayObject* object) const {
    const auto is = [object](const Entry& entry) {
        const auto* held = std::get_if<Ref<DisplayObject>>(&entry);
        return held && *held == object;
    };
    return std::ranges::any_of(entries, is, &Listed::entry) || std::ranges::any_of(queued, is);
}

// --- The picture

void CanvasTexture::Kept::begin() {
    if (!picture) picture = newPicture();
    if (start)
        restore(*start);
    else if (startsEmpty)
        render({}, {picture.framebuffer(), pixelWidth, pixelHeight, Colour{0, 0, 0, 0}, startPart});
    start = nullptr;
    startsEmpty = false;
    startPart.reset();
}

void CanvasTexture::Kept::carryOut() {
    if (picture && !startsEmpty && !start && steps.empty()) return;
    std::erase(readers(), this);
    begin();
    waitingVertices = 0;

    const std::vector<Step> plan = std::exchange(steps, {});
    const std::uint64_t end = plan.empty() ? 0 : costOf(plan.back().after);
    const auto isDue = [&](std::size_t i) { return isCheckpointDue(plan[i].after, end); };
    DrawList dabs;
    std::size_t unfinished = 0;  // vertices
    for (std::size_t first = 0, last = 0; first < plan.size(); first = ++last) {
        while (last + 1 < plan.size() && !isDue(last)) ++last;
        keepTiles(std::span(plan).subspan(first, last + 1 - first));
        for (std::size_t i = first; i <= last; ++i) {
            const Step& step = plan[i];
            if (step.stamps) paintStamps(dabs, *step.stamps, frame);
            if (step.list || i == last || plan[i + 1].part != step.part ||
                dabs.vertices.size() > mostVertices) {
                paint(dabs, step.part);
                glFlush();
                unfinished += dabs.vertices.size();
                dabs.clear();
            }
            if (step.list) paint(*step.list, step.part);
            if (unfinished > mostUnfinished) {
                finishRendering();
                unfinished = 0;
            }
        }
        if (isDue(last)) saveCheckpoint(plan[last].after);
    }
}

// Keeps what these steps are about to paint over.
void CanvasTexture::Kept::keepTiles(std::span<const Step> steps) {
    if (checkpoints.empty()) return;
    auto& tiles = checkpoints.back()->tiles;
    for (const Step& step : steps) {
        if (!step.area) continue;
        constexpr double rim = 1;  // for soft edges
        Bounds area = {step.area->xMin - rim, step.area->yMin - rim, step.area->xMax + rim,
                       step.area->yMax + rim};
        if (step.part) area = common(area, *step.part);
        area = wholePixels(area, pixelWidth, pixelHeight);
        for (int row = static_cast<int>(area.yMin) / tileSide; row * tileSide < area.yMax; ++row)
            for (int column = static_cast<int>(area.xMin) / tileSide; column * tileSide < area.xMax;
                 ++column) {
                GlTexture& tile = tiles[row * tileColumns + column];
                if (!tile) tile = copyTile(column * tileSide, row * tileSide);
            }
    }
}

GlTexture CanvasTexture::Kept::copyTile(int x, int y) {
    GlTexture tile;
    if (spareTiles.empty()) {
        tile = GlTexture(tileSide, tileSide);
    } else {
        tile = std::move(spareTiles.back());
        spareTiles.pop_back();
    }
    tile.copyFrom(picture, x, y);
    return tile;
}

// From the newest checkpoint only: its tiles are all that has changed since.
void CanvasTexture::Kept::restore(Checkpoint& from) {
    for (auto& [number, tile] : from.tiles) {
        const Vec2 place{static_cast<double>(number % tileColumns * tileSide),
                         static_cast<double>(number / tileColumns * tileSide)};
        Bounds area =
            wholePixels({place.x, place.y, place.x + tileSide, place.y + tileSide}, pixelWidth, pixelHeight);
        if (startPart) area = common(area, *startPart);
        if (area.width() > 0 && area.height() > 0) tile.copyInto(picture, place, area);
    }
}

// The one before gets its tiles: they were the same there, unless it has them already.
void CanvasTexture::Kept::dropCheckpoint(std::size_t index) {
    if (index > 0) checkpoints[index - 1]->tiles.merge(checkpoints[index]->tiles);
    for (auto& [number, tile] : checkpoints[index]->tiles)
        if (spareTiles.size() < mostSpareTiles) spareTiles.push_back(std::move(tile));
    checkpoints.erase(checkpoints.begin() + static_cast<std::ptrdiff_t>(index));
}

void CanvasTexture::Kept::dropCheckpointsAfter(int count) {
    while (!checkpoints.empty() && checkpoints.back()->count > count) dropCheckpoint(checkpoints.size() - 1);
}

void CanvasTexture::Kept::paint(const DrawList& list, const std::optional<Bounds>& part) {
    if (list.isEmpty()) return;
    const auto showsThis = [this](const Batch& batch) {
        return batch.look.texture == &canvas || batch.look.second == &canvas;
    };
    if (std::ranges::any_of(list.batches, showsThis)) {  // no picture can be read while it is painted
        GlTexture next = newPicture();
        next.copyFrom(picture);
        render(list, {next.framebuffer(), pixelWidth, pixelHeight, {}, part});
        picture = std::move(next);
        return;
    }
    render(list, {picture.framebuffer(), pixelWidth, pixelHeight, {}, part});
}

// Checkpoints lie the closer the nearer they are to the end, where undo works. They are
// few, since each one makes the painting wait until all before it is done.
bool CanvasTexture::Kept::isCheckpointDue(int count, std::uint64_t end) const {
    if (count <= 0 || end == 0) return false;
    const std::uint64_t here = costOf(count), last = checkpoints.empty() ? 0 : checkpoints.back()->cost;
    return here >= last + std::max(checkpointCost, 3 * (end - here));
}

void CanvasTexture::Kept::saveCheckpoint(int count) {
    const std::uint64_t end = costOf(count);
    // The gap that dropping a checkpoint would leave, relative to its distance from the end.
    // The one with the least is dropped first.
    const auto stretchWithout = [&](std::size_t index) {
        const std::uint64_t before = index ? checkpoints[index - 1]->cost : 0;
        const std::uint64_t after = index + 1 < checkpoints.size() ? checkpoints[index + 1]->cost : end;
        return static_cast<double>(after - before) /
               static_cast<double>(std::max(checkpointCost, end - after));
    };
    while (!checkpoints.empty()) {
        std::size_t least = 0;
        for (std::size_t i = 1; i < checkpoints.size(); ++i)
            if (stretchWithout(i) < stretchWithout(least)) least = i;
        if (std::ssize(checkpoints) < most && stretchWithout(least) > 1) break;
        dropCheckpoint(least);
    }
    checkpoints.push_back(std::make_shared<Checkpoint>(Checkpoint{count, end, {}}));
}

bool CanvasTexture::isBlank() const {
    return kept_->isUnpainted();
}

GlTexture& CanvasTexture::picture() {
    kept_->carryOut();
    return kept_->picture;
}

bool CanvasTexture::allocateAhead() {
    if (kept_->picture || kept_->isBlank) return false;
    kept_->picture = kept_->newPicture();
    return true;
}

int CanvasTexture::pixelWidth() {
    return kept_->pixelWidth;
}
int CanvasTexture::pixelHeight() {
    return kept_->pixelHeight;
}
unsigned CanvasTexture::glName() {
    return kept_->isUnpainted() ? blankPicture().name() : picture().name();
}
int CanvasTexture::checkpointCount() const {
    return static_cast<int>(kept_->checkpoints.size());
}

void CanvasTexture::prepareSmall(int copies) {
    kept_->isShownSmall = true;
    if (kept_->isUnpainted()) return;
    GlTexture& whole = picture();
    std::vector<std::uint64_t>& versions = kept_->copyVersions;
    versions.resize(whole.mipmaps());  // none, when the picture was replaced
    for (int i = 0; i < std::min(copies, whole.mipmaps()); ++i)
        if (versions[i] != version())
            whole.renewMipmap(i + 1, changedSince(std::exchange(versions[i], version())));
    whole.makeMipmaps(copies);
    versions.resize(whole.mipmaps(), version());
}

}  // namespace ruxi
