/*
 * Turns values into bytes and back. pack() visits a value with a Packer, which appends to one
 * string and visits in turn what a table holds; toValue() makes such values out of stroke records.
 * An Unpacker goes the other way: next() calls takeValue(), which looks at one code byte and hands
 * over to the reader for its kind, and bytes are fetched through has(). Both directions switch to
 * bare two-byte numbers under the key "p", so putPoints() and takePoints() must change together.
 */
#include "spare/strokes/compress.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/base/error.h"

namespace ruxi::spare::compress {

namespace {

// Where a code has wider forms, they follow it: uint8 + 1 is "uint 16".
enum Code : int {
    // The fix codes carry a small count in their low bits: 0x80 + 3 begins a map of three entries.
    fixMap = 0x80,
    fixArray = 0x90,
    fixString = 0xA0,
    nil = 0xC0,
    no = 0xC2,
    yes = 0xC3,
    binary8 = 0xC4,
    extension8 = 0xC7,
    float32 = 0xCA,
    float64 = 0xCB,
    uint8 = 0xCC,
    int8 = 0xD0,
    fixExtension1 = 0xD4,
    string8 = 0xD9,
    array16 = 0xDC,
    map16 = 0xDE,
    negativeFixInt = 0xE0,
};

// Bounds the recursion of takeValue(), so that a long run of array headers can't use up the stack.
// The outermost value has depth 0.
constexpr int deepestNesting = 64;
// 2^53 - 1. Up to here a double holds every whole number exactly, so casts to std::int64_t and
// back lose nothing.
constexpr double integerLimit = 9007199254740991;
// The most that a count of four bytes, the widest form, can hold.
constexpr std::uint64_t largestCount = 0xFFFFFFFF;
// Kept as a Value so that it compares with a key of any kind; a key of another type is simply
// unequal.
const Value pointsKey = std::string("p");

// The layout of an IEEE 754 number: sign bit, exponent, fraction. The exponent is stored with the
// bias added, so 1.0 has the exponent 127 in the single format.
struct FloatFormat {
    int bytes, fractionBits, bias;
    std::uint64_t nan;

    std::uint64_t signBit() const { return std::uint64_t{1} << (8 * bytes - 1); }
    std::uint64_t one() const { return std::uint64_t{1} << fractionBits; }
    // 255 for single and 2047 for double. With a fraction of 0 it means infinity, with any other
    // NaN.
    int infiniteExponent() const { return 2 * bias + 1; }
};
constexpr FloatFormat singleFormat{4, 23, 127, 0xFF880000};
constexpr FloatFormat doubleFormat{8, 52, 1023, 0xFFF8000000000000};

// The format has no subnormal numbers: the exponent 0 has a leading 1 like all others.
std::uint64_t bitsOf(double number, const FloatFormat& format) {
    if (std::isnan(number)) return format.nan;
    const std::uint64_t sign = std::signbit(number) ? format.signBit() : 0;
    int exponent = 0;
    const double mantissa = std::frexp(std::abs(number), &exponent);
    // frexp() gives a mantissa from 0.5 up to 1, but the format wants 1 up to 2, hence the - 1
    // here and the * 2 below. For a single 1.5 it gives 0.75 and 1: the exponent becomes 1 + 127 -
    // 1 = 127 and the fraction 0.5 * 2^23 = 0x400000, together 0x3FC00000.
    exponent += format.bias - 1;
    if (std::isinf(number) || exponent >= format.infiniteExponent())
        return sign + format.infiniteExponent() * format.one();
    // What is too small for the exponent range becomes a zero that keeps its sign.
    if (number == 0 || exponent < 0) return sign;
    const auto fraction = static_cast<std::uint64_t>(std::ldexp(mantissa * 2 - 1, format.fractionBits));
    return sign + exponent * format.one() + fraction;
}

double numberOf(std::uint64_t bits, const FloatFormat& format) {
    const double sign = bits & format.signBit() ? -1 : 1;
    const int exponent = static_cast<int>((bits & ~format.signBit()) / format.one());
    const double fraction = std::ldexp(static_cast<double>(bits % format.one()), -format.fractionBits);
    // Without this a single zero would come back as 2^-127, because of the leading 1.
    if (exponent == 0 && fraction == 0) return sign * 0.0;
    if (exponent != format.infiniteExponent()) return sign * std::ldexp(1 + fraction, exponent - format.bias);
    return fraction == 0 ? sign * std::numeric_limits<double>::infinity() : std::nan("");
}

// Nothing when it is no whole number in the range.
std::optional<std::int64_t> wholeNumber(const Value& value, double min, double max) {
    const double* number = std::get_if<double>(&value);
    // NaN fails the first comparison, being unequal to itself, and infinity fails the range, so
    // the cast gets only numbers that fit.
    if (!number || *number != std::floor(*number) || *number < min || *number > max) return std::nullopt;
    return static_cast<std::int64_t>(*number);
}

// The values of a table by their keys, null for a hole. Nothing when it is no array.
std::optional<std::vector<const Value*>> itemsOf(const Table& table, bool allowsHoles) {
    std::uint64_t length = 0;
    for (const Entry& entry : table) {
        const auto key = wholeNumber(entry.key, 1, integerLimit);
        if (!key) return std::nullopt;
        length = std::max<std::uint64_t>(length, *key);
    }
    // The keys 1, 2, 4 have the largest key 4 but only 3 entries, so there is a hole. When holes
    // are allowed they give four items, the third one null.
    if (!allowsHoles && length != table.size()) return std::nullopt;
    if (length > largestCount) throw ProgramError("overflow in pack 'array'");
    std::vector<const Value*> items(length);
    // Of two entries with the same key the later one stays.
    for (const Entry& entry : table)
        items[static_cast<std::size_t>(std::get<double>(entry.key)) - 1] = &entry.value;
    return items;
}

// Has a call operator for each kind of value.
class Packer {
  public:
    explicit Packer(const PackOptions& options) : options_(options) {}
    std::string bytes;

    void operator()(std::monostate) { put(nil); }
    void operator()(bool value) { put(value ? yes : no); }

    void operator()(double number) {
        // NaN, the infinities and 2^53 - 1 itself fail this test and are written as floats. -0.0
        // passes it and becomes a plain 0.
        if (number == std::floor(number) && std::abs(number) < integerLimit)
            return putInteger(static_cast<std::int64_t>(number));
        const FloatFormat& format = options_.singleFloats ? singleFormat : doubleFormat;
        put(options_.singleFloats ? float32 : float64);
        put(bitsOf(number, format), format.bytes);
    }

    void operator()(const std::string& text) {
        using Texts = PackOptions::Texts;
        // A text of 40 bytes begins with 0xD9 0x28 as string, but with 0xDA 0x00 0x28 as
        // compatible. Binary has no short form, so even an empty text gets a count.
        if (options_.texts == Texts::binary)
            putCount(text.size(), binary8, 1, "binary");
        else if (text.size() < 32)
            put(fixString + text.size());
        else if (options_.texts == Texts::string)
            putCount(text.size(), string8, 1, "string");
        else
            putCount(text.size(), string8 + 1, 2, "string_compat");
        bytes += text;
    }

    void operator()(const Extension& extension) {
        const std::size_t length = extension.data.size();
        // The lengths 1, 2, 4, 8 and 16 have codes of their own: 4 bytes give 0xD4 + 2. Length 0
        // is no power of two and takes the counted form.
        if (length <= 16 && std::has_single_bit(length))
            put(fixExtension1 + std::countr_zero(length));
        else
            putCount(length, extension8, 1, "ext");
        put(extension.tag);
        bytes += extension.data;
    }

    void operator()(const Table& table) {
        using Arrays = PackOptions::Arrays;
        if (options_.arrays == Arrays::alwaysAsMap) return putMap(table);
        const auto items = itemsOf(table, options_.arrays == Arrays::withHole);
        if (!items) return putMap(table);
        putArrayHeader(items->size());
        for (const Value* item : *items) item ? std::visit(*this, *item) : put(nil);
    }

  private:
    // Writes the lowest `width` bytes, the highest of them first. Negative numbers arrive
    // sign-extended, so cutting them to their width keeps their two's complement form.
    void put(std::uint64_t value, int width = 1) {
        while (width-- > 0) bytes += static_cast<char>(value >> (8 * width));
    }

    // In the narrowest form that holds it, beginning with a code whose count has `width` bytes.
    void putCount(std::uint64_t count, int code, int width, const std::string& what) {
        if (count > largestCount) throw ProgramError("overflow in pack '" + what + "'");
        // 70000 from binary8: it doesn't fit one byte, nor two, so the code goes up by 2 to 0xC6
        // and the width to 4. The check above makes sure that the loop ends there.
        for (; count >> (8 * width); width *= 2) ++code;
        put(code);
        put(count, width);
    }

    void putInteger(std::int64_t number) {
        // In this range the low byte is the whole form: 127 is 0x7F and -1 is 0xFF.
        if (number >= -32 && number <= 127) return put(number);
        const bool isSigned = number < 0 || options_.signedIntegers;
        // For a negative number ~number is -number - 1, which needs as many bits as the number
        // without its sign. So -128 gives 127, 7 + 1 bits and one byte, while 200 as signed needs
        // 8 + 1 bits and becomes int 16.
        const std::uint64_t magnitude = number < 0 ? ~number : number;
        const unsigned bits = std::bit_width(magnitude) + isSigned;
        const unsigned width = std::bit_ceil((bits + 7) / 8);
        put((isSigned ? int8 : uint8) + std::countr_zero(width));
        put(number, static_cast<int>(width));
    }

    void putArrayHeader(std::size_t count) {
        count < 16 ? put(fixArray + count) : putCount(count, array16, 2, "array");
    }

    void putMap(const Table& table) {
        table.size() < 16 ? put(fixMap + table.size()) : putCount(table.size(), map16, 2, "map");
        for (const Entry& entry : table) {
            std::visit(*this, entry.key);
            // This applies to each table written as a map, at whatever depth, and not just to
            // stroke steps.
            entry.key == pointsKey ? putPoints(entry.value) : std::visit(*this, entry.value);
        }
    }

    void putPoints(const Value& value) {
        const ProgramError wrong("\"p\" must be a list of whole numbers from -32768 to 65535");
        const Table* table = std::get_if<Table>(&value);
        const auto items = table ? itemsOf(*table, false) : std::nullopt;
        if (!items) throw wrong;
        putArrayHeader(items->size());
        for (const Value* item : *items) {
            const auto number = item ? wholeNumber(*item, -32768, 65535) : std::nullopt;
            if (!number) throw wrong;
            // No code stands before the number: the list 100, -1 becomes 0x92, 0x00 0x64, 0xFF
            // 0xFF.
            put(*number, 2);
        }
    }

    // Only a reference: the options must outlive the packer, as they do within pack().
    const PackOptions& options_;
};

bool isNil(const Value& value) {
    return std::holds_alternative<std::monostate>(value);
}

Value toValue(const StrokeStep& step) {
    std::vector<Value> points;
    // Flattened to x, y, x, y. Nothing is rounded here, so a fraction in a place would make pack()
    // throw.
    for (const StrokePoint& point : step.points)
        points.insert(points.end(), {point.place().x, point.place().y});
    const Colour& colour = step.brush.color;
    return Table{{pointsKey, listOf(std::move(points))},
                 {"dc", static_cast<double>(step.drawCount)},
                 {"s", step.brush.size},
                 {"c", listOf({colour.r, colour.g, colour.b, colour.a})},
                 {"n", step.brush.name}};
}

}  // namespace

Table listOf(std::vector<Value> values) {
    Table table;
    // A nil leaves its number unused: 5, nil, 7 gets the keys 1 and 3, which by default is packed
    // as a map.
    for (std::size_t i = 0; i < values.size(); ++i)
        if (!isNil(values[i])) table.push_back({static_cast<double>(i + 1), std::move(values[i])});
    return table;
}

// Lists within lists: records, their steps, and a map for each step. A record without steps stays
// as an empty list.
Value toValue(const RecordList& records) {
    std::vector<Value> list;
    for (const StrokeSteps& steps : records) {
        std::vector<Value> record;
        for (const StrokeStep& step : steps) record.push_back(toValue(step));
        list.emplace_back(listOf(std::move(record)));
    }
    return listOf(std::move(list));
}

std::string pack(const Value& value, const PackOptions& options) {
    Packer packer(options);
    std::visit(packer, value);
    return std::move(packer.bytes);
}

// --- Reading

Unpacker::Unpacker(std::string bytes, UnpackOptions options)
    : bytes_(std::move(bytes)), options_(std::move(options)) {}

Unpacker::Unpacker(Chunks chunks, UnpackOptions options)
    : chunks_(std::move(chunks)), options_(std::move(options)) {}

bool Unpacker::has(std::uint64_t count) {
    // An empty chunk is no end; the loop just asks again. Bytes already read are dropped before
    // new ones are added, and dropped_ keeps position() counting from the very beginning.
    while (bytes_.size() - position_ < count) {
        const std::optional<std::string> chunk = chunks_ ? chunks_() : std::nullopt;
        if (!chunk) return false;
        bytes_.erase(0, position_);
        dropped_ += std::exchange(position_, 0);
        bytes_ += *chunk;
    }
    return true;
}

void Unpacker::need(std::uint64_t count) {
    if (!has(count)) throw ProgramError("missing bytes");
}

std::string Unpacker::take(std::uint64_t count) {
    // Must come before the exchange below, since fetching a chunk can move position_ back to 0.
    need(count);
    return bytes_.substr(std::exchange(position_, position_ + count), count);
}

std::uint64_t Unpacker::takeUnsigned(int bytes) {
    std::uint64_t value = 0;
    // The cast keeps a byte from 0x80 up from being sign-extended where char is signed, which
    // would overwrite the higher bytes.
    for (const char byte : take(bytes)) value = value << 8 | static_cast<std::uint8_t>(byte);
    return value;
}

double Unpacker::takeSigned(int bytes) {
    const int unused = 64 - 8 * bytes;
    // Shifting up puts the number's sign bit at the top, and the signed shift down copies it: the
    // two bytes 0xFF 0xFE give -2. `bytes` must be from 1 to 8.
    return static_cast<double>(static_cast<std::int64_t>(takeUnsigned(bytes) << unused) >> unused);
}

Value Unpacker::next() {
    // Throws when no bytes are left, so ask isAtEnd() between values.
    return takeValue(0);
}

Value Unpacker::takeValue(int depth) {
    if (depth > deepestNesting) throw ProgramError("nested too deeply");
    const int code = static_cast<int>(takeUnsigned(1));
    const auto isOf = [code](int first, int forms) { return code >= first && code < first + forms; };
    // Neighbouring codes double the width: uint8 + 2 is followed by 1 << 2 = 4 bytes.
    const auto width = [code](int first) { return 1 << (code - first); };
    if (code < fixMap) return static_cast<double>(code);
    if (code >= negativeFixInt) return static_cast<double>(code - 256);
    if (code == nil) return {};
    if (code == no || code == yes) return code == yes;
    if (code == float32) return numberOf(takeUnsigned(4), singleFormat);
    if (code == float64) return numberOf(takeUnsigned(8), doubleFormat);
    // A double can't hold every 64-bit integer, so those beyond 2^53 may come back rounded.
    if (isOf(uint8, 4)) return static_cast<double>(takeUnsigned(width(uint8)));
    if (isOf(int8, 4)) return takeSigned(width(int8));
    if (isOf(fixString, 32)) return take(code - fixString);
    if (isOf(string8, 3)) return take(takeUnsigned(width(string8)));
    if (isOf(binary8, 3)) return take(takeUnsigned(width(binary8)));
    if (isOf(fixArray, 16)) return takeArray(code - fixArray, depth);
    if (isOf(array16, 2)) return takeArray(takeUnsigned(2 * width(array16)), depth);
    if (isOf(fixMap, 16)) return takeMap(code - fixMap, depth);
    if (isOf(map16, 2)) return takeMap(takeUnsigned(2 * width(map16)), depth);
    if (isOf(fixExtension1, 5)) return takeExtension(width(fixExtension1));
    if (isOf(extension8, 3)) return takeExtension(takeUnsigned(width(extension8)));
    throw ProgramError("unpack '0xc1' is unimplemented");  // the one code without a meaning
}

Value Unpacker::takeArray(std::uint64_t count, int depth) {
    // Each item takes at least one byte, so a count larger than the input fails here, before any
    // item is read.
    need(count);
    std::vector<Value> items;
    while (items.size() < count) items.push_back(takeValue(depth + 1));
    return listOf(std::move(items));
}

Value Unpacker::takeMap(std::uint64_t count, int depth) {
    // At least one byte each for key and value.
    need(2 * count);
    Table table;
    for (std::uint64_t i = 0; i < count; ++i) {
        Value key = takeValue(depth + 1);
        // The value is read even if the entry is then dropped, or the next key would be read from
        // the wrong place.
        Value value = key == pointsKey ? takePoints() : takeValue(depth + 1);
        const double* number = std::get_if<double>(&key);
        if (isNil(key) || (number && std::isnan(*number))) key = options_.sentinel;
        if (!isNil(key) && !isNil(value)) table.push_back({std::move(key), std::move(value)});
    }
    return table;
}

Value Unpacker::takePoints() {
    const std::uint64_t header = takeUnsigned(1);
    // An ordinary header has the count in its low four bits: 0x94 means four numbers, so two
    // points in eight bytes.
    std::uint64_t count = header < fixString ? header % 16 : 0;
    if (header == array16 || header == array16 + 1) count = takeUnsigned(header == array16 ? 2 : 4);
    need(2 * count);
    std::vector<Value> numbers;
    while (numbers.size() < count) numbers.emplace_back(takeSigned(2));
    return listOf(std::move(numbers));
}

Value Unpacker::takeExtension(std::uint64_t length) {
    // Braces evaluate from left to right, so the tag is read before the data. Both are taken even
    // without a builder, to reach the next value.
    Extension extension{static_cast<std::int8_t>(takeSigned(1)), take(length)};
    return options_.buildExtension ? options_.buildExtension(std::move(extension)) : Value();
}

Value unpack(std::string_view bytes, const UnpackOptions& options) {
    Unpacker unpacker(std::string(bytes), options);
    Value value = unpacker.next();
    // Exactly one value is accepted; empty input has already thrown in next().
    if (!unpacker.isAtEnd()) throw ProgramError("extra bytes");
    return value;
}

}  // namespace ruxi::spare::compress
