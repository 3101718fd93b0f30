#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/ref.h"
#include "strokes/brush/base_brush.h"
#include "strokes/records/stroke_step.h"

namespace ruxi {

// The file in a drawing's folder that holds its stream.
inline constexpr const char* streamFile = "draw.pack";

// The first byte of a stream. The older layout has one finger at a time, so no finger ids and
// no finger ends; unpack() reads it.
enum class StreamLayout : std::uint8_t { singleTouch = 1, multitouch = 2 };

// Writes the strokes of a drawing into a stream as they happen. All canvases of a page share one,
// and one set of finger ids. Numbers that don't fit the stream's fields are clamped.
class DrawDataPacker : public RefCounted {
  public:
    // All that was written so far. It lies in memory, a few hundred kilobytes for a
    // long drawing, so that no full disk can tear a hole into it.
    const std::string& stream() const { return stream_; }
    // Goes on with the records of another stream. The fingers that it left down are
    // lifted: what is undone from now on must be the same when it is replayed.
    void load(std::string_view stream);

    // The lowest free id of 1 to 64; 0 when all are taken.
    int takeFingerId();
    void freeFingerId(int id);

    void packBrush(const BrushLook& brush, int layer, int fingerId);
    void packPointWithId(Vec2 place, int fingerId);
    void packFingerEnd(int fingerId);
    void packStepEnd();
    void packUndo(int layer, bool wasPending);

  private:
    friend Ref<DrawDataPacker> packStream(StreamLayout layout);
    bool hasFingerIds() const;
    void write(std::string_view record) {
        if (!stream_.empty()) stream_ += record;
    }

    std::string stream_;  // empty: nothing is written
    std::bitset<65> takenIds_;
};

// A packer that begins a new stream, and one that writes nothing.
Ref<DrawDataPacker> packStream(StreamLayout layout = StreamLayout::multitouch);
Ref<DrawDataPacker> packNull();

// The older form of a whole drawing: a record list for the outline and one for
// the colours.
using DrawingLayers = std::array<RecordList, 2>;
std::string pack(const DrawingLayers& layers);
// Nothing when the bytes are no such stream.
std::optional<DrawingLayers> unpack(std::string_view stream);

}  // namespace ruxi
