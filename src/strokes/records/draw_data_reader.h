#pragma once

#include <cstddef>
#include <string>
#include <utility>

#include "engine/base/geometry.h"
#include "engine/base/signal.h"
#include "strokes/brush/base_brush.h"

namespace ruxi {

// One record of a drawing stream. Which fields count depends on the kind.
struct DrawRecord {
    enum class Kind {
        point,      // fingerId, place
        brush,      // a stroke begins: layer, brush, fingerId, place
        fingerEnd,  // fingerId
        undo,       // layer
        stepEnd,
        end,    // … also on every later read
        error,  // damaged: nothing behind it can be read
    };
    Kind kind = Kind::end;
    int layer = 1;  // 1 or 2
    BrushLook brush;
    int fingerId = 0;
    Vec2 place;
};

// Reads a drawing stream record by record. It keeps the bytes. A record of one
// byte at the very end is not reported.
class DrawDataReader {
  public:
    explicit DrawDataReader(std::string stream) : stream_(std::move(stream)) {}

    Signal<const DrawRecord&> onRecord;  // each whole one, before read() returns it

    DrawRecord read();
    // Behind the last record that was read whole.
    std::size_t position() const { return position_; }

  private:
    std::string stream_;
    std::size_t position_ = 1;  // behind the version
    bool isDamaged_ = false;
};

// A stream up to the end of its last whole stroke, so that others can follow: the
// program may have been ended while it wrote. Empty when it is no stream.
std::string wholeStrokes(std::string stream);

// The same drawing without the strokes that were taken back, and without their undos.
std::string withoutUndone(const std::string& stream);

// A stream without the strokes that are still under way in it.
std::string endedStrokes(const std::string& stream);

}  // namespace ruxi
