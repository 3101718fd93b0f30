#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Big-endian numbers in files and messages. Signed ones are cast by the caller:
// static_cast<std::int16_t>(*reader.take16()).

namespace ruxi {

inline void put8(std::string& bytes, std::uint8_t value) {
    bytes += static_cast<char>(value);
}
inline void put16(std::string& bytes, std::uint16_t value) {
    put8(bytes, static_cast<std::uint8_t>(value >> 8));
    put8(bytes, static_cast<std::uint8_t>(value));
}
inline void put32(std::string& bytes, std::uint32_t value) {
    put16(bytes, static_cast<std::uint16_t>(value >> 16));
    put16(bytes, static_cast<std::uint16_t>(value));
}

// Reads bytes from the front. What the bytes left can't give is nothing, and
// nothing is used up by asking for it. The bytes must outlive the reader.
class ByteReader {
  public:
    explicit ByteReader(std::string_view bytes) : left_(bytes) {}

    std::string_view left() const { return left_; }

    std::optional<std::uint8_t> take8() { return number<std::uint8_t>(); }
    std::optional<std::uint16_t> take16() { return number<std::uint16_t>(); }
    std::optional<std::uint32_t> take32() { return number<std::uint32_t>(); }
    std::optional<std::string_view> take(std::size_t length) {
        if (length > left_.size()) return std::nullopt;
        const std::string_view taken = left_.substr(0, length);
        left_.remove_prefix(length);
        return taken;
    }

  private:
    template <class Number>
    std::optional<Number> number() {
        const auto bytes = take(sizeof(Number));
        if (!bytes) return std::nullopt;
        std::uint32_t value = 0;
        for (const char byte : *bytes) value = value << 8 | static_cast<std::uint8_t>(byte);
        return static_cast<Number>(value);
    }

    std::string_view left_;
};

}  // namespace ruxi
