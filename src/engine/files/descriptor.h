#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace ruxi {

// A file descriptor, closed by the destructor. Every result is checked.
class Descriptor {
  public:
    Descriptor() = default;
    Descriptor(const std::string& path, int flags);
    Descriptor(Descriptor&& other) noexcept;
    Descriptor& operator=(Descriptor&& other) noexcept;
    ~Descriptor() { close(); }

    bool isOpen() const { return file_ >= 0; }
    bool write(std::string_view bytes);
    bool sync();
    bool close();  // false when it was not open, or what was written got lost

    // The size of a plain file; nothing for anything else.
    std::optional<std::uint64_t> size() const;

    // Exactly `length` bytes from a place in the file, or nothing.
    std::optional<std::string> read(std::uint64_t place, std::size_t length) const;

    // Whether the file holds exactly these bytes.
    bool holds(std::string_view bytes) const;

  private:
    bool read(std::uint64_t place, char* to, std::size_t length) const;

    int file_ = -1;
};

}  // namespace ruxi
