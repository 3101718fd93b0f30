#include "engine/display/canvas_list.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <numeric>
#include <utility>

#include "engine/display/canvas_plan.h"
#include "engine/draw/painter.h"
#include "engine/time/clock.h"

// An object may change while it is listed, so a hash of what it painted is kept with it. Dabs never change.

namespace ruxi {

namespace {

using Stamps = std::shared_ptr<const StampBatch>;

// What an entry costs by itself.
constexpr std::uint32_t entryCost = 16;

bool isObject(const CanvasList::Entry& entry) {
    return std::holds_alternative<Ref<DisplayObject>>(entry);
}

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

}  // namespace

void CanvasList::queue(Entry entry) {
    if (isObject(entry)) {
        holder_->insert(std::get<Ref<DisplayObject>>(entry));
        ++objects_;
    }
    listed_.push_back({std::move(entry)});
}

CanvasPaint CanvasList::look(int index) const {
    if (const Stamps* stamps = std::get_if<Stamps>(&entry(index))) {
        const auto cost = static_cast<std::uint32_t>((*stamps)->stamps.size() + entryCost);
        return {.stamps = *stamps, .area = frame_.apply(boundsOf(**stamps)), .cost = cost};
    }
    const auto list = std::make_shared<DrawList>();
    Painter painter(*list, frame_);
    std::get<Ref<DisplayObject>>(entry(index))->paint(painter);
    const auto cost = static_cast<std::uint32_t>(list->vertices.size() / 4 + entryCost);
    return {.triangles = list, .area = boundsOf(*list), .cost = cost};
}

CanvasPaint CanvasList::paint(int index) {
    CanvasPaint paint = look(index);
    listed_[index].cost = paint.cost;
    if (paint.triangles) listed_[index].print = fingerprint(*paint.triangles);
    return paint;
}

std::uint64_t CanvasList::costFrom(int first) const {
    return std::accumulate(listed_.begin() + first, listed_.end(), std::uint64_t{0},
                           [](std::uint64_t sum, const Listed& listed) { return sum + listed.cost; });
}

int CanvasList::firstChanged(int begin, int end) const {
    if (objects_ == 0) return end;
    for (int i = begin; i < end; ++i)
        if (isObject(entry(i)) && fingerprint(*look(i).triangles) != listed_[i].print) return i;
    return end;
}

void CanvasList::erase(const std::vector<int>& going) {
    std::vector<Entry> gone;
    std::size_t kept = going.front();
    for (std::size_t i = kept; i < listed_.size(); ++i) {
        if (gone.size() < going.size() && going[gone.size()] == static_cast<int>(i))
            gone.push_back(std::move(listed_[i].entry));
        else
            listed_[kept++] = std::move(listed_[i]);
    }
    listed_.resize(kept);
    count_ -= static_cast<int>(gone.size());
    objects_ -= static_cast<int>(std::ranges::count_if(gone, isObject));
    for (const Entry& entry : gone) {
        const auto* object = std::get_if<Ref<DisplayObject>>(&entry);
        if (object && (*object)->parent() == holder_.get() &&
            std::ranges::find(listed_, entry, &Listed::entry) == listed_.end())
            (*object)->removeSelf();
    }
}

}  // namespace ruxi
