#include "strokes/records/draw_data_reader.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "strokes/records/stream_codes.h"

namespace ruxi {

namespace {

using Kind = DrawRecord::Kind;

bool isLast(const DrawRecord& record) {
    return record.kind == Kind::end || record.kind == Kind::error;
}

bool takeFingerPoint(ByteReader& bytes, DrawRecord& record) {
    const std::optional<Vec2> place = takePoint(bytes);
    const std::optional<std::uint8_t> fingerId = bytes.take8();
    if (!place || !fingerId) return false;
    record.place = *place;
    record.fingerId = *fingerId;
    return true;
}

bool takeStroke(ByteReader& bytes, DrawRecord& record) {
    const std::optional<PackedBrush> brush = takeBrush(bytes);
    if (!brush || !bytes.take8() || !takeFingerPoint(bytes, record)) return false;
    record.layer = brush->layer;
    record.brush = brush->look;
    return true;
}

// Reads a record into a kind, or error when its bytes are not all there.
DrawRecord take(ByteReader& bytes) {
    DrawRecord record;
    const auto as = [&record](Kind kind, bool isWhole) {
        record.kind = isWhole ? kind : Kind::error;
        return record;
    };
    if (isPoint(static_cast<std::uint8_t>(bytes.left()[0])))
        return as(Kind::point, takeFingerPoint(bytes, record));
    switch (*bytes.take8()) {
        case brushRecord:
            return as(Kind::brush, takeStroke(bytes, record));
        case stepEndRecord:
            return as(Kind::stepEnd, true);
        case fingerEndRecord: {
            const auto fingerId = bytes.take8();
            record.fingerId = fingerId.value_or(0);
            return as(Kind::fingerEnd, fingerId.has_value());
        }
        case undoRecord: {
            const auto fields = bytes.take(4);
            if (fields) record.layer = heldLayer((*fields)[0]);
            return as(Kind::undo, fields.has_value());
        }
        default:
            return as(Kind::error, false);
    }
}

}  // namespace

DrawRecord DrawDataReader::read() {
    if (isDamaged_) return {.kind = Kind::error};
    if (position_ + 1 >= stream_.size()) return {};
    ByteReader bytes(std::string_view(stream_).substr(position_));
    const DrawRecord record = take(bytes);
    isDamaged_ = record.kind == Kind::error;
    if (isDamaged_) return record;
    position_ = stream_.size() - bytes.left().size();
    onRecord.emit(record);
    return record;
}

std::string wholeStrokes(std::string stream) {
    if (stream.empty() || stream[0] != streamVersion) return "";
    DrawDataReader reader(stream);
    std::size_t end = reader.position();
    for (Kind kind = reader.read().kind; kind != Kind::end && kind != Kind::error; kind = reader.read().kind)
        if (kind != Kind::brush && kind != Kind::point) end = reader.position();
    // A last single byte is not read, but it may be a record.
    if (end + 1 == stream.size() && static_cast<std::uint8_t>(stream[end]) == stepEndRecord) ++end;
    stream.resize(end);
    return stream;
}

namespace {

// Strokes are counted in the order in which they begin.
struct StrokeStates {
    std::vector<bool> isUndone, isUnderWay;
};

StrokeStates statesOf(const std::string& stream) {
    struct Open {
        std::size_t stroke;
        int layer;
    };
    std::array<std::optional<Open>, 256> open;      // by finger
    std::array<std::vector<std::size_t>, 2> ended;  // by layer
    StrokeStates states;
    DrawDataReader reader(stream);
    for (DrawRecord record = reader.read(); !isLast(record); record = reader.read()) {
        std::optional<Open>& finger = open[static_cast<std::uint8_t>(record.fingerId)];
        const bool begins = record.kind == Kind::brush;
        if (finger && (begins || record.kind == Kind::fingerEnd)) {
            ended[finger->layer - 1].push_back(finger->stroke);
            finger.reset();
        }
        if (begins) {
            finger = {states.isUndone.size(), record.layer};
            states.isUndone.push_back(false);
        }
        std::vector<std::size_t>& last = ended[record.layer - 1];
        if (record.kind != Kind::undo || last.empty()) continue;
        states.isUndone[last.back()] = true;
        last.pop_back();
    }
    states.isUnderWay.resize(states.isUndone.size());
    for (const std::optional<Open>& finger : open)
        if (finger) states.isUnderWay[finger->stroke] = true;
    return states;
}

std::string leaveOut(const std::string& stream, const std::vector<bool>& isOut, bool keepsUndos) {
    if (std::ranges::count(isOut, true) == 0) return stream;
    std::string kept = stream.substr(0, 1);
    std::array<bool, 256> isLeftOut{};  // by finger
    std::size_t stroke = 0;
    DrawDataReader reader(stream);
    for (std::size_t start = 1;; start = reader.position()) {
        const DrawRecord record = reader.read();
        if (isLast(record)) return kept + stream.substr(start);
        bool& leavesOut = isLeftOut[static_cast<std::uint8_t>(record.fingerId)];
        if (record.kind == Kind::brush) leavesOut = isOut[stroke++];
        const bool isKept = record.kind == Kind::undo      ? keepsUndos
                            : record.kind == Kind::stepEnd ? true
                                                           : !leavesOut;
        if (isKept) kept.append(stream, start, reader.position() - start);
    }
}

}  // namespace

std::string withoutUndone(const std::string& stream) {
    return leaveOut(stream, statesOf(stream).isUndone, false);
}

std::string endedStrokes(const std::string& stream) {
    return leaveOut(stream, statesOf(stream).isUnderWay, true);
}

}  // namespace ruxi
