#include "strokes/records/draw_data_reader.h"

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

}  // namespace ruxi
