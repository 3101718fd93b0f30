/*
 * Writes strokes as a stream of byte records, and reads a whole stream back into two layers of
 * steps. The first byte tells the layout, which decides whether brushes and points carry a finger
 * id and whether finger ends are written. A packer without that byte drops every record. Reading
 * replays the records in order, undos included, so what comes out is the drawing as it stood at
 * the end.
 */
#include "strokes/records/draw_data_pack.h"

#include "strokes/records/draw_data_reader.h"
#include "strokes/records/stream_codes.h"

namespace ruxi {

// New streams begin with this layout, so it has to agree with the version in the stream codes.
static_assert(static_cast<std::uint8_t>(StreamLayout::multitouch) == streamVersion);

// --- The stream of a drawing under way

Ref<DrawDataPacker> packNull() {
    // The stream stays empty, and writing to an empty stream does nothing, so callers need no
    // special case.
    return new DrawDataPacker;
}

Ref<DrawDataPacker> packStream(StreamLayout layout) {
    const Ref<DrawDataPacker> packer(new DrawDataPacker);
    put8(packer->stream_, static_cast<std::uint8_t>(layout));
    return packer;
}

bool DrawDataPacker::hasFingerIds() const {
    return stream_.starts_with(static_cast<char>(StreamLayout::multitouch));
}

void DrawDataPacker::load(std::string_view stream) {
    // Leaves out the other stream's layout byte, since this one has its own.
    write(stream.substr(stream.empty() ? 0 : 1));
    if (!hasFingerIds()) return;
    using Kind = DrawRecord::Kind;
    // Replays the loaded records to find the fingers still down: a brush record puts its finger
    // down, a finger end lifts it. An id is one byte, hence 256 flags.
    std::bitset<256> fingersDown;
    DrawDataReader reader{std::string(stream)};
    for (DrawRecord record = reader.read(); record.kind != Kind::end && record.kind != Kind::error;
         record = reader.read())
        if (record.kind == Kind::brush || record.kind == Kind::fingerEnd)
            fingersDown[static_cast<std::uint8_t>(record.fingerId)] = record.kind == Kind::brush;
    for (int id = 0; id < 256; ++id)
        if (fingersDown[id]) packFingerEnd(id);
}

// Starts at 1, because 0 is the answer when no id is free.
int DrawDataPacker::takeFingerId() {
    for (std::size_t id = 1; id < takenIds_.size(); ++id) {
        if (takenIds_[id]) continue;
        takenIds_.set(id);
        return static_cast<int>(id);
    }
    return 0;
}

// Freeing 0 changes nothing, so a finger that got no id can be freed like the others. An id above
// 64 would throw.
void DrawDataPacker::freeFingerId(int id) {
    takenIds_.reset(static_cast<std::size_t>(id));
}

void DrawDataPacker::packBrush(const BrushLook& brush, int layer, int fingerId) {
    std::string record;
    put8(record, brushRecord);
    putBrush(record, brush, layer);
    if (hasFingerIds()) put8(record, static_cast<std::uint8_t>(fingerId));
    write(record);
}

void DrawDataPacker::packPointWithId(Vec2 place, int fingerId) {
    std::string record;
    putPoint(record, place);
    if (hasFingerIds()) put8(record, static_cast<std::uint8_t>(fingerId));
    write(record);
}

// The older layout has no such record, so there the call writes nothing.
void DrawDataPacker::packFingerEnd(int fingerId) {
    if (hasFingerIds()) write(std::string{static_cast<char>(fingerEndRecord), static_cast<char>(fingerId)});
}

void DrawDataPacker::packStepEnd() {
    write(std::string(1, static_cast<char>(stepEndRecord)));
}

void DrawDataPacker::packUndo(int layer, bool wasPending) {
    std::string record;
    put8(record, undoRecord);
    put8(record, static_cast<std::uint8_t>(layer));
    put8(record, wasPending ? 1 : 0);
    // The count of strokes taken back. The reader uses it only for an undo within a pending step.
    put16(record, 1);  // stroke
    write(record);
}

// --- A whole drawing at once

std::string pack(const DrawingLayers& layers) {
    const Ref<DrawDataPacker> packer = packStream(StreamLayout::singleTouch);
    for (std::size_t layer = 0; layer < layers.size(); ++layer) {
        for (const StrokeSteps& steps : layers[layer]) {
            for (const StrokeStep& step : steps) {
                // Layers are counted from 1 in the stream, from 0 in the array. The finger id is
                // not written in this layout.
                packer->packBrush(step.brush, static_cast<int>(layer) + 1, 0);
                for (const StrokePoint& point : step.points) packer->packPointWithId(point.place(), 0);
            }
            packer->packStepEnd();
        }
    }
    return packer->stream();
}

namespace {

// One layer while it is read.
struct LayerSteps {
    RecordList finished;
    StrokeSteps current;

    // An empty step is stored as well, so that a later undo takes back that one and not the step
    // before it. The list is cleared because a moved-from vector has no promised content.
    void endStep() {
        finished.push_back(std::move(current));
        current.clear();
    }
    // A pending undo removes the last strokes of the open step, at most as many as there are: 5
    // from a step of 2 leaves none. Otherwise the whole last finished step goes, whatever the
    // count.
    void undo(bool wasPending, std::size_t count) {
        if (wasPending)
            current.resize(current.size() - std::min(count, current.size()));
        else if (!finished.empty())
            finished.pop_back();
    }
    // Closes a step that the stream left open. Strokes without points go first, since only that
    // can show which steps are empty. The result is moved out, so this is for one call at the end.
    RecordList whole() {
        endStep();
        for (StrokeSteps& steps : finished)
            std::erase_if(steps, [](const StrokeStep& step) { return step.points.empty(); });
        std::erase_if(finished, [](const StrokeSteps& steps) { return steps.empty(); });
        return std::move(finished);
    }
};

// Reads the next record. False when it is damaged.
bool takeWhole(ByteReader& bytes, std::array<LayerSteps, 2>& layers, int& layer) {
    if (isPoint(static_cast<std::uint8_t>(bytes.left()[0]))) {
        // A point belongs to the latest stroke of the current layer; one that comes before any
        // brush in its step counts as damage.
        const std::optional<Vec2> place = takePoint(bytes);
        StrokeSteps& steps = layers[layer].current;
        if (!place || steps.empty()) return false;
        steps.back().points.push_back(StrokePoint::rounded(*place));
        return true;
    }
    switch (*bytes.take8()) {
        case brushRecord: {
            std::optional<PackedBrush> brush = takeBrush(bytes);
            if (!brush) return false;
            // This layer stays in force for the points and the step end that follow, until the
            // next brush.
            layer = brush->layer - 1;
            layers[layer].current.push_back({.brush = std::move(brush->look)});
            return true;
        }
        case stepEndRecord:
            layers[layer].endStep();
            return true;
        case undoRecord: {
            const auto of = bytes.take8(), kind = bytes.take8();
            const auto count = bytes.take16();
            // The fields are read in order, so if the count is there, the two bytes before it are
            // too.
            if (!count) return false;
            layers[heldLayer(*of) - 1].undo(*kind == 1, *count);
            return true;
        }
        case fingerEndRecord:
            return true;
        case fillerRecord:
            return bytes.take8().has_value();
        default:
            return false;
    }
}

}  // namespace

std::optional<DrawingLayers> unpack(std::string_view stream) {
    // The layout byte alone is no drawing, so packing empty layers gives a stream that is not read
    // back.
    if (stream.size() < 2) return std::nullopt;
    ByteReader bytes(stream.substr(1));
    std::array<LayerSteps, 2> layers;
    int layer = 0;
    // A last record of a single byte is left alone.
    while (bytes.left().size() > 1)
        if (!takeWhole(bytes, layers, layer)) return std::nullopt;
    return DrawingLayers{layers[0].whole(), layers[1].whole()};
}

}  // namespace ruxi
