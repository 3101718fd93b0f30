#pragma once

#include <string>
#include <string_view>

namespace ruxi {

// A file mapped into memory.
// Only for files that are replaced as a whole, never changed in place. Empty when
// the file can't be read.
class MappedFile {
  public:
    MappedFile() = default;
    explicit MappedFile(const std::string& path);
    MappedFile(MappedFile&& other) noexcept;
    MappedFile& operator=(MappedFile&& other) noexcept;
    ~MappedFile();

    std::string_view bytes() const { return bytes_; }

  private:
    std::string_view bytes_;
};

}  // namespace ruxi
