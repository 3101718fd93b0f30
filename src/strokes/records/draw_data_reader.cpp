#include "strokes/records/draw_data_reader.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <vector>

#include "strokes/records/stream_codes.h"

namespace ruxi {

namespace {

using Kind = DrawRecord::Kind;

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

std::string withoutUndone(std::string stream) {
    struct Open {
        std::size_t stroke;
        int layer;
    };
    std::array<std::optional<Open>, 256> open;      // by finger
    std::array<std::vector<std::size_t>, 2> ended;  // by layer
    std::vector<bool> isUndone;                     // by stroke, in the order of their beginnings
    const auto isEnd = [](Kind kind) { return kind == Kind::end || kind == Kind::error; };
    DrawDataReader strokes(stream);
    for (DrawRecord record = strokes.read(); !isEnd(record.kind); record = strokes.read()) {
        std::optional<Open>& finger = open[static_cast<std::uint8_t>(record.fingerId)];
        std::vector<std::size_t>& last = ended[record.layer - 1];
        const bool begins = record.kind == Kind::brush;
        if (finger && (begins || record.kind == Kind::fingerEnd)) {
            ended[finger->layer - 1].push_back(finger->stroke);
            finger.reset();
        }
        if (begins) {
            finger = {isUndone.size(), record.layer};
            isUndone.push_back(false);
        }
        if (record.kind != Kind::undo || last.empty()) continue;
        isUndone[last.back()] = true;
        last.pop_back();
    }
    if (std::ranges::count(isUndone, true) == 0) return stream;

    std::string kept = stream.substr(0, 1);
    std::array<bool, 256> isLeftOut{};  // by finger
    std::size_t stroke = 0;
    DrawDataReader reader(stream);
    for (std::size_t start = 1;; start = reader.position()) {
        const DrawRecord record = reader.read();
        if (isEnd(record.kind)) return kept + stream.substr(start);
        bool& leavesOut = isLeftOut[static_cast<std::uint8_t>(record.fingerId)];
        if (record.kind == Kind::brush) leavesOut = isUndone[stroke++];
        const bool isKept = record.kind == Kind::stepEnd || (record.kind != Kind::undo && !leavesOut);
        if (isKept) kept.append(stream, start, reader.position() - start);
    }
}

std::string endedStrokes(const std::string& stream) {
    std::map<int, std::size_t> begun;  // where the stroke of each finger that is down begins
    std::size_t start = 0;
    const auto isOver = [](const DrawRecord& record) {
        return record.kind == Kind::end || record.kind == Kind::error;
    };
    DrawDataReader all(stream);
    for (DrawRecord record; start = all.position(), !isOver(record = all.read());) {
        if (record.kind == Kind::brush) begun[record.fingerId] = start;
        if (record.kind == Kind::fingerEnd) begun.erase(record.fingerId);
    }
    if (begun.empty()) return stream;

    DrawDataReader again(stream);
    std::string ended = stream.substr(0, again.position());
    for (DrawRecord record; start = again.position(), !isOver(record = again.read());) {
        const auto stroke = begun.find(record.fingerId);
        const bool isUnderWay = (record.kind == Kind::brush || record.kind == Kind::point) &&
                                stroke != begun.end() && start >= stroke->second;
        if (!isUnderWay) ended.append(stream, start, again.position() - start);
    }
    return ended.append(stream, start);
}

}  // namespace ruxi
