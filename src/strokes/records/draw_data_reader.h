#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/colour.h"
#include "engine/base/geometry.h"
#include "engine/files/bytes.h"

namespace ruxi {

// One record of a drawing stream. Which fields count depends on the kind.
struct DrawRecord {
    enum class Kind {
        point,      // fingerId, place
        brush,      // a stroke begins: all but the last two
        fingerEnd,  // fingerId
        undo,       // layer, wasPending, count
        stepEnd,
        end,    // … and so for ever
        error,  // damaged; nothing behind it can be trusted
    };
    Kind kind = Kind::end;
    int layer = 1;  // 1 or 2
    std::string name;
    double size = 0;
    Colour color;
    int fingerId = 0;
    Vec2 place;
    bool wasPending = false;
    int count = 0;
};

// Reads a drawing stream record by record. It keeps the bytes.
class DrawDataReader {
  public:
    explicit DrawDataReader(std::string stream);

    DrawRecord read();

  private:
    DrawRecord readBrush(ByteReader& bytes);

    std::string stream_;
    std::size_t position_ = 1;  // behind the version
    bool isDamaged_ = false;
};

// The look of a stroke in a stream: brush code, four colour bytes, size.
struct PackedBrush {
    std::string name;
    Colour color;
    double size = 0;
};
std::optional<PackedBrush> readPackedBrush(ByteReader& bytes);
int brushCode(std::string_view name);

}  // namespace ruxi
