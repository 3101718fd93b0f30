#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "strokes/records/stroke_step.h"

// MessagePack with one change that makes stroke lists small: in every map the list under the key
// "p" is an array header and two bytes for each number. No other decoder reads that.

namespace ruxi::spare::compress {

struct Entry;
// Keys of any kind, in the order they are written. A list has the keys 1 to n.
using Table = std::vector<Entry>;

struct Extension {
    std::int8_t tag = 0;
    std::string data;
    bool operator==(const Extension&) const = default;
};

// The first alternative is nil.
using Value = std::variant<std::monostate, bool, double, std::string, Table, Extension>;

struct Entry {
    Value key, value;
    bool operator==(const Entry&) const = default;
};

Table listOf(std::vector<Value> values);
Value toValue(const RecordList& records);

struct PackOptions {
    enum class Texts { compatible, string, binary };  // compatible: no "str 8"
    enum class Arrays { withoutHole, withHole, alwaysAsMap };
    Texts texts = Texts::compatible;
    Arrays arrays = Arrays::withoutHole;
    bool signedIntegers = false;  // above 127 as int 16, 32 or 64
    bool singleFloats = false;    // float 32, its fraction cut off
};

// Throws ProgramError for a "p" that is no list of whole numbers from -32768 to 65535. Those
// above 32767 come back negative.
std::string pack(const Value& value, const PackOptions& options = {});

struct UnpackOptions {
    Value sentinel;  // stands in for a key that is nil or NaN; while it is nil such entries are dropped
    std::function<Value(Extension)> buildExtension;  // without one, extensions are nil
};

// Reads values one after the other. Damaged bytes throw a ProgramError that says what is wrong.
class Unpacker {
  public:
    using Chunks = std::function<std::optional<std::string>()>;  // nothing at the end
    explicit Unpacker(std::string bytes, UnpackOptions options = {});
    // Asks for more bytes when it needs them.
    explicit Unpacker(Chunks chunks, UnpackOptions options = {});

    bool isAtEnd() { return !has(1); }
    std::size_t position() const { return dropped_ + position_; }  // of the next value
    Value next();

  private:
    bool has(std::uint64_t count);
    void need(std::uint64_t count);
    std::string take(std::uint64_t count);
    std::uint64_t takeUnsigned(int bytes);
    double takeSigned(int bytes);
    Value takeValue(int depth);
    Value takeArray(std::uint64_t count, int depth);
    Value takeMap(std::uint64_t count, int depth);
    Value takePoints();
    Value takeExtension(std::uint64_t length);

    std::string bytes_;
    std::size_t position_ = 0;  // in bytes_
    std::size_t dropped_ = 0;   // bytes before bytes_
    Chunks chunks_;
    UnpackOptions options_;
};

// The one value that the bytes hold.
Value unpack(std::string_view bytes, const UnpackOptions& options = {});

}  // namespace ruxi::spare::compress
